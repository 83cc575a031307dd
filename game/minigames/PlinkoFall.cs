namespace Blastrix;

/// <summary>
/// Keeps a unit falling through a plinko board. It can come to rest on a peg or a divider, or bounce between a peg and the wall.
/// </summary>
static class PlinkoFall
{
    /// <summary>From the board's middle down to the edge of the cells.</summary>
    const float CellDepth = 4;
    /// <summary>The unit should come further down within this time.</summary>
    const float Patience = 1.2f;
    static readonly Vector2 _push = new(2, 1);

    /// <summary>Pushes the unit toward the middle whenever it is stuck, until it is in a cell.</summary>
    /// <param name="board">In the board's middle.</param>
    public static IEnumerator PushOn(Transform unit, Transform board)
    {
        var (body, middle) = (unit.GetComponent<Body>()!, board.Position.XY());
        for (var (lowest, waited) = (body.Position.Y, 0f); lowest > middle.Y - CellDepth; waited += Clock.FixedStep)
        {
            yield return Wait.Step;
            if (body.Position.Y < lowest) (lowest, waited) = (body.Position.Y, 0);
            if (waited < Patience) continue;
            body.Velocity += body.Position.X < middle.X ? _push : _push with { X = -_push.X };
            waited = 0;
        }
    }
}
