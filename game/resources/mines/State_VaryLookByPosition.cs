namespace Blastrix;

/// <summary>
/// Slightly rotates, scales and shifts a sprite, so that neighbouring pieces do not look the same. The result only depends on the position.
/// </summary>
public class State_VaryLookByPosition : MonoStateComponent
{
    [Authored] Transform _look;
    [Authored] FloatRange _degrees = new(-25, 25);
    [Authored] FloatRange _size = new(0.8f, 1.1f);
    /// <summary>The maximum offset on each axis.</summary>
    [Authored] float _shift = 0.12f;

    protected override void OnEnter()
    {
        base.OnEnter();
        _look.LocalRotation = Rotations.AboutZ(_degrees.At(Dice(1)));
        _look.LocalScale = new(_size.At(Dice(2)));
        _look.LocalPosition = new(_shift * (Dice(3) * 2 - 1), _shift * (Dice(4) * 2 - 1), _look.LocalPosition.Z);
        FinishIfNot();
    }

    /// <summary>
    /// Returns a pseudo-random number from 0 to 1. Ore is often at whole coordinates, so the factors must not be whole numbers.
    /// </summary>
    float Dice(int number)
    {
        var place = transform.Position;
        var value = MathF.Sin(place.X * 12.9898f + place.Y * 78.233f + number) * 43758.547f;
        return value - MathF.Floor(value);
    }
}
