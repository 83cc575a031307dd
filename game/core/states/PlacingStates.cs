namespace Blastrix;

// Both place the actor itself unless content names another transform.

public class SetLocalPositionState : MonoStateComponent
{
    [Authored] Vector3 _localPosition;
    [Authored] Transform? _setTransform;
    [Authored] bool _resetOnExit;
    Vector3 _initialPosition;
    Transform placed = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        placed = _setTransform.OrNull() ?? (HasMain ? Actor.MovementTransform : transform);
        _initialPosition = placed.LocalPosition;
        placed.LocalPosition = _localPosition;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_resetOnExit) placed.LocalPosition = _initialPosition;
    }
}

/// <summary>Puts a thing before or behind its siblings; beyond the last one it is the last.</summary>
public class SetSiblingIndexState : MonoStateComponent
{
    [Authored] Transform? _transform;
    [Authored] int _siblingIndex;
    [Authored] bool _resetDefaultOnExit;
    int _defaultIndex;
    Transform placed = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        placed = _transform.OrNull() ?? Actor.MovementTransform;
        _defaultIndex = placed.SiblingIndex;
        Place(_siblingIndex);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_resetDefaultOnExit) Place(_defaultIndex);
    }

    void Place(int index)
    {
        if (placed.Parent is not null) placed.SiblingIndex = index;
    }
}
