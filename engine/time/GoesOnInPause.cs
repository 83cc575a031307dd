namespace Engine;

/// <summary>
/// While game time is suspended, routines, tweens and timelines on this component's object and its descendants use real time. This way, a
/// panel can animate and close while the game is paused. Looping sounds there, such as the wind, are not silenced either.
/// </summary>
public class GoesOnInPause : Component
{
    /// <summary>Returns whether the target belongs to such a panel. Only call this while game time is suspended.</summary>
    internal static bool Covers(object? target) => ObjectOf(target)?.GetComponentInParent<GoesOnInPause>() is not null;

    /// <summary>Returns whether the target is part of the world, where even tweens in real time stop during a pause.</summary>
    internal static bool IsInWorld(object? target) => ObjectOf(target) is { transform: not RectTransform } thing && !Covers(thing);

    static SceneObject? ObjectOf(object? target) => target switch
    {
        SceneObject { IsGone: false } thing => thing,
        Component { IsGone: false } part => part.sceneObject,
        _ => null,
    };
}
