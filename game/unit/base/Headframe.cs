namespace Blastrix;

/// <summary>
/// The winch above the unit's base. It closes the hatch when the unit is back. In a run, it opens it when the player fires or steers down,
/// so that the unit does not fall into its old shaft before the player has looked around.
/// </summary>
public class Headframe : Component
{
    const float DownwardShare = 0.5f;

    [Authored] Transform _wheel;
    [Authored] Transform _leftLeaf;
    [Authored] Transform _rightLeaf;
    /// <summary>Carries the unit while the hatch is closed.</summary>
    [Authored] SceneObject _floor;
    /// <summary>Once the unit is farther away than this, the hatch opens.</summary>
    [Authored] float _floorReach = 1.3f;
    [Authored] float _leafTravel = 0.78f;
    [Authored] float _wheelDegrees = 240;
    [Authored] float _seconds = 0.45f;

    float _openness;
    bool _isHolding;
    double _lastShot;

    protected override void WhenTicked()
    {
        var isInRun = BrixGameStateProvider.IsPlayerReleased;
        _isHolding = !isInRun || _isHolding && IsUnitWaiting();
        if (!isInRun) _lastShot = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset?.LastUsableItemUseTime ?? 0;
        var isOpen = BrixGameStateProvider.PlayerInPreBase || !_isHolding;
        _floor.SetActive(!isOpen);

        var next = (_openness + (isOpen ? Clock.Delta : -Clock.Delta) / _seconds).Clamp01();
        if (next == _openness) return;
        _openness = next;
        var eased = _openness * _openness * (3 - 2 * _openness);
        _leftLeaf.LocalPosition = new(-_leafTravel * eased, 0, 0);
        _rightLeaf.LocalPosition = new(_leafTravel * eased, 0, 0);
        _wheel.LocalRotation = Rotations.AboutZ(-_wheelDegrees * eased);
    }

    bool IsUnitWaiting() => BRIXPlayerHelper_Blastrix.BlastrixActor is { } unit
        && Vector3.Distance(unit.MovementTransform.Position, transform.Position) < _floorReach
        && unit.GetDataSet<DS_InputDataset>().TwoDimensionalInput.Y > -DownwardShare
        && unit.GetDataSet<DS_Blastrix>().LastUsableItemUseTime == _lastShot;
}
