/*
 * Lets callers that hold only a scene object play its quick animation or raise its events, by
 * finding the component on each call and forwarding to it.
 */
namespace Norvane;

/// <summary>Shortcuts to the quick animation of a scene object. All except the getter throw if the component is missing.</summary>
public static class QuickAnimExtenstions
{
    public static void PlayQuickAnim(this SceneObject sceneObject, string name) => Require(sceneObject).Play(name);

    public static void CrossFadeQuickAnim(this SceneObject sceneObject, string name, float crossFadeTime) =>
        Require(sceneObject).CrossFade(name, crossFadeTime);

    public static QuickAnimComponent? GetQuickAnimComponent(this SceneObject sceneObject)
    {
        // Only logs, so the caller has to handle null.
        if (!sceneObject.TryGetComponent<QuickAnimComponent>(out var animation)) Log.Error(Missing(sceneObject), sceneObject);
        return animation;
    }

    /// <summary>
    /// Needs a QuickAnimEngineEvent on the object, not a QuickAnimComponent. A missing component
    /// throws, whereas an unknown event name is only logged by GetEngineEvent.
    /// </summary>
    public static void InvokeQuickAnimEvent(this SceneObject sceneObject, string eventName)
    {
        var events = sceneObject.GetComponent<QuickAnimEngineEvent>()
            ?? throw new InvalidOperationException($"Can't find Quick Anim Engine Event Component on SceneObject ({sceneObject.name})");
        events.InvokeQuickAnimEvent(eventName);
    }

    static QuickAnimComponent Require(SceneObject sceneObject) =>
        sceneObject.GetComponent<QuickAnimComponent>() ?? throw new InvalidOperationException(Missing(sceneObject));

    static string Missing(SceneObject sceneObject) => $"Can't find Quick Anim component on SceneObject ({sceneObject.name})";
}
