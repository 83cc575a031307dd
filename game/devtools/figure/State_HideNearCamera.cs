namespace Blastrix;

/// <summary>
/// Hides marked objects that the camera comes too close to, because they would fill the picture. It must follow the states that move the
/// camera.
/// </summary>
public class State_HideNearCamera : MonoStateComponent
{
    const float Nearest = 1.4f, HeadHeight = 1.6f;
    /// <summary>In seconds.</summary>
    const float SearchInterval = 0.3f;

    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    [Authored, Resolved] DSVarGetter<Transform> _camera = new();
    /// <summary>All marked objects, and the parts of them that are hidden now.</summary>
    readonly Dictionary<TarvosCharacterDisableObject, List<Renderer>> _objects = [];
    float _untilSearch;

    protected override void OnEnter()
    {
        base.OnEnter();
        _untilSearch = 0;
        _cameraUpdate.RegisterUpdate(this, OnUpdate);
        UntilExit(() =>
        {
            _cameraUpdate.UnregisterUpdate(this, OnUpdate);
            foreach (var hidden in _objects.Values) Show(hidden);
            _objects.Clear();
        });
    }

    void OnUpdate()
    {
        if ((_untilSearch -= Clock.Delta) <= 0)
        {
            _untilSearch = SearchInterval;
            foreach (var mark in Objects.FindAll<TarvosCharacterDisableObject>()) _objects.TryAdd(mark, []);
        }
        foreach (var (mark, hidden) in _objects)
        {
            if (!mark.IsAlive()) continue;
            // Their origin is between the feet.
            var isNear = Vector3.Distance(_camera.Value.Position, mark.transform.Position + new Vector3(0, HeadHeight, 0)) < Nearest;
            if (isNear && hidden.Count == 0) Hide(mark, hidden);
            else if (!isNear && hidden.Count > 0) Show(hidden);
        }
    }

    static void Hide(TarvosCharacterDisableObject mark, List<Renderer> hidden)
    {
        mark.sceneObject.GetComponentsInChildren(hidden);
        hidden.RemoveAll(part => !part.enabled);
        foreach (var part in hidden) part.enabled = false;
    }

    static void Show(List<Renderer> hidden)
    {
        foreach (var part in hidden)
            if (part.IsAlive()) part.enabled = true;
        hidden.Clear();
    }
}
