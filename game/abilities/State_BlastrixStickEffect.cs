/*
 * Holds a unit in place by a freeze request and marks the spot with a harmless explosion. OnEnter
 * goes to Stick directly or by way of the MoveAndStick slide, and Stick starts to listen for what
 * may end the hold. Release then stops listening, and DelayedRelease lifts the freeze and reports
 * the end of the delegation. OnExit repeats this clean-up without conditions, so the state may be
 * left at any point, even in the middle of the slide.
 */
namespace Blastrix;

/// <summary>
/// An effect that sticks a unit to the ground. The unit may slide on a little, then the ground cracks around it. It stays there until the
/// player's next touch ends, until a bomb is fired by key, or for a limited time.
/// </summary>
public class State_BlastrixStickEffect : MonoStateComponentWithCancellationToken, IDelegationObject
{
    /// <summary>
    /// Freezing and unfreezing are matched by this ID, so both must use the same one.
    /// </summary>
    internal const string FreezeRequestID = "BlastrixStick";
    const float ScreenShake = 2, MinSpeed = 1;

    [Authored, Resolved]
    DSGetter<IBlastrixMovementController> _movementController = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved]
    DSGetter<BasePhysicsStatsDataset> _physicsStatsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<DS_BlastrixSkinOwner> _blastrixSkinOwner = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSGetter<EffectApplierDataset> _effectApplierDataset = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] EventField<ExplosionSignalArgs> _explosionEvent = new();
    [Authored] EventField<CameraRigImpulseArgs> _stickImpulseEvent = new();
    /// <summary>The index of the crack's shape.</summary>
    [Authored] int _crackTextureIndex = 70;
    [Authored] float _crackRadius = 2;
    [Authored] SceneObject? _stickParticle;
    [Authored] float _particleScale = 1;
    /// <summary>The distance that the unit slides before it sticks.</summary>
    [Authored] float _stickMovementDistance;
    /// <summary>How long it sticks at most, in seconds; 0 for no limit.</summary>
    [Authored] float _longestStick;
    DS_BlastrixSkin? _skin;

    /// <summary>
    /// OnExit raises this even if DelayedRelease has already done so, so handlers must accept a
    /// second call.
    /// </summary>
    public event Action<IDelegationObject>? DelegationEnded;

    public int Priority => 0;
    public bool CanDelegate { get; set; }
    public IBlastrixMovementController MovementController => _movementController.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _effectApplierDataset.Required.DurationDelegation.Register(this);
        if (_stickMovementDistance > 0) StartRoutine(MoveAndStick());
        else Stick();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _effectApplierDataset.Required.DurationDelegation.UnRegister(this);
        DelegationEnded?.Invoke(this);
        // Removing a handler that was never added does nothing, so this also works if the unit has
        // not stuck yet.
        AwaitRelease(false);
        MovementController.RequestUnFreezeMovement(FreezeRequestID);
        // Ends a slide or a time limit that is still running; otherwise the slide would go on to
        // Stick after the exit.
        StopAllRoutines();
        ReleaseSkin();
    }

    IEnumerator MoveAndStick()
    {
        // Read the velocity before the freeze below, which resets it.
        var velocity = _physicsStatsDataset.Required.LatestVelocity.XY();
        _skin = _blastrixSkinOwner.Required.ActiveSkinInstance?.TryGetDataSet<DS_BlastrixSkin>();
        _skin?.Status = ShellVisualPartsStatus.SnappedToMin;
        MovementController.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);

        // The minimum avoids a division by zero and bounds the slide's time. With a distance of 2,
        // a speed of 8 gives 0.25 seconds, while a speed of 0.5 is raised to 1 and gives 2
        // seconds.
        var speed = Math.Max(velocity.Length(), MinSpeed);
        var step = HVectorMath.Normalize(velocity.XYZ(), out _) * speed;
        var moved = MovementController.Rigidbody!.transform;
        for (var timer = new Timer(_stickMovementDistance / speed); timer.TickFixed();)
        {
            // The frozen body no longer moves by its velocity, so the position is advanced by hand
            // in each physics step.
            moved.Position += step * Clock.FixedStep;
            yield return Wait.Step;
        }
        Stick();
    }

    void Stick()
    {
        AwaitRelease(true);
        // Without a slide this is the first freeze; after a slide it repeats the request under the
        // same ID.
        MovementController.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
        _explosionEvent.Raise(Actor,
            new(Actor.MovementTransform.Position, _crackRadius, _crackTextureIndex, Color.White, 0, OnExplosionCalculated, ScreenShake,
                requestingActor: Actor, damage: 0));
        _stickImpulseEvent.Raise(Actor, new(1));
        // The limit counts from the moment of sticking, so the slide is not part of it.
        if (_longestStick > 0) StartRoutine(ReleaseInTime());
    }

    IEnumerator ReleaseInTime()
    {
        yield return Wait.Seconds(_longestStick);
        Release();
    }

    void OnExplosionCalculated(ExplosionCalculatedArgs result)
    {
        if (_stickParticle.IsAlive() && GOPool!.Retrieve(_stickParticle, result.Explosion.Position, Quaternion.Identity) is { } dust)
        {
            // Uses the mean of the two radii: 2 and 3 give a scale of 2.5 before _particleScale.
            // Scale and colour are set before the particle is activated.
            dust.transform.SetAllScale((result.Explosion.ExplosionRadius + result.Explosion.OriginalExplosionRadius) / 2 * _particleScale);
            if (dust.TryGetComponent<TerrainBlendingExplosionParticle>(out var particle)) particle.SetColorOf(result.CutForegrounds);
            dust.SetActive(true);
        }
        FinishIfNot();
    }

    void AwaitRelease(bool awaits)
    {
        // Unsubscribes first in both cases, so a repeated call with true cannot add the handlers
        // twice.
        _inputDataset.Required.onHasInputChanged -= OnHasInputChanged;
        _blastrix.Required.onBlastrixUsedUsableItem -= OnBombUsed;
        if (!awaits) return;
        _inputDataset.Required.onHasInputChanged += OnHasInputChanged;
        _blastrix.Required.onBlastrixUsedUsableItem += OnBombUsed;
    }

    void OnHasInputChanged(IActor unit, bool old, bool hasInput)
    {
        // A touch that begins is ignored. Only the change to no input releases the unit, so a
        // touch already held on entry counts when it ends.
        if (!hasInput) Release();
    }

    void OnBombUsed(BlastrixUseBombRequestArgs use) => Release();

    void Release()
    {
        AwaitRelease(false);
        StartRoutine(DelayedRelease());
        ReleaseSkin();
    }

    IEnumerator DelayedRelease()
    {
        // The freeze lasts two routine steps longer than the skin's snapped state, which Release
        // ends at once.
        yield return null;
        yield return null;
        MovementController.RequestUnFreezeMovement(FreezeRequestID);
        DelegationEnded?.Invoke(this);
        FinishIfNot();
    }

    void ReleaseSkin()
    {
        _skin?.Status = ShellVisualPartsStatus.Dynamic;
        // Forgetting the skin keeps a later call, such as the one in OnExit, from setting its
        // status again. It is also null if there was no slide.
        _skin = null;
    }
}
