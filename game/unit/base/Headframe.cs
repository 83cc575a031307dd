namespace Blastrix;

/// <summary>The winch over the unit's home: it pulls the hatch open for a run and shuts it when the unit is back.</summary>
public class Headframe : Component
{
    [Authored] Transform _wheel = null!;
    [Authored] Transform _leftLeaf = null!;
    [Authored] Transform _rightLeaf = null!;
    [Authored] float _leafTravel = 0.78f;
    [Authored] float _wheelDegrees = 240;
    [Authored] float _seconds = 0.45f;

    float openness;

    protected override void WhenTicked()
    {
        var isOpen = BrixGameStateProvider.IsPlayerReleased || BrixGameStateProvider.PlayerInPreBase;

        var next = (openness + (isOpen ? Clock.Delta : -Clock.Delta) / _seconds).Clamp01();
        if (next == openness) return;
        openness = next;
        var eased = openness * openness * (3 - 2 * openness);
        _leftLeaf.LocalPosition = new(-_leafTravel * eased, 0, 0);
        _rightLeaf.LocalPosition = new(_leafTravel * eased, 0, 0);
        _wheel.LocalRotation = Rotations.AboutZ(-_wheelDegrees * eased);
    }
}
