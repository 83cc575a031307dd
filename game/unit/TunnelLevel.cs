namespace Blastrix;

/// <summary>
/// The height of a tunnel that the player digs by steering sideways. Between two blasts the unit sinks into its hole and climbs out again,
/// so if the holes were placed at the unit's height, the tunnel would go up or down with the rhythm of the blasts.
/// </summary>
sealed class TunnelLevel
{
    /// <summary>The steepest direction that still counts as sideways, because a mouse is not moved in a perfectly straight line.</summary>
    const float SteepestSideways = 0.35f;
    /// <summary>Seconds without steering after which the next tunnel starts. With the mouse, each blast releases the joystick.</summary>
    const float Patience = 1.5f;
    /// <summary>Seconds without a blast after which the unit has moved on, and digs at its own height.</summary>
    const float Rhythm = 3;
    /// <summary>At a greater distance, the unit has fallen into a cave or climbed out of the tunnel.</summary>
    const float Reach = 2.8f;
    /// <summary>The maximum distance of a blast from the unit: roughly how far it can climb in one hole.</summary>
    const float Farthest = 1.6f;
    /// <summary>If the unit has moved less since the last blast, it stands below that hole and cannot enter it.</summary>
    const float MinAdvance = 0.15f;
    /// <summary>The height of a hole's centre above the unit's position when it rests in the hole.</summary>
    const float Lift = 0.5f;

    float? _level;
    float _steeredAt, _blastedAt;
    Vector2 _blastedFrom;

    public void Follow(DS_InputDataset steering)
    {
        if (steering.HasDirectionalInput)
        {
            _steeredAt = Clock.Now;
            if (MathF.Abs(steering.InputDirection.Y) > SteepestSideways) _level = null;
        }
        else if (Clock.Now - _steeredAt > Patience) _level = null;
    }

    /// <summary>Returns the height for the next blast, or null if the player does not steer sideways.</summary>
    /// <param name="unit">The unit's own position.</param>
    /// <param name="size">The size of the blast, where 1 is its full size.</param>
    public float? HeightFor(Vector2 unit, float size, DS_InputDataset steering)
    {
        if (Clock.Now - _steeredAt > Patience || MathF.Abs(steering.InputDirection.Y) > SteepestSideways) return null;
        var isStuck = Vector2.Distance(unit, _blastedFrom) < MinAdvance;
        if (_level is not { } kept || isStuck || MathF.Abs(kept - unit.Y) > Reach || Clock.Now - _blastedAt > Rhythm)
            _level = kept = unit.Y;
        (_blastedAt, _blastedFrom) = (Clock.Now, unit);
        return Math.Clamp(kept + Lift * size, unit.Y - Farthest, unit.Y + Farthest);
    }
}
