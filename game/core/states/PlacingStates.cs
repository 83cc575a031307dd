/*
 * Two states that move a transform or reorder it among its siblings on entry, finish at once, and
 * can put it back on exit. Each remembers the transform and its old value at entry, so the reset
 * reaches the same object.
 */
namespace Blastrix;

// Both move the actor itself unless content names another transform.

[Toolkit]
public class SetLocalPositionState : MonoStateComponent
{
    [Authored] Vector3 _localPosition;
    [Authored] Transform? _setTransform;
    [Authored] bool _resetOnExit;
    Vector3 _initialPosition;
    Transform _placed = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        // The named transform comes first, then the actor's, and without an actor the component's
        // own.
        _placed = _setTransform.OrNull() ?? (HasMain ? Actor.MovementTransform : transform);
        _initialPosition = _placed.LocalPosition;
        _placed.LocalPosition = _localPosition;
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_resetOnExit) _placed.LocalPosition = _initialPosition;
    }
}

/// <summary>Sets the sibling index of an object. An index that is too high moves it to the end.</summary>
[Toolkit]
public class SetSiblingIndexState : MonoStateComponent
{
    [Authored] Transform? _transform;
    [Authored] int _siblingIndex;
    [Authored] bool _resetDefaultOnExit;
    int _defaultIndex;
    Transform _placed = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _placed = _transform.OrNull() ?? Actor.MovementTransform;
        _defaultIndex = _placed.SiblingIndex;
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
        // An object without a parent keeps its place, both on entry and on reset.
        if (_placed.Parent is not null) _placed.SiblingIndex = index;
    }
}
