namespace Blastrix;

/// <summary>On a bomb: the rim of what it cuts glows for a while.</summary>
public class HotBlast : Component
{
    public Color Color = Color.White;
    /// <summary>Seconds from the last blast until the rock is cold.</summary>
    public float CoolingTime = 3;
}

/// <summary>
/// Tells the ground's shader where rims glow: in one capsule around the latest run of hot blasts. The shader knows the rims
/// themselves, so the glow follows the rock however later blasts cut it.
/// </summary>
public class State_GlowingRims : MonoStateComponent
{
    /// <summary>A longer pause begins a new run.</summary>
    const float LongestPause = 0.6f;
    const int MostBlasts = 256;

    static readonly int line = PropertyId.Of("_HeatLine"), reach = PropertyId.Of("_HeatReach"), color = PropertyId.Of("_HeatColor");

    [Authored] EventField<ExplosionSignalArgs> _explosionEventSignal = new();
    [Authored] EventField<ResetMapRequestArgs> _resetMapEvent = new();
    readonly List<Vector2> places = [];
    HotBlast? heat;
    float lastBlastTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_explosionEventSignal, OnExplosion);
        RegisterToEventField(_resetMapEvent, OnMapReset);
        RegisterUpdate(UpdateMode.Update, CoolDown);
        UntilExit(End);
    }

    void OnExplosion(EventArgs args, ExplosionSignalArgs explosion)
    {
        if (explosion.RequestingActor?.GetComponent<HotBlast>() is not { } hot) return;
        if (hot != heat || Clock.Now - lastBlastTime > LongestPause) places.Clear();
        if (places.Count == MostBlasts) places.RemoveAt(0);
        places.Add(explosion.Position.XY());
        (heat, lastBlastTime) = (hot, Clock.Now);

        var from = FarthestFrom(places[^1]);
        var to = FarthestFrom(from);
        var width = 0f;
        foreach (var place in places) width = Math.Max(width, DistanceToSegment(place, from, to));
        Material.Shared.SetVector(line, new(from.X, from.Y, to.X, to.Y));
        Material.Shared.SetFloat(reach, width + explosion.ExplosionRadius);
    }

    Vector2 FarthestFrom(Vector2 origin)
    {
        var farthest = origin;
        foreach (var place in places)
            if (Vector2.DistanceSquared(place, origin) > Vector2.DistanceSquared(farthest, origin)) farthest = place;
        return farthest;
    }

    static float DistanceToSegment(Vector2 point, Vector2 from, Vector2 to)
    {
        var share = from == to ? 0 : Vector2.Dot(point - from, to - from) / Vector2.DistanceSquared(from, to);
        return Vector2.Distance(point, Vector2.Lerp(from, to, share.Clamp01()));
    }

    void OnMapReset(EventArgs args, ResetMapRequestArgs reset) => End();

    void CoolDown()
    {
        if (heat is null) return;
        var cooled = (Clock.Now - lastBlastTime) / heat.CoolingTime;
        if (cooled < 1) Material.Shared.SetColor(color, heat.Color.WithAlpha(1 - cooled * cooled));
        else End();
    }

    void End()
    {
        heat = null;
        Material.Shared.Remove(reach);
    }
}
