namespace Blastrix;

/// <summary>Draws units and other actors into its trigger, shrinks them away and grows them back at its destination.</summary>
public class BlastrixTeleporter : Component, ITriggerListener
{
    const string FreezeRequestID = "Teleporter";
    const float PullSeconds = 0.35f, ScaleSeconds = 0.5f, SecondsAtDestination = 0.25f, CooldownSeconds = 1;
    /// <summary>The ground and the places around a far destination wake in the dark.</summary>
    const float SecondsInTheDark = 0.8f;

    [Authored] Transform _teleportedPosition;
    [Authored] ParticleSystem _teleportEffect;
    [Authored] ParticleSystem _teleportOutEffect;
    [Authored] SimplePlaySoundSettings _enterSound = new(), _exitSound = new();
    [Authored] InteractionFilter _filter = new();
    /// <summary>Darkens the screen while the player's unit jumps.</summary>
    [Authored] bool _useTeleportPanel;
    readonly List<Jump> _jumps = [];

    /// <summary>Raised for units only.</summary>
    [RunTime] public Action<IActor>? OnActorTeleportStarted;
    /// <summary>Raised when a unit has arrived and can move again.</summary>
    [RunTime] public Action<IActor>? OnActorTeleported;

    public Transform TeleportedPosition => _teleportedPosition;

    // A jump that went on would carry the unit away from the base, or wait for a dark screen that the way home has taken over.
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
        if (IsActiveAndEnabled && _filter.ApplyFilter(other.sceneObject, out var actor) && actor is not null) Teleport(actor);
    }

    /// <summary>Teleports a unit from wherever it is, without asking the filter.</summary>
    public void TeleportBlastrix(IActor actor)
    {
        if (actor.TryGetDataSet<IBlastrixMovementController>() is not null) Teleport(actor);
    }

    void Teleport(IActor actor)
    {
        if (_jumps.Exists(jump => jump.Traveller == actor)) return;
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
        yield return Wait.Seconds(jump.Panel is null ? SecondsAtDestination : SecondsInTheDark);

        jump.EndDarkness();
        // The camera may still be on its way to the player's unit.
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

    /// <summary>One actor's way through the teleporter, with all that must be undone if it is cut short.</summary>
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

        /// <summary>Leaves the traveller where it is, at full size and free. Does nothing once it has arrived.</summary>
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
