/*
 * Throws the unit upwards by setting its vertical velocity, then runs four routines side by side
 * that follow the body, steer it, turn the model and fade the sprites. `Jump` first calls `Clear`,
 * so a new jump starts from a clean state. The routines share the borrowed skin and the modifier
 * on the crawl, and `Clear` gives both back along with the collider radius. `ShowSprites` ends the
 * jump by calling `Clear`, which stops the other routines too.
 */
namespace Blastrix;

/// <summary>Throws the unit upwards.</summary>
public interface IBlastrixJumpservice
{
    /// <summary>Factors for all jumps. Whoever adds a factor must remove it.</summary>
    Dictionary<Component, float> JumpSpeedMultipliers { get; }
    event Action? OnJump;
    void Jump(float jumpSpeedMultiplier);
    /// <summary>Ends the effects of the current jump. The unit keeps flying.</summary>
    void Clear();
}

/// <summary>
/// Makes the unit jump. While it rises, it is narrower, can be steered sideways, and points in its direction of movement.
/// </summary>
public class BlastrixJumperService : ActorMonoService<IBlastrixJumpservice>, IBlastrixJumpservice
{
    const float RadiusWhileRising = 0.5f;
    /// <summary>Below this share of the initial speed, the unit can be steered better, to reach a ledge at the top.</summary>
    const float NearTop = 0.2f;

    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored] DSGetter<DS_BlastrixSkinOwner> _blastrixShell = new();
    [Authored] DSGetter<INumericAttribute> _speedAttribute = new();
    [Authored] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored] DSGetter<IBlastrixMovementController> _movementController = new();
    [Authored] DSGetter<IBlastrixColliderRadiusService> _colliderRadiusService = new();
    /// <summary>The upward speed per point of the speed attribute.</summary>
    [Authored] float _jumpSpeed = 10;
    [Authored] float _horizontalAirControl = 1;
    [Authored] ParticleSystem[] _particles = [];
    [Authored] SpriteRenderer[] _sprites = [];
    [Authored] float _spritesFadeInDuration;
    /// <summary>The sprites start to fade below this upward speed, per point of the speed attribute.</summary>
    [Authored] float _spritesFadeOutSpeedThreshold;
    [Authored] float _spritesFadeOutDuration;
    /// <summary>Degrees per second.</summary>
    [Authored] float _rotateSpeed;
    [Authored] float _rotationStopSpeedThreshold = 3;
    [Authored] TimelineDirector _soundTimeline;

    SpriteFader? _fader;
    Transform? _modelTransform;
    DS_BlastrixSkin? _shellVisualParts;
    /// <summary>
    /// Set together with the arguments below while the crawl is modified. Removal needs the same
    /// module and the same arguments, even if another module is active by then.
    /// </summary>
    DS_BlastrixMovementModule_Default? _verticalSpeedModifiedModule;
    AttributeModificationArgs? _verticalSpeedModifierArgs;

    public event Action? OnJump;

    public Dictionary<Component, float> JumpSpeedMultipliers { get; } = [];

    protected override bool BeginOnActorInitialize => true;
    protected override IBlastrixJumpservice Service => this;

    Body Body => _playerPhysics.Required.Rigidbody!;
    SpriteFader Fader => _fader ??= new(_sprites);

    public override void OnServiceBegin() { }
    public override void OnServiceStop() => Clear();

    protected override void OnActorStop(IActor actor)
    {
        base.OnActorStop(actor);
        Clear();
    }

    public void Jump(float jumpSpeedMultiplier)
    {
        // The data sets are looked up at the first jump; this one getter stands for all six.
        if (_colliderRadiusService.Data is null) Resolve();
        _soundTimeline.Play();
        // Has to come before the radius and the skin are taken, because it would give them back
        // again.
        Clear();
        _colliderRadiusService.Required.AddRadiusMultiplication(this, RadiusWhileRising);
        // Still in points of the attribute, without `_jumpSpeed`. With an attribute of 1.5, a
        // multiplier of 2 and one factor of 0.5, this ends at 1.5; at a `_jumpSpeed` of 10 the
        // body rises at 15, and the fade threshold is scaled by 1.5.
        var speed = _speedAttribute.Required.Current * jumpSpeedMultiplier;
        foreach (var factor in JumpSpeedMultipliers.Values) speed *= factor;
        TakeSkin();
        Body.SetVelocity(Body.Velocity.X, speed * _jumpSpeed);
        OnJump.InvokeSafe();

        foreach (var particles in _particles) particles.Play();
        StartRoutine(FollowBody());
        StartRoutine(SteerInAir());
        StartRoutine(TurnAlongPath());
        StartRoutine(ShowSprites(speed * _spritesFadeOutSpeedThreshold));
    }

    public void Clear()
    {
        StopAllRoutines();
        // A dying unit only has its routines stopped; its objects are left alone.
        if (!this.IsAlive() || IsDying) return;
        StopParticles();
        foreach (var sprite in _sprites) sprite.sceneObject.SetActive(false);
        // Must precede `ReleaseSkin`, which forgets the transform.
        if (_modelTransform.IsAlive()) (_modelTransform.LocalScale, _modelTransform.LocalRotation) = (Vector3.One, Quaternion.Identity);
        ReleaseSkin();
        RestoreCrawl();
        // The data is null if there was no jump yet. After a full jump, `ShowSprites` has already
        // removed the factor.
        _colliderRadiusService.Data?.RemoveRadiusMultiplication(this);
    }

    void Resolve()
    {
        _playerPhysics.GetDataSet(Actor);
        _blastrixShell.GetDataSet(Actor.FinalUser);
        _speedAttribute.GetDataSet(Actor);
        _inputDataset.GetDataSet(Actor);
        _movementController.GetDataSet(Actor);
        _colliderRadiusService.GetDataSet(Actor);
    }

    void TakeSkin()
    {
        // Without a skin the model stays null: `TurnAlongPath` then ends at once, and `FollowBody`
        // uses no rotation.
        if (_blastrixShell.Required.ActiveSkinInstance is not { } skin) return;
        (_shellVisualParts, _modelTransform) = (skin.GetDataSet<DS_BlastrixSkin>(), skin.MovementTransform);
        _shellVisualParts.Status = ShellVisualPartsStatus.SnappedToMin;
        _shellVisualParts.BeginTurning(this, Body);
    }

    void ReleaseSkin()
    {
        _shellVisualParts?.Status = ShellVisualPartsStatus.Dynamic;
        _shellVisualParts?.EndTurning(this);
        (_shellVisualParts, _modelTransform) = (null, null);
    }

    IEnumerator FollowBody()
    {
        // Runs until `Clear` stops it.
        while (true)
        {
            transform.Position = Body.Position.XYZ();
            transform.Rotation = _modelTransform.OrNull()?.Rotation ?? Quaternion.Identity;
            yield return null;
        }
    }

    IEnumerator SteerInAir()
    {
        yield return Wait.Step;
        // Read after one physics step. The loop below is only entered if this is above zero, so
        // the division by it is valid.
        var initialSpeed = Body.Velocity.Y;
        // In the air the crawl pushes downwards, which would shorten a steered jump.
        if (_movementController.Required.ActiveModuleData is DS_BlastrixMovementModule_Default crawl)
        {
            (_verticalSpeedModifiedModule, _verticalSpeedModifierArgs) =
                (crawl, new(-crawl.VerticalMovementSpeedMultiplier, Actor, Actor, Actor));
            // The modifier is the negative of the current value, so 0.5 gets -0.5 and becomes 0.
            // Modifiers that others add during the jump still count.
            crawl.AddVerticalMovementSpeedModifier(_verticalSpeedModifierArgs);
        }
        while (Body.Velocity.Y > 0)
        {
            var share = Body.Velocity.Y / initialSpeed;
            // Control fades with the speed, but starts afresh near the top. With an initial speed
            // of 20, a speed of 10 gives 0.5, 4 gives 0.2, 3.9 gives 0.975 and 1 gives 0.25.
            var control = share < NearTop ? share / NearTop : share;
            Body.AddForce(new(_inputDataset.Required.TwoDimensionalInput.X * control * _horizontalAirControl, 0));
            yield return Wait.Step;
        }
        RestoreCrawl();
    }

    void RestoreCrawl()
    {
        // Clearing both fields makes a second call do nothing; it comes from `SteerInAir` at the
        // top and from `Clear`.
        _verticalSpeedModifiedModule?.RemoveVerticalMovementSpeedModifier(_verticalSpeedModifierArgs!);
        (_verticalSpeedModifiedModule, _verticalSpeedModifierArgs) = (null, null);
    }

    IEnumerator TurnAlongPath()
    {
        while (_modelTransform.IsAlive() && Body.Velocity.Y > _rotationStopSpeedThreshold)
        {
            var angle = Rotations.ToEuler(_modelTransform.Rotation).Z;
            // Zero is straight up, and moving right gives negative angles: a velocity of (10, 10)
            // gives -45.
            var goal = float.RadiansToDegrees(MathF.Atan2(-Body.Velocity.X, Body.Velocity.Y));
            var most = _rotateSpeed * Clock.Delta;
            // The remainder picks the shorter way round: from 350 to -45 it is -35, not -395. At
            // 360 degrees per second and a frame of 0.02 seconds, 7.2 of these are turned.
            _modelTransform.Rotation = Rotations.AboutZ(angle + Math.Clamp(MathF.IEEERemainder(goal - angle, 360), -most, most));
            yield return null;
        }
        if (_modelTransform.IsAlive())
        {
            // The body takes over the angle the model has reached, before the model's own rotation
            // is reset.
            Body.transform.Rotation = _modelTransform.Rotation;
            _modelTransform.LocalRotation = Quaternion.Identity;
        }
        ReleaseSkin();
    }

    IEnumerator ShowSprites(float fadeOutSpeed)
    {
        foreach (var sprite in _sprites) sprite.sceneObject.SetActive(true);
        Fader.Show(0);
        for (var time = 0f; time < _spritesFadeInDuration;)
        {
            time += Clock.Delta;
            Fader.Show(time / _spritesFadeInDuration);
            yield return null;
        }
        while (Body.Velocity.Y > fadeOutSpeed) yield return null;

        // The unit gets its full width back when the fade begins, not when it ends.
        _colliderRadiusService.Required.RemoveRadiusMultiplication(this);
        StopParticles();
        // A threshold of zero skips the fade, which also avoids dividing by zero below.
        for (var time = 0f; time < _spritesFadeOutDuration && fadeOutSpeed > 0;)
        {
            time += Clock.Delta;
            // The slower of time and speed decides. With a threshold of 4 and a speed of 3, at
            // most 0.25 is faded, however much time has passed; once the unit falls, only time
            // counts.
            var faded = Math.Min(time / _spritesFadeOutDuration, 1 - Body.Velocity.Y / fadeOutSpeed);
            Fader.Show(1 - faded);
            // The unit is at or above the threshold speed again, for example after another push,
            // so the jump ends without the rest of the fade.
            if (faded <= 0) break;
            yield return null;
        }
        // Also stops `FollowBody`, which has no end of its own, and steering if the unit still
        // rises.
        Clear();
    }

    void StopParticles()
    {
        foreach (var particles in _particles) particles.Stop();
    }
}
