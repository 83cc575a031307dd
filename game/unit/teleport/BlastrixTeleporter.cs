namespace Blastrix;

/// <summary>Draws units and other actors into its trigger, shrinks them away and grows them back at its destination.</summary>
public class BlastrixTeleporter : Component, ITriggerListener
{
    const string FreezeRequestID = "Teleporter";
    const float PullSeconds = 0.35f, ScaleSeconds = 0.5f, SecondsAtDestination = 0.25f, CooldownSeconds = 1;
    /// <summary>The ground and the places around a far destination wake in the dark.</summary>
    const float SecondsInTheDark = 0.8f;

    [Authored] Transform _teleportedPosition = null!;
    [Authored] ParticleSystem _teleportEffect = null!;
    [Authored] ParticleSystem _teleportOutEffect = null!;
    [Authored] InteractionFilter _filter = new();
    /// <summary>Darkens the screen while the player's unit jumps.</summary>
    [Authored] bool _useTeleportPanel;
    readonly List<Jump> jumps = [];

    /// <summary>Raised for units only.</summary>
    [RunTime] public Action<IActor>? OnActorTeleportStarted;
    /// <summary>Raised when a unit has arrived and can move again.</summary>
    [RunTime] public Action<IActor>? OnActorTeleported;

    public Transform TeleportedPosition => _teleportedPosition;

    // A jump that went on would carry the unit away from the base, or wait for a dark screen that the way home has taken over.
    protected override void WhenTicked()
    {
        for (var i = jumps.Count - 1; i >= 0; i--)
            if (!jumps[i].Traveller.IsAlive() || jumps[i].IsPartOfRun && !BrixGameStateProvider.IsPlayerReleased) Abort(jumps[i]);
    }

    protected override void WhenDisabled()
    {
        while (jumps is [.., var jump]) Abort(jump);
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
        if (jumps.Exists(jump => jump.Traveller == actor)) return;
        var jump = new Jump(actor);
        jumps.Add(jump);
        if (jump.IsUnit) OnActorTeleportStarted.InvokeSafe(actor);
        if (jumps.Contains(jump)) jump.Routine = StartRoutine(Travel(jump));
    }

    IEnumerator Travel(Jump jump)
    {
        var traveller = jump.Traveller.MovementTransform;
        jump.Hold();
        _teleportEffect.Play();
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
        jump.Scale.Kill();
        jump.Scale = traveller.ScaleTo(1, ScaleSeconds);
        yield return Wait.Seconds(ScaleSeconds);

        _teleportEffect.Stop();
        _teleportOutEffect.Play();
        jump.Restore();
        if (jump.IsUnit) OnActorTeleported.InvokeSafe(jump.Traveller);
        yield return Wait.Seconds(CooldownSeconds);
        jumps.Remove(jump);
    }

    void Abort(Jump jump)
    {
        jumps.Remove(jump);
        StopRoutine(jump.Routine);
        jump.Restore();
        if (jumps.Count == 0 && _teleportEffect.IsAlive()) _teleportEffect.Stop();
    }

    /// <summary>One actor's way through the teleporter, with all that must be undone if it is cut short.</summary>
    sealed class Jump(IActor traveller)
    {
        readonly IBlastrixMovementController? movement = traveller.TryGetDataSet<IBlastrixMovementController>();
        readonly Body? body = traveller.MovementTransform.GetComponent<Body>();
        bool isHeld;

        public Routine? Routine;
        public Tween? Pull, Scale;
        public ITeleportPanel? Panel;

        public IActor Traveller => traveller;
        public bool IsUnit => movement is not null;
        public bool IsPlayer => ReferenceEquals(traveller, BRIXPlayerHelper_Blastrix.BlastrixActor);
        public bool IsPartOfRun { get; private set; }

        public void Hold()
        {
            (isHeld, IsPartOfRun) = (true, IsPlayer && BrixGameStateProvider.IsPlayerReleased);
            if (movement is not null) movement.RequestFreezeMovement(FreezeRequestID, resetVelocity: true);
            else
            {
                body.ResetVelocities();
                body?.Type = BodyType.Kinematic;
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
            if (!isHeld) return;
            isHeld = false;
            Pull?.Kill();
            Scale?.Kill();
            EndDarkness();
            if (!traveller.IsAlive()) return;
            traveller.MovementTransform.LocalScale = Vector3.One;
            if (movement is not null) movement.RequestUnFreezeMovement(FreezeRequestID);
            else body?.Type = BodyType.Dynamic;
        }
    }
}
