namespace Blastrix;

/// <summary>
/// Backs up the colliders of a map's side walls. Some bombs carry the unit through anything, and rock can squeeze it into a wall. Out
/// there no tile stays awake, so it would slide down past every gate.
/// </summary>
public class SideWallBarrier : Component
{
    /// <summary>How far the unit's centre may get from this object, to either side.</summary>
    [Authored] float _reach;

    // Once after the solver, before the tiles look for the unit, and once after the bombs.
    protected override void WhenTicked() => KeepUnitInside();
    protected override void WhenLateTicked() => KeepUnitInside();

    void KeepUnitInside()
    {
        if (BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is not { } unit) return;
        var (position, middle) = (unit.MovementTransform.Position, transform.Position.X);
        if (MathF.Abs(position.X - middle) > _reach) unit.MovementTransform.Position = position.WithX(Math.Clamp(position.X, middle - _reach, middle + _reach));
    }
}
