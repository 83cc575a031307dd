namespace Blastrix;

/// <summary>Pulls units and other actors into its trigger, shrinks them, and enlarges them again at its destination.</summary>
public class BlastrixTeleporter : Component, ITriggerListener
{
    const string FreezeRequestID = "Teleporter";
    const float PullSeconds = 0.35f, ScaleSeconds = 0.5f, SecondsAtDestination = 0.25f, CooldownSeconds = 1;

    [Authored] Transform _teleportedPosition;
    [Authored] ParticleSystem _teleportEffect;
    [Authored] ParticleSystem _teleportOutEffect;
    [Authored] SimplePlaySoundSettings _enterSound = new(), _exitSound = new();
    [Authored] InteractionFilter _filter = new();
    /// <summary>If true, the screen is dark during a teleport of the player's unit.</summary>
    [Authored] bool _useTeleportPanel;
    readonly List<Jump> _jumps = [];

    /// <summary>Called for units only.</summary>
    [RunTime] public Action<IActor>? OnActorTeleportStarted;
    /// <summary>Called when a unit has arrived and can move again.</summary>
    [RunTime] public Action<IActor>? OnActorTeleported;

    public Transform TeleportedPosition => _teleportedPosition;

    // Stop all teleports on the way home. Otherwise the unit could be moved away from the base, or the teleport could wait for the dark
    // screen, which the way home uses.
    protected override void WhenTicked()
    {
        for (var i = _jumps.Count - 1; i >= 0; i--)
            if (!_jumps[i].Traveller.IsAlive() || _jumps[i].IsPartOfRun && !BrixGameStateProvider.IsPlayerReleased) Abort(_jumps[i]);
    }

    protected override void WhenDisabled()
    {
        while (_jumps is [.., var jump]) Abort(jump);
    }

    public void WhenTriggerEntered(Collider other)
    {
        if (_filter.ApplyFilter(other.sceneObject, out var actor) && actor is not null) Teleport(actor);
    }

    /// <summary>Teleports a unit from any position, without checking the filter.</summary>
    public void TeleportBlastrix(IActor actor)
    {
        if (actor.TryGetDataSet<IBlastrixMovementController>() is not null) Teleport(actor);
    }

    void Teleport(IActor actor)
    {
        if (!IsActiveAndEnabled || _jumps.Exists(jump => jump.Traveller == actor)) return;
        var jump = new Jump(actor);
        _jumps.Add(jump);
        if (jump.IsUnit) OnActorTeleportStarted.InvokeSafe(actor);
        if (_jumps.Contains(jump)) jump.Routine = StartRoutine(Travel(jump));
    }

    IEnumerator Travel(Jump jump)
    {
        var traveller = jump.Traveller.MovementTransform;
        jump.Hold();
        _teleportEffect.Play();
        _enterSound.PlaySound(transform.Position.XY());
        jump.Pull = traveller.MoveTo(transform.Position.WithZ(traveller.Position.Z), PullSeconds);
        jump.Scale = traveller.ScaleTo(0, ScaleSeconds);
        if (_useTeleportPanel && jump.IsPlayer && GlobalServices.TryGetService(out jump.Panel))
        {
            var isDark = false;
            jump.Panel!.ActivateTeleportPanel(() => isDark = true);
            while (!isDark) yield return Wait.Frame;
        }
        else yield return Wait.Seconds(ScaleSeconds);

        jump.Pull.Kill();
        traveller.Position = jump.IsUnit ? _teleportedPosition.Position.WithZ(0) : _teleportedPosition.Position;
        yield return Wait.Seconds(SecondsAtDestination);

        jump.EndDarkness();
        // The camera may still be moving to the player's unit, so the volume must not depend on distance.
        _exitSound.PlaySound(traveller.Position.XY(), isVolumeDependOnDistance: !jump.IsPlayer);
        jump.Scale.Kill();
        jump.Scale = traveller.ScaleTo(1, ScaleSeconds);
        yield return Wait.Seconds(ScaleSeconds);

        _teleportEffect.Stop();
        _teleportOutEffect.Play();
        jump.Restore();
        if (jump.IsUnit) OnActorTeleported.InvokeSafe(jump.Traveller);
        yield return Wait.Seconds(CooldownSeconds);
        _jumps.Remove(jump);
    }

    void Abort(Jump jump)
    {
        _jumps.Remove(jump);
        StopRoutine(jump.Routine);
        jump.Restore();
        if (_jumps.Count == 0 && _teleportEffect.IsAlive()) _teleportEffect.Stop();
    }

    /// <summary>One actor's teleport, with everything that must be restored if it is interrupted.</summary>
    sealed class Jump(IActor traveller)
    {
        readonly IBlastrixMovementController? _movement = traveller.TryGetDataSet<IBlastrixMovementController>();
        readonly Body? _body = traveller.MovementTransform.GetComponent<Body>();
        bool _isHeld;

        public Routine? Routine;
        public Tween? Pull, Scale;
        public ITeleportPanel? Panel;

        public IActor Traveller => traveller;
        public bool IsUnit => _movement is not null;
        public bool IsPlayer => ReferenceEquals(traveller, BRIXPlayerHelper_Blastrix.BlastrixActor);
        public bool IsPartOfRun { get; private set; }

        public void Hold()
        {
            (_isHeld, IsPartOfRun) = (true, IsPlayer && BrixGameStateProvider.IsPlayerReleased);
            if (_movement is not null) _movement.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
            else
            {
                _body.ResetVelocities();
                _body?.Type = BodyType.Kinematic;
            }
        }

        public void EndDarkness()
        {
            if (Panel.IsAlive()) Panel.DeactivateTeleportPanel();
            Panel = null;
        }

        /// <summary>Leaves the actor at its position, in full size and released. Does nothing after its arrival.</summary>
        public void Restore()
        {
            if (!_isHeld) return;
            _isHeld = false;
            Pull?.Kill();
            Scale?.Kill();
            EndDarkness();
            if (!traveller.IsAlive()) return;
            traveller.MovementTransform.LocalScale = Vector3.One;
            if (_movement is not null) _movement.RequestUnFreezeMovement(FreezeRequestID);
            else _body?.Type = BodyType.Dynamic;
        }
    }
}
