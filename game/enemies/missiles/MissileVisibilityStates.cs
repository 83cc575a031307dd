namespace Blastrix;

/// <summary>Base class for states that hide a missile and disable its physics, or restore both.</summary>
public abstract class VisualAndPhysicsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IRigidbodyDataset> _rigidbody = new();
    [Authored, Resolved] DSGetter<IColliderDataset> _collider = new();
    [Authored, Resolved] DSGetter<RendererDataset> _renderer = new();

    protected void SetPresent(bool isPresent)
    {
        _rigidbody.Required.IsStatic = !isPresent;
        _collider.Required.IsAllEnabled = isPresent;
        _renderer.Required.Renderer!.enabled = isPresent;
    }
}

public class ResetVisualAndPhysicsState : VisualAndPhysicsState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        SetPresent(true);
        FinishIfNot();
    }
}

public class DeactiveVisualAndPhysicsState : VisualAndPhysicsState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        SetPresent(false);
        FinishIfNot();
    }
}

/// <summary>Hides the missile one frame after its health has run out.</summary>
public class DeactiveVisualAndPhysicsOnDeadState : VisualAndPhysicsState
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _attributeDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var health = _attributeDataset.Required;
        health.onCurrentChanged += OnHealthChanged;
        UntilExit(() => health.onCurrentChanged -= OnHealthChanged);
        // The missile is pooled: a pending hide must not affect its next launch.
        UntilExit(StopAllRoutines);
        FinishIfNot();
    }

    void OnHealthChanged(IActor? missile, float old, float health)
    {
        if (old > 0 && health <= 0 && sceneObject.IsActive) StartRoutine(HideNextFrame());
    }

    IEnumerator HideNextFrame()
    {
        yield return Wait.Frame;
        SetPresent(false);
    }
}

/// <summary>Clears the trails that a pooled missile still has from its last flight.</summary>
public class ResetTrailState : MonoStateComponent
{
    [Authored] DSGetter<TrailDataset>[] _trailDataset = [new()];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var trail in _trailDataset) trail.GetDataSet(Actor)!.Trail.Clear();
    }
}
