namespace Blastrix;

/// <summary>Keeps a part of the UI over something in the world: a name over its owner, a hand over what it points to.</summary>
public class EnUIWorldObjectFollowState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = new();
    [Authored] Transform _followedTransform;
    [Authored] Transform? _followingTransform;
    /// <summary>In the world, from what is followed.</summary>
    [Authored] Vector3 _offset;

    public EnUIWorldObjectFollowState() { }
    protected EnUIWorldObjectFollowState(DSGetter<DS_Canvas> canvasDataset) => _canvasDataset = canvasDataset;

    protected virtual bool ShouldFollow => true;
    /// <summary>The camera that sees the followed object; null for the canvas's own.</summary>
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

/// <summary>Follows only while it can be seen.</summary>
public class EnUIWorldFollowIfVisibleState : EnUIWorldObjectFollowState
{
    [Authored] CanvasGroup _canvasGroup;

    protected override bool ShouldFollow => _canvasGroup.Alpha > 0;
}
