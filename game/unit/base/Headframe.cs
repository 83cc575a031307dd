namespace Blastrix;

/// <summary>The winch above the unit's base. It opens the hatch for a run and closes it when the unit is back.</summary>
public class Headframe : Component
{
    [Authored] Transform _wheel;
    [Authored] Transform _leftLeaf;
    [Authored] Transform _rightLeaf;
    [Authored] float _leafTravel = 0.78f;
    [Authored] float _wheelDegrees = 240;
    [Authored] float _seconds = 0.45f;

    float _openness;

    protected override void WhenTicked()
    {
        var isOpen = BrixGameStateProvider.IsPlayerReleased || BrixGameStateProvider.PlayerInPreBase;

        var next = (_openness + (isOpen ? Clock.Delta : -Clock.Delta) / _seconds).Clamp01();
        if (next == _openness) return;
        _openness = next;
        var eased = _openness * _openness * (3 - 2 * _openness);
        _leftLeaf.LocalPosition = new(-_leafTravel * eased, 0, 0);
        _rightLeaf.LocalPosition = new(_leafTravel * eased, 0, 0);
        _wheel.LocalRotation = Rotations.AboutZ(-_wheelDegrees * eased);
    }
}
