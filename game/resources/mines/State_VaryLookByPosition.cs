namespace Blastrix;

/// <summary>Turns and sizes a look a little, so that a vein is no row of copies. The same place always gives the same pose.</summary>
public class State_VaryLookByPosition : MonoStateComponent
{
    [Authored] Transform _look = null!;
    [Authored] FloatRange _degrees = new(-25, 25);
    [Authored] FloatRange _size = new(0.8f, 1.1f);

    protected override void OnEnter()
    {
        base.OnEnter();
        var place = transform.Position;
        _look.LocalRotation = Rotations.AboutZ(_degrees.At(Fraction(place.X * 37 + place.Y * 11)));
        _look.LocalScale = new(_size.At(Fraction(place.X * 13 + place.Y * 29)));
        FinishIfNot();

        static float Fraction(float value) => value - MathF.Floor(value);
    }
}
