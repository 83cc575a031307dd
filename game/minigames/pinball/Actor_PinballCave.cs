namespace Blastrix;

/// <summary>
/// A cave whose keeper offers a game of pinball. It takes the unit to the table and back, and shows what it has won. If a visit is cut
/// short, the unit gets everything back immediately.
/// </summary>
public class Actor_PinballCave : CoreActor
{
    const string FreezeRequestID = "Teleporter";
    const float MarkerSize = 3, EffectScale = 0.55f, ScaleSeconds = 0.5f;
    /// <summary>The unit may have left the area during the first dialogue.</summary>
    const float LongestOfferDistance = 8;

    [Authored] AsyncEventField<ItemObtainShowRequest> _onShowItemObtainRequest = new();
    [Authored] List<DS_PinballGlobal.PinballPrize> _prizes = [];
    [Authored, Resolved] DSGetter<DS_DialogueSystem> _dialogueSystem = DSGetter<DS_DialogueSystem>.SingleGlobal();
    [Authored] TriggerArea2D _triggerArea;
    [Authored] Transform _challengeProviderVisual;
    [Authored] SceneObject _contentContainer;
    /// <summary>Shown until the first game is over.</summary>
    [Authored] SceneObject _lockedSceneObject;
    [Authored] SceneObject _minimapContentBlueprint;
    [Authored] ParticleSystem _teleportEffect, _teleportBaseEffect, _teleportOutEffect;
    [Authored] GenericKey _teleportPanel;
    [Authored] Actor _pinballActor;
    public BrixDialogue[] FirstMeetDialogues = [];

    IPinballChallengeOfferDisplay _caveLock = null!;
    ACS_PinballChallengeOfferDisplay _challengeProvider = null!;
    MiniMapContent_Pinball _miniMapContent = null!;
    string _uniqueID = "";
    bool _isIntroducing, _isOffering, _isAway;
    IActor? _visitor;

    public DS_DialogueSystem DialogueSystem => _dialogueSystem.Required;
    public static DS_PinballPersistent PinballPersistent => DS_PinballPersistent.GlobalSingle;

