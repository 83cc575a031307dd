namespace Blastrix;

/// <summary>
/// The level at which the player digs while steering sideways. Between two blasts the unit sinks into its hole and climbs out of it,
/// so holes around the unit itself would lead up or down with the rhythm of the blasts.
/// </summary>
sealed class TunnelLevel
{
    /// <summary>The steepest steering that still counts as sideways. A hand does not drag the mouse along a ruler.</summary>
    const float SteepestSideways = 0.35f;
    /// <summary>Seconds without steering after which the next tunnel begins. By mouse, each blast lets go of the stick.</summary>
    const float Patience = 1.5f;
    /// <summary>Seconds without a blast after which the unit has driven on, and digs where it is.</summary>
    const float Rhythm = 3;
    /// <summary>A unit farther away than this has fallen into a cave, or has climbed out of the tunnel.</summary>
    const float Reach = 2.8f;
    /// <summary>No blast is farther from the unit: about as far as it can climb in one hole.</summary>
    const float Farthest = 1.6f;
    /// <summary>The middle of a hole lies so much above where the unit rests in it.</summary>
    const float Lift = 0.5f;

    float? _level;
    float _steeredAt, _blastedAt;

    public void Follow(DS_InputDataset steering)
    {
        if (steering.HasDirectionalInput)
        {
            _steeredAt = Clock.Now;
            if (MathF.Abs(steering.InputDirection.Y) > SteepestSideways) _level = null;
        }
        else if (Clock.Now - _steeredAt > Patience) _level = null;
    }

    /// <summary>The height at which the next blast belongs, or null if the player does not steer sideways.</summary>
    /// <param name="unit">The unit's own height.</param>
    /// <param name="size">The size of the blast, 1 being its full one.</param>
    public float? HeightFor(float unit, float size, DS_InputDataset steering)
    {
        if (Clock.Now - _steeredAt > Patience || MathF.Abs(steering.InputDirection.Y) > SteepestSideways) return null;
        if (_level is not { } kept || MathF.Abs(kept - unit) > Reach || Clock.Now - _blastedAt > Rhythm) _level = kept = unit;
        _blastedAt = Clock.Now;
        return Math.Clamp(kept + Lift * size, unit - Farthest, unit + Farthest);
    }
}
