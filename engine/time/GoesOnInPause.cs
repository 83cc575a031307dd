namespace Engine;

/// <summary>
/// While game time is suspended, routines and tweens below this component go on in real time. So a panel that stands over a game at
/// rest still counts, glides and closes.
/// </summary>
public class GoesOnInPause : Component
{
    /// <summary>Whether the component, object or other target belongs to such a panel. Only worth asking while game time is suspended.</summary>
    internal static bool Covers(object? target) => target switch
    {
        SceneObject thing => !thing.IsGone && thing.GetComponentInParent<GoesOnInPause>() is not null,
        Component part => !part.IsGone && part.GetComponentInParent<GoesOnInPause>() is not null,
        _ => false,
    };
}
