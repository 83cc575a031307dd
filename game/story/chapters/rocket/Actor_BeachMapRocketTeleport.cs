namespace Blastrix;

/// <summary>Once there is enough fuel, every run begins beside a teleporter to the rocket.</summary>
public class Actor_BeachMapRocketTeleport : StatelessActor
{
    const float PromptHeight = 2.2f; // just above the ring
    const float DownwardShare = 0.5f;
    static readonly Vector3 besideUnit = new(-3, -0.5f, 0);

    [Authored] SceneObject _teleportContainer = null!;
    [Authored] TriggerArea2D _teleportTriggerArea = null!;
    [Authored] Sprite _rocketIcon = null!;
    [Authored] Transform _teleportedPosition = null!;
    [Authored] BlastrixTeleporter _teleporter = null!;
    /// <summary>
    /// Holds the unit until the player steers down or drops a bomb. It would otherwise fall down the shaft that it has dug under the hatch,
    /// past the teleporter.
    /// </summary>
    [Authored] SceneObject _hatchCover = null!;
    bool isOffering;
    Routine? covering;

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
        if (isReleased) _teleportContainer.transform.Position = BRIXPlayerHelper_Blastrix.MovementTransform.Position + besideUnit;
        _teleportContainer.SetActive(isReleased && RocketProgress.HasEnoughFuel && !RocketProgress.IsLaunched);
        StopRoutine(covering);
        if (_teleportContainer.ActiveSelf) covering = StartRoutine(CoverHatch());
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
        isOffering = true;
        Prompt?.Show("ROCKET READY!", Teleport, _teleportContainer.transform, PromptHeight, _rocketIcon, "TELEPORT", hideOnClick: false);
    }

    void OnExited(Collider collider, IActor? actor) => Withdraw();

    void Teleport()
    {
        Withdraw();
        _teleporter.TeleportedPosition.Position = _teleportedPosition.Position;
        _teleporter.TeleportBlastrix(BRIXPlayerHelper_Blastrix.BlastrixActor!);
    }

    // The prompt is shared: hide it only while it shows this offer.
    void Withdraw()
    {
        if (isOffering) Prompt?.Hide();
        isOffering = false;
    }
}
