namespace Blastrix;

/// <summary>Once there is enough fuel, every run starts beside a teleporter to the rocket.</summary>
public class Actor_BeachMapRocketTeleport : StatelessActor
{
    const float PromptHeight = 2.2f; // just above the ring
    const float DownwardShare = 0.5f;
    static readonly Vector3 _besideUnit = new(-3, -0.5f, 0);

    [Authored] SceneObject _teleportContainer;
    [Authored] TriggerArea2D _teleportTriggerArea;
    [Authored] Sprite _rocketIcon;
    [Authored] Transform _teleportedPosition;
    [Authored] BlastrixTeleporter _teleporter;
    /// <summary>
    /// Stops the unit until the player steers down or drops a bomb. Otherwise it would fall past the teleporter into the shaft below the
    /// hatch.
    /// </summary>
    [Authored] SceneObject _hatchCover;
    bool _isOffering;
    Routine? _covering;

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
        StopRoutine(_covering);
        if (_teleportContainer.ActiveSelf) _covering = StartRoutine(CoverHatch());
    }

    IEnumerator CoverHatch()
    {
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        var (bombs, steering) = (unit.GetDataSet<DS_Blastrix>(), unit.GetDataSet<DS_InputDataset>());
        var lastBomb = bombs.LastUsableItemUseTime;
        _hatchCover.SetActive(true);
        while (bombs.LastUsableItemUseTime == lastBomb && steering.TwoDimensionalInput.Y > -DownwardShare) yield return Wait.Frame;
        _hatchCover.SetActive(false);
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
