namespace Blastrix;

/// <summary>Once there is enough fuel, every run starts beside a teleporter to the rocket.</summary>
public class Actor_BeachMapRocketTeleport : StatelessActor
{
    const float PromptHeight = 2.2f; // just above the ring
    static readonly Vector3 _besideUnit = new(-3, -0.5f, 0);

    [Authored] SceneObject _teleportContainer;
    [Authored] TriggerArea2D _teleportTriggerArea;
    [Authored] Sprite _rocketIcon;
    [Authored] Transform _teleportedPosition;
    [Authored] BlastrixTeleporter _teleporter;
    bool _isOffering;

    static IInGameConfirmButton? Prompt => GlobalDataSets.TryGetDataSet<IInGameConfirmButton>();

    protected override void OnBegin()
    {
        base.OnBegin();
        _teleportContainer.SetActive(false);
        _teleportTriggerArea.onTriggerEnterEvent += OnEntered;
        _teleportTriggerArea.onTriggerExitEvent += OnExited;
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _teleportTriggerArea.onTriggerEnterEvent -= OnEntered;
        _teleportTriggerArea.onTriggerExitEvent -= OnExited;
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        Withdraw();
        _teleportContainer.OrNull()?.SetActive(false);
    }

    void OnReleasedChanged(bool isReleased)
    {
        Withdraw();
        if (isReleased) _teleportContainer.transform.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position + _besideUnit;
        _teleportContainer.SetActive(isReleased && RocketProgress.HasEnoughFuel && !RocketProgress.IsLaunched);
    }

    void OnEntered(Collider collider, IActor? actor)
    {
        _isOffering = true;
        Prompt?.Show("ROCKET READY!", Teleport, _teleportContainer.transform, PromptHeight, _rocketIcon, "TELEPORT", hideOnClick: false);
    }

    void OnExited(Collider collider, IActor? actor) => Withdraw();

    void Teleport()
    {
        Withdraw();
        _teleporter.TeleportedPosition.Position = _teleportedPosition.Position;
        _teleporter.TeleportBlastrix(BRIXPlayerHelper_Blastrix.BlastrixActor!);
    }

    // Other features use the same prompt, so only hide it while it shows this offer.
    void Withdraw()
    {
        if (_isOffering) Prompt?.Hide();
        _isOffering = false;
    }
}
