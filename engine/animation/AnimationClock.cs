namespace Engine;

/// <summary>The time source of an authored animation.</summary>
public enum AnimationClock
{
    /// <summary>Real time on a screen canvas, so that panels also open while the game is paused; game time elsewhere.</summary>
    ByPlace,
    Game,
    Real,
}

static class AnimationClocks
{
    /// <summary>Returns the seconds since the last frame for an animation on this component's object.</summary>
    public static float Delta(this AnimationClock clock, Component place) => clock switch
    {
        AnimationClock.Game => Clock.Delta,
        AnimationClock.Real => Clock.RealDelta,
        _ => place.transform is RectTransform && place.GetComponentInParent<Canvas>() is { IsInWorld: false } ? Clock.RealDelta
            : Clock.Delta,
    };
}
