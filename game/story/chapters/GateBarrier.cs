namespace Blastrix;

/// <summary>
/// Supports the collider of a closed gate. Some bombs can carry the unit through any collider, so a unit that has crossed this object's
/// height downwards is moved back.
/// </summary>
public class GateBarrier : Component
{
    /// <summary>No bomb moves the unit further in one frame. A larger distance means that the player has changed the base.</summary>
    const float LongestStep = 24;
    const float Clearance = 0.6f;

    /// <summary>The skin that can pass; null for none.</summary>
    [Authored] ItemKeyProvider? _passingSkin;
    Vector2? _lastAbove;

    /// <summary>True while the player wears the skin that can pass.</summary>
    public bool IsPassable => IsWorn(_passingSkin);

    protected override void WhenEnabled() => _lastAbove = null;

    protected override void WhenLateTicked()
    {
        if (!BrixGameStateProvider.IsPlayerReleased || BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is not { } unit)
        {
            _lastAbove = null;
            return;
        }

        var (position, line) = (unit.MovementTransform.Position, transform.Position.Y);
        if (position.Y >= line) _lastAbove = position.XY();
        else if (_lastAbove is not { } from || from.Y - position.Y > LongestStep || IsPassable) _lastAbove = null;
        else unit.MovementTransform.Position = new(from.X, MathF.Max(from.Y, line + Clearance), position.Z);
    }

    internal static bool IsWorn(ItemKeyProvider? skin) => skin is not null && GlobalDataSets.GetDataSet<IVar<string>>().Value == skin.Key;
}
