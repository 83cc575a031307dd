namespace Engine;

/// <summary>Which time an authored animation follows.</summary>
public enum AnimationClock
{
    /// <summary>Real time on a screen canvas, so that a panel also opens while the game stands still; game time elsewhere.</summary>
    ByPlace,
    Game,
    Real,
}

static class AnimationClocks
{
    /// <summary>The seconds that have passed since the last frame for an animation on this component's object.</summary>
    public static float Delta(this AnimationClock clock, Component place) => clock switch
    {
        AnimationClock.Game => Clock.Delta,
        AnimationClock.Real => Clock.RealDelta,
        _ => place.transform is RectTransform && place.GetComponentInParent<Canvas>() is { IsInWorld: false } ? Clock.RealDelta : Clock.Delta,
    };
}
