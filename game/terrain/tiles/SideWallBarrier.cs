namespace Blastrix;

/// <summary>
/// Supports the colliders of a map's side walls. Some bombs can carry the unit through any collider, and rock can push it into a wall.
/// Outside the walls no tile stays active, so the unit would fall past every gate.
/// </summary>
public class SideWallBarrier : Component
{
    /// <summary>The maximum horizontal distance of the unit's centre from this object.</summary>
    [Authored] float _reach;

    // Once after the physics step, before the tiles check the unit's position, and once after the bombs.
    protected override void WhenTicked() => KeepUnitInside();
    protected override void WhenLateTicked() => KeepUnitInside();

    void KeepUnitInside()
    {
        if (BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is not { } unit) return;
        var (position, middle) = (unit.MovementTransform.Position, transform.Position.X);
        if (MathF.Abs(position.X - middle) > _reach)
            unit.MovementTransform.Position = position.WithX(Math.Clamp(position.X, middle - _reach, middle + _reach));
    }
}
