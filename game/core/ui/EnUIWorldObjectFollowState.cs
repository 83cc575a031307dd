namespace Blastrix;

/// <summary>Keeps a UI element over an object in the world, such as a name over its owner.</summary>
[Toolkit]
public class EnUIWorldObjectFollowState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = new();
    [Authored] Transform _followedTransform;
    [Authored] Transform? _followingTransform;
    /// <summary>In world units, relative to the followed object.</summary>
    [Authored] Vector3 _offset;

    public EnUIWorldObjectFollowState() { }
    protected EnUIWorldObjectFollowState(DSGetter<DS_Canvas> canvasDataset) => _canvasDataset = canvasDataset;

    protected virtual bool ShouldFollow => true;
    /// <summary>The camera that shows the followed object; null for the canvas's own.</summary>
    protected virtual Camera? Camera => null;

    public void FollowTransform(Transform transform)
    {
        if (ShouldFollow) FollowPosition(transform.Position);
    }

    public void FollowPosition(Vector3 position) =>
        _followingTransform!.Position = _canvasDataset.Required.GetWorldToCanvasOrientatedWorldPosition(position + _offset, Camera);

    protected override void OnGetData()
    {
        base.OnGetData();
        if (!_followingTransform.IsAlive()) _followingTransform = Actor.MovementTransform;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.LateUpdate, OnMyUpdate);
    }

    protected virtual void OnMyUpdate() => FollowTransform(_followedTransform);
}

/// <summary>Only follows while the UI element is visible.</summary>
[Toolkit]
public class EnUIWorldFollowIfVisibleState : EnUIWorldObjectFollowState
{
    [Authored] CanvasGroup _canvasGroup;

    protected override bool ShouldFollow => _canvasGroup.Alpha > 0;
}
