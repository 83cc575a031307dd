namespace Engine;

/// <summary>
/// While game time is suspended, routines and tweens below this component go on in real time. So a panel that stands over a game at
/// rest still counts, glides and closes.
/// </summary>
public class GoesOnInPause : Component
{
    /// <summary>Whether the component, object or other target belongs to such a panel. Only worth asking while game time is suspended.</summary>
    internal static bool Covers(object? target) => ObjectOf(target)?.GetComponentInParent<GoesOnInPause>() is not null;

    /// <summary>Whether the target is a part of the world, where even what runs in real time rests in a pause.</summary>
    internal static bool IsInWorld(object? target) => ObjectOf(target) is { transform: not RectTransform } thing && !Covers(thing);

    static SceneObject? ObjectOf(object? target) => target switch
    {
        SceneObject { IsGone: false } thing => thing,
        Component { IsGone: false } part => part.sceneObject,
        _ => null,
    };
}
