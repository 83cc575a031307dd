namespace Blastrix;

/// <summary>Lets the bone of a cloth hang from its parent: it lifts while the parent moves forwards, and flutters.</summary>
public class HangingBone : Component
{
    const float Stiffness = 70, Damping = 7;
    /// <summary>In degrees: per unit per second, and the range.</summary>
    const float Lift = 17, Flutter = 2.5f, Lowest = 8, Highest = 65;

    Vector3Delta _place;
    float _angle, _speed, _time;

    protected override void WhenStarted() => _place.Reset(transform.Position);

    protected override void WhenLateTicked()
    {
        var seconds = Math.Min(Clock.Delta, 0.05f);
        if (seconds <= 0) return;
        _place.SetCurrent(transform.Position);
        var pace = Vector3.Dot(_place.Difference, transform.Parent!.Forward.WithY(0)) / seconds;
        _place.UpdatePast();
        _time += seconds;
        var goal = Math.Clamp(pace * (Lift + Flutter * MathF.Sin(_time * 11)), Lowest, Highest);
        _speed += ((goal - _angle) * Stiffness - _speed * Damping) * seconds;
        _angle += _speed * seconds;
        transform.LocalRotation = Rotations.FromEuler(new(_angle, 0, 0));
    }
}

/// <summary>Puts a cloth on the figure that it lies under.</summary>
public class State_WearCloth : MonoStateComponent
{
    [Authored] BoundCloth _cloth;

    protected override void OnEnter()
    {
        base.OnEnter();
        _cloth.BindCloth();
    }
}
