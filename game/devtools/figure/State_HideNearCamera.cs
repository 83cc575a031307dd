namespace Blastrix;

/// <summary>
/// Hides the marked figures that the camera comes too close to, because they would fill the picture. It must follow the states that move the
/// camera.
/// </summary>
public class State_HideNearCamera : MonoStateComponent
{
    /// <summary>Between the camera and the head.</summary>
    const float Nearest = 1.4f, HeadHeight = 1.6f;

    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    [Authored, Resolved] DSVarGetter<Transform> _camera = new();
    /// <summary>Each figure, and the parts of it that are hidden now.</summary>
    readonly List<(Transform Figure, List<Renderer> Hidden)> _figures = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var mark in Objects.FindAll<TarvosCharacterDisableObject>()) _figures.Add((mark.transform, []));
        _cameraUpdate.RegisterUpdate(this, OnUpdate);
        UntilExit(() =>
        {
            _cameraUpdate.UnregisterUpdate(this, OnUpdate);
            foreach (var (_, hidden) in _figures) Show(hidden);
            _figures.Clear();
        });
    }

    void OnUpdate()
    {
        foreach (var (figure, hidden) in _figures)
        {
            if (!figure.IsAlive()) continue;
            var isNear = Vector3.Distance(_camera.Value.Position, figure.Position + new Vector3(0, HeadHeight, 0)) < Nearest;
            if (isNear && hidden.Count == 0) Hide(figure, hidden);
            else if (!isNear && hidden.Count > 0) Show(hidden);
        }
    }

    static void Hide(Transform figure, List<Renderer> hidden)
    {
        figure.sceneObject.GetComponentsInChildren(hidden);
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
