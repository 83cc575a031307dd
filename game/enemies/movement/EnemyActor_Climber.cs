/*
 * Drives a crawling enemy from the fixed update: while the movement module is controlling, Climb
 * builds a ClimbingProbe from the capsule in each step and lets it move the body. OnBegin fetches
 * the data sets that Climb requires and only then subscribes it, at once or when the module
 * reports that it took control. OnStop undoes both subscriptions.
 */
namespace Blastrix;

/// <summary>An enemy with a capsule collider that crawls along floors and up walls while its movement module is active.</summary>
public class EnemyActor_Climber : CoreActor
{
    const float OverhangReach = 0.1f;

    [Authored] DSGetter<BasePhysicsDataSet> _physicsDataSet = new();
    [Authored] DSGetter<DS_InputDataset> _movementInput = new();
    [Authored] DSGetter<INumericAttribute> _movementSpeed = new();
    [Authored] DS_BlastrixMovementModule_Default _movementModule = new();
    /// <summary>The rays after the first one, which points straight down.</summary>
    [Authored] int _rayCount = 5;

    public DS_BlastrixMovementModule_Default MovementModule => _movementModule;
    public float MovementSpeed => _movementSpeed.Required.Current;
    public float VerticalMovementSpeed => _movementModule.VerticalMovementSpeedMultiplier / 3;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_movementModule);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        if (!IsRunning) return;
        _physicsDataSet.GetDataSet(this);
        _movementInput.GetDataSet(this);
        _movementSpeed.GetDataSet(this);
        // The event below reports only later changes, so a module that is already controlling
        // needs its subscription here.
        if (_movementModule.IsControlling) StaticUpdater.onFixedUpdate += Climb;
        _movementModule.onIsControllingChanged += OnIsControllingChanged;
    }

    protected override void OnStop()
    {
        _movementModule.onIsControllingChanged -= OnIsControllingChanged;
        // Removing a handler that is not subscribed does nothing, so this also holds when the
        // module was not controlling.
        StaticUpdater.onFixedUpdate -= Climb;
        base.OnStop();
    }

    void OnIsControllingChanged(IActor? module, bool was, bool isControlling)
    {
        if (isControlling) StaticUpdater.onFixedUpdate += Climb;
        else StaticUpdater.onFixedUpdate -= Climb;
    }

    void Climb()
    {
        var (physics, input) = (_physicsDataSet.Required, _movementInput.Required);
        if (!_movementModule.IsControlling || _movementModule.IsMovementFrozen || input.Input <= ClimbingProbe.InputThreshold)
        {
            // Without this, the direction of the last climbing step would stay applied while the
            // enemy is frozen or has no input.
            _movementModule.AppliedVelocityDirection = default;
            return;
        }
        var (bounds, radius) = (physics.CapsuleCollider!.Bounds, physics.CapsuleCollider.Size.X / 2);
        // Centre of the capsule's lower round end: with Min.Y 2 and Size.X 0.6 the radius is 0.3
        // and y is 2.3.
        var lowerEnd = new Vector2(bounds.Center.X, bounds.Min.Y + radius);
        new ClimbingProbe(_rayCount + 1, _rayCount, OverhangReach)
            .Climb(physics.Rigidbody!, lowerEnd, radius, input, _movementModule, MovementSpeed, VerticalMovementSpeed);
    }
}
