namespace Blastrix;

/// <summary>The arrow keys and WASD as steps on a board.</summary>
static class BoardKeys
{
    static readonly (Key Arrow, Key Letter, Vector2Int Step)[] _keys =
        [(Key.Up, Key.W, new(0, 1)), (Key.Left, Key.A, new(-1, 0)), (Key.Down, Key.S, new(0, -1)), (Key.Right, Key.D, new(1, 0))];

    /// <summary>Returns the step of a key that has just been pressed, or null.</summary>
    public static Vector2Int? GetPressedStep()
    {
        foreach (var (arrow, letter, step) in _keys)
            if (Keyboard.WasPressed(arrow) || Keyboard.WasPressed(letter)) return step;
        return null;
    }
}