    public IReadOnlyList<DS_PinballGlobal.PinballPrize> Prizes => _prizes;
    bool IsCompleted => PinballPersistent.HasCollectedAll(ActorID, _prizes.Count);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _dialogueSystem.GetDataSet(this);
        _caveLock = GetDataSet<IPinballChallengeOfferDisplay>();
        _challengeProvider = GetComponent<ACS_PinballChallengeOfferDisplay>()!;
        _challengeProvider.OnChallengeAccepted += OnAccepted;
        _uniqueID = string.IsNullOrEmpty(CategoryID) ? ActorID : $"{CategoryID}_{ActorID}";
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _miniMapContent = DS_MiniMapGlobal.GlobalSingle.AddMiniMapContent<MiniMapContent_Pinball>(
            this, _minimapContentBlueprint, new(transform.Position.XY(), MarkerSize), _uniqueID);
        _miniMapContent.Completed = IsCompleted;
        _contentContainer.SetActive(true);
        _lockedSceneObject.SetActive(true);
        _pinballActor.sceneObject.SetActive(true); // its lamps attract players
        _triggerArea.onTriggerEnterEvent += OnEntered;
        _triggerArea.onTriggerExitEvent += OnExited;
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _triggerArea.OrNull()?.onTriggerEnterEvent -= OnEntered;
        _triggerArea.OrNull()?.onTriggerExitEvent -= OnExited;
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
        CutShort();
        if (GlobalDataSets.TryGetDataSet<DS_MiniMapGlobal>(out var miniMap)) miniMap.RemoveMiniMapContent<MiniMapContent_Pinball>(this);
    }

    protected override void WhenTicked()
    {
        if (_isOffering && Vector2.Distance(BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY(),
            transform.Position.XY()) > LongestOfferDistance) HideOffer();
    }

    void OnReleasedChanged(bool isReleased)
    {
        if (!isReleased) CutShort();
    }

    // The offer

    void OnEntered(Collider other, IActor? actor)
    {
        if (_visitor is not null || _isIntroducing) return;
        if (PinballPersistent.IsFirstMetDialogueCompleted) ShowOffer();
        else StartRoutine(Introduce());
    }

    void OnExited(Collider other, IActor? actor) => HideOffer();

    IEnumerator Introduce()
    {
        _isIntroducing = true;
        yield return Wait.RealSeconds(1);
        var request = DialogueSystem.RequestDialogue(FirstMeetDialogues);
        while (!request.IsDialogueSequenceEnded) yield return Wait.Frame;
        // Another dialogue may have replaced this one.
        if (DialogueSystem.ActiveDialogueRequest == request) DialogueSystem.CloseDialogue();
        PinballPersistent.IsFirstMetDialogueCompleted = true;
        PinballPersistent.SaveData(null);
        yield return Wait.Seconds(0.5f);
        _isIntroducing = false;
        ShowOffer();
    }

    void ShowOffer()
    {
        _isOffering = true;
        _caveLock.ShowButton(OnLeftTable,
            [.. _prizes.Select(prize => new ItemKeyProviderCountPack(prize.Prize.ItemKey, prize.Prize.Count))],
            PinballPersistent.GetCollectedPrizeIndex(this), _challengeProviderVisual);
    }

    void HideOffer()
    {
        _isOffering = false;
        _caveLock.HideButton();
    }

    void OnAccepted()
    {
        _isOffering = false;
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor;
        if (_visitor is null && unit?.TryGetDataSet<IBlastrixMovementController>() is not null) StartRoutine(GoToTable(unit));
    }

    // The visit

    IEnumerator GoToTable(IActor unit)
    {
        _visitor = unit;
        unit.Hold(this, FreezeRequestID);
        var place = unit.MovementTransform.Position;
        _teleportBaseEffect.transform.Position = _teleportEffect.transform.Position = place;
        _teleportBaseEffect.Play();
        _teleportBaseEffect.transform.LocalScale = default;
        _teleportBaseEffect.transform.ScaleTo(EffectScale, ScaleSeconds);
        yield return Wait.Seconds(ScaleSeconds);
        _teleportEffect.Play();
        unit.MovementTransform.ScaleTo(0, ScaleSeconds);
        yield return Wait.Seconds(ScaleSeconds);
        Darken();
        yield return Wait.Seconds(1);

        _isAway = true;
        _pinballActor.InitializeIfNot();
        var visit = DS_PinballGlobal.GlobalSingle;
        if (_prizes.Count > 0) visit.Prizes = _prizes;
        visit.CurrentPinballId = ActorID;
        _pinballActor.BeginIfNot();
        yield return Wait.Seconds(1);
        ToggleableRequestProvider.CloseToggleable(_teleportPanel, OtherToggleableGroupHandling.WaitForOtherDisappear);
        _teleportEffect.Stop();
        _teleportOutEffect.transform.Position = _pinballActor.GetDataSet<DS_Pinball>().KickStartPoint.Position;
        _teleportOutEffect.Play();
        unit.LetGo(this, FreezeRequestID);
    }

    // Opens the teleport panel at the window's full width.
    static void Darken() => GlobalServices.GetService<ITeleportPanel>().ActivateTeleportPanel(null);

    void OnLeftTable()
    {
        if (_visitor is { } unit) StartRoutine(ComeBack(unit));
    }

    IEnumerator ComeBack(IActor unit)
    {
        yield return Wait.Seconds(1);
        Darken();
        yield return Wait.Seconds(1);
        TakeBack(unit);
        unit.Hold(this, FreezeRequestID);
        yield return Wait.Seconds(2.5f);
        ToggleableRequestProvider.CloseToggleable(_teleportPanel, OtherToggleableGroupHandling.WaitForOtherDisappear);
        yield return Wait.Seconds(1);
        _teleportEffect.Stop();
        _teleportBaseEffect.transform.ScaleTo(0, ScaleSeconds);
        yield return Wait.Seconds(ScaleSeconds);
        _teleportBaseEffect.Stop();
        unit.LetGo(this, FreezeRequestID);
        _visitor = null;

        // This also opens the HUD again.
        DialogueSystem.CloseDialogue();
        _lockedSceneObject.SetActive(false);
        yield return Wait.Seconds(0.5f);
        ShowWonPrizes();
        _miniMapContent.Completed = IsCompleted;
        ShowOffer();
    }

    /// <summary>Stops the table, which restores the unit, and puts it back where it stood.</summary>
    void TakeBack(IActor unit)
    {
        if (!_isAway) return;
        _isAway = false;
        _pinballActor.StopIfNot();
        if (unit.IsAlive()) unit.MovementTransform.Position = _teleportBaseEffect.transform.Position;
    }

    void ShowWonPrizes()
    {
        if (!GlobalDataSets.TryGetDataSet<DS_PinballGlobal>(out var visit) || visit.LastClaimedPrizes.Count == 0) return;
        Dictionary<ItemKeyProvider, int> won = [];
        foreach (var prize in visit.LastClaimedPrizes)
            won[prize.Prize.ItemKey] = won.GetValueOrDefault(prize.Prize.ItemKey) + prize.Prize.Count;
        visit.LastClaimedPrizes.Clear();
        _onShowItemObtainRequest.Enqueue(new(new ItemKeyProviderCountPackArray(won), this, ItemObtainShowRequest.RewardHeader));
    }

    /// <summary>Ends a visit without waiting, for example when the run is over.</summary>
    void CutShort()
    {
        StopAllRoutines();
        _isIntroducing = false;
        HideOffer();
        _challengeProvider.StopWaiting();
        if (_visitor is not { } unit) return;
        _visitor = null;
        TakeBack(unit);
        if (unit.IsAlive())
        {
            Tweens.Kill(unit.MovementTransform);
            unit.MovementTransform.LocalScale = Vector3.One;
        }
        unit.LetGo(this, FreezeRequestID);
        // The way home uses the same panel.
        if (BrixGameStateProvider.IsPlayerReleased) ToggleableRequestProvider.CloseToggleable(_teleportPanel);
        ShowWonPrizes();
    }
}
