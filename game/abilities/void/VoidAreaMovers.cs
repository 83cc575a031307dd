namespace Blastrix;

/// <summary>Floats up and down by a random distance.</summary>
public class VoidAreaFloating : Component
{
    [Authored] float _maxFloatingDistance = 0.5f;
    /// <summary>Seconds for one direction.</summary>
    [Authored] float _movementDuration = 2;
    [Authored] NorqEasing.Ease _ease = NorqEasing.Ease.EaseInOutSine;
    Vector3 _start;
    float _distance, _time;

    protected override void WhenEnabled() => (_start, _distance, _time) = (transform.Position, Chance.Range(0, _maxFloatingDistance), 0);

    // Otherwise the object would end up higher after each visit.
    protected override void WhenDisabled() => transform.Position = _start;

    protected override void WhenTicked()
    {
        var share = 1 - MathF.Abs(_time / _movementDuration % 2 - 1);
        transform.Position = _start + Vector3.UnitY * NorqEasing.GetEasingFunction(_ease)!(0, _distance, share);
        _time += Clock.Delta;
    }
}

/// <summary>Moves along the path of its <see cref="PathFollower"/>, and stops permanently at the first contact.</summary>
public class VoidAreaPathMovement : Component
{
    /// <summary>World units from the start of the path.</summary>
    [Authored] float _initialMovementPosition;
    PathFollower? _curveMovement;
    Trigger2DFilter? _trigger2DFilter;
    TriggerArea2D? _triggerArea2D;
    CollisionArea2D? _collisionArea2D;

    protected override void WhenCreated()
    {
        _curveMovement = GetComponent<PathFollower>();
        (_trigger2DFilter, _triggerArea2D, _collisionArea2D) =
            (GetComponent<Trigger2DFilter>(), GetComponent<TriggerArea2D>(), GetComponent<CollisionArea2D>());
    }

    protected override void WhenEnabled()
    {
        StartRoutine(StartLater());
        _trigger2DFilter?.Register(OnTriggered);
        _triggerArea2D?.onTriggerEnterEvent += OnTriggered;
        _collisionArea2D?.onCollisionEnterEvent += OnCollided;
    }

    protected override void WhenDisabled() => Clear();

    IEnumerator StartLater()
    {
        yield return Wait.Frame;
        yield return Wait.Frame;
        _curveMovement?.Distance = _initialMovementPosition;
        _curveMovement?.Play();
    }

    void OnTriggered(Collider collider, IActor? actor) => Halt();
    void OnCollided(Contact contact, IActor? actor) => Halt();

    void Halt()
    {
        Clear();
        StopAllRoutines();
        _curveMovement?.Stop();
    }

    void Clear()
    {
        _trigger2DFilter?.Unregister(OnTriggered);
        _triggerArea2D?.onTriggerEnterEvent -= OnTriggered;
        _collisionArea2D?.onCollisionEnterEvent -= OnCollided;
    }
}
