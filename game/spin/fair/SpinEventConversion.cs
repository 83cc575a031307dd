namespace Blastrix;

/// <summary>Lets the player change clover coins into tickets on the way home, before the base opens.</summary>
public class State_SpinConversionPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField _preBaseEvent = new();
    [Authored] GenericKey _panelKey;
    readonly PanelHold _panel;

    public State_SpinConversionPanelTrigger() => _panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _preBaseEvent.TryRegisterEvent(Actor, OnPreBase, PreBaseDelegationPriorities.CollectedPanel, "CollectedPanelLoad");
        UntilExit(() =>
        {
            _panel.Release();
            _preBaseEvent.TryUnregisterEvent(Actor);
        });
    }

    void OnPreBase(IEventContext? context) => _panel.Show(_panelKey, onDone: _preBaseEvent.FinishOperation);
}

/// <summary>Changes coins into tickets, or into twice as many for a clip.</summary>
public class State_SpinConversionPanel : MonoStateComponent
{
    const int MultiplyFactor = 2;

    [Authored] Button _canNotConvertButton, _normalConvertButton;
    /// <summary>For owners of the free multiplier.</summary>
    [Authored] Button _unlimitedMultiplyButton;
    [Authored] BlastrixRewardedBoostButton _multiplyWithBoost;
    [Authored] Label _earnedTicketsText;
    [Authored] List<SceneObject> _multipliedSceneObjects = [];
    [Authored] ParticleSystem _collectParticle;
    [Authored] SceneObject _notConvertableGroup, _convertableGroup;
    [Authored] Label _coinsText;
    DS_SpinEventGlobal _spinEventGlobal = null!;
    int _earnedTickets;

    bool IsConvertable => _earnedTickets > 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        _spinEventGlobal = DS_SpinEventGlobal.GlobalSingle;
        var (coins, price) =
            (DefaultPlayerInventory.GetItemCount(_spinEventGlobal.SpinEventCurrencyItemKey), _spinEventGlobal.RequiredCoinPerTicket);
        _earnedTickets = price == 0 ? 0 : coins / price;
        _earnedTicketsText.Text = $"{_earnedTickets}";
        _coinsText.Text = $"{(IsConvertable ? _earnedTickets * price : coins)}";
        _notConvertableGroup.SetActive(!IsConvertable);
        _convertableGroup.SetActive(IsConvertable);
        _multiplyWithBoost.BigTitleTextOnPanel = $"+{_earnedTickets * MultiplyFactor}";
        _multiplyWithBoost.SmallTitleTextOnPanel = "Spins";
        foreach (var part in _multipliedSceneObjects) part.SetActive(false);
        ShowButtons();
        Listen();
    }

    protected override void OnExit()
    {
        base.OnExit();
        ClearButtonListeners();
    }

    void ShowButtons()
    {
        // The coins that a blast has paid cannot be doubled as well.
        var hasBlasted = DS_SpinEventGlobalPersistent.GlobalSingle.LastSpinTNTExplodedAttemptCount
            == GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
        var canMultiply = IsConvertable && !hasBlasted;
        var isFree = canMultiply && DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.FreeMultiplierBoostKey) > 0;
        _canNotConvertButton.sceneObject.SetActive(!IsConvertable);
        _normalConvertButton.sceneObject.SetActive(IsConvertable && !isFree);
        _unlimitedMultiplyButton.sceneObject.SetActive(isFree);
        _multiplyWithBoost.sceneObject.SetActive(canMultiply && !isFree);
    }

    void Listen()
    {
        ClearButtonListeners();
        _canNotConvertButton.Clicked += OnCanNotConvert;
        _normalConvertButton.Clicked += OnNormalConvert;
        _unlimitedMultiplyButton.Clicked += MultiplyEarnings;
        _multiplyWithBoost.OnRewardedBoostStarted += OnMultiplyWithBoostStarted;
        _multiplyWithBoost.OnRewardedBoostFinished += OnMultiplyWithBoostFinished;
    }

    void ClearButtonListeners()
    {
        _canNotConvertButton.Clicked -= OnCanNotConvert;
        _normalConvertButton.Clicked -= OnNormalConvert;
        _unlimitedMultiplyButton.Clicked -= MultiplyEarnings;
        _multiplyWithBoost.OnRewardedBoostStarted -= OnMultiplyWithBoostStarted;
        _multiplyWithBoost.OnRewardedBoostFinished -= OnMultiplyWithBoostFinished;
    }

    void OnCanNotConvert()
    {
        ClearButtonListeners();
        DefaultPlayerInventory.SaveData();
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    void OnNormalConvert()
    {
        ClearButtonListeners();
        PlayParticleAt(_normalConvertButton);
        Pay(1);
        StartRoutine(CloseAfter(1));
    }

    void MultiplyEarnings()
    {
        PlayParticleAt(_multiplyWithBoost.sceneObject.ActiveSelf ? _multiplyWithBoost.Button : _unlimitedMultiplyButton);
        ClearButtonListeners();
        foreach (var part in _multipliedSceneObjects) part.SetActive(true);
        Pay(MultiplyFactor);
        var earned = _earnedTickets;
        _earnedTickets *= MultiplyFactor;
        StartRoutine(CountUp(earned, _earnedTickets));
    }

    // Ignore the panel's buttons until the clip has ended.
    void OnMultiplyWithBoostStarted()
    {
        ClearButtonListeners();
        _multiplyWithBoost.OnRewardedBoostFinished += OnMultiplyWithBoostFinished;
    }

    void OnMultiplyWithBoostFinished(bool isSucceed, bool isTicketUsed)
    {
        Log.Info("OnMultiplyWithBoostFinished: " + isSucceed);
        if (isSucceed && IsRunning) MultiplyEarnings();
        else if (isSucceed) Pay(MultiplyFactor); // the panel has closed meanwhile
        else if (IsRunning) Listen();
    }

    void Pay(int factor)
    {
        DefaultPlayerInventory.AddItem(_spinEventGlobal.SpinEventTicketItemKey, _earnedTickets * factor, false);
        DefaultPlayerInventory.RemoveItem(_spinEventGlobal.SpinEventCurrencyItemKey,
            _earnedTickets * _spinEventGlobal.RequiredCoinPerTicket, false);
        DefaultPlayerInventory.SaveData();
    }

    IEnumerator CountUp(int from, int to)
    {
        yield return Wait.Seconds(0.5f);
        for (var timer = new Timer(1); timer.IsRunning; timer.Tick())
        {
            _earnedTicketsText.Text = $"{(int)(from + (to - from) * Math.Clamp(timer.Percentage, 0, 1))}";
            yield return Wait.Frame;
        }
        _earnedTicketsText.Text = $"{to}";
        yield return CloseAfter(1);
    }

    IEnumerator CloseAfter(float seconds)
    {
        yield return Wait.Seconds(seconds);
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    void PlayParticleAt(Button button)
    {
        var rect = (RectTransform)button.transform;
        _collectParticle.transform.Position = rect.TransformPoint(rect.Rect.Center.XYZ());
        _collectParticle.Play();
    }
}

/// <summary>
/// Shows the tickets that the player has got since the last time: coins burst over the machine, and its counter counts up.
/// </summary>
public class SGB_SpinCurrencyBlast : AmbrelGameModeBehaviour
{
    const float SecondsToBurst = 1;

    [Authored] AsyncEventField _menuFlow = new();
    [Authored] Transform _spawnTransformLeft, _spawnTransformRight;
    [Authored] ParticleSystem _blastingParticle;
    [Authored] AudioSource _soundSource;
    DS_SpinEventGlobal _spinEventGlobal = null!;
    int _awaitingCurrencyBlastCount;
    bool _isInitialized, _isRegistered;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _spinEventGlobal = DS_SpinEventGlobal.GlobalSingle;
        _isInitialized = true;
        Register(true);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (_isInitialized) Register(true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Register(false);
    }

    void Register(bool isRegistered)
    {
        if (_isRegistered == isRegistered) return;
        _isRegistered = isRegistered;
        if (isRegistered)
        {
            DefaultPlayerInventory.RegisterItemChange(_spinEventGlobal.SpinEventTicketItemKey, OnTicketItemChanged);
            _menuFlow.TryRegisterEvent(null, OnMenuFlow, 0, "SpinCurrencyBlastMenuFlow");
        }
        else
        {
            DefaultPlayerInventory.UnregisterItemChange(_spinEventGlobal.SpinEventTicketItemKey, OnTicketItemChanged);
            _menuFlow.TryUnregisterEvent(null);
        }
    }

    void OnTicketItemChanged(string itemKey, int oldCount, int newCount) => _awaitingCurrencyBlastCount += Math.Max(0, newCount - oldCount);

    void OnMenuFlow(IEventContext? context)
    {
        if (_awaitingCurrencyBlastCount < 1) _menuFlow.FinishOperation();
        else StartRoutine(BlastTicketCurrency(_awaitingCurrencyBlastCount));
        _awaitingCurrencyBlastCount = 0;
    }

    IEnumerator BlastTicketCurrency(int count)
    {
        var icons = Math.Clamp(count * _spinEventGlobal.RequiredCoinPerTicket, 10, 60) / 3;
        var ticket = _spinEventGlobal.SpinEventTicketItemKey;
        Transform? counterPlace = null;
        if (GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)
            && targets.FlyTargetsAsItemDisplays.TryGetValue(ticket.Key, out var counters)
            && counters is [var counter, ..])
        {
            var owned = DefaultPlayerInventory.GetItemCount(ticket);
            counter.SetItemCountAnimated(ticket, Math.Max(owned - count, 0), owned, icons * 0.15f, SecondsToBurst + 1.25f);
            counterPlace = counter.MovementTarget;
        }
        yield return Wait.Seconds(SecondsToBurst);
        _soundSource.Play();
        Burst(icons, _spawnTransformLeft, counterPlace, 50, new() { LeanType = CurveMotionSplineLeanType.LeanToLeft });
        Burst(icons, _spawnTransformRight, counterPlace, 50, new() { LeanType = CurveMotionSplineLeanType.LeanToRight });
        Burst(icons, transform, counterPlace, 100, new() { LeanType = CurveMotionSplineLeanType.LeanToRight, CurveCross = 0 });
        yield return Wait.Seconds(0.15f);
        _blastingParticle.Play();
        yield return Wait.Seconds(icons * 0.1f);
        _blastingParticle.Stop();
        _menuFlow.FinishOperation();
    }

    void Burst(int icons, Transform from, Transform? to, float spread, CurveMotionMovementArgs movement)
    {
        (movement.SpawnTransform, movement.OptionalReachedTransform, movement.InitialDelay) = (from, to, 0.25f);
        (movement.SplineType, movement.ScaleType) = (CurveMotionSplineType.CurvedSpline, CurveMotionScaleType.SmallAtBeginAndEnd);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            MovementArgs = movement,
            ItemFlowArgs = new()
            {
                GivenItems = [new(_spinEventGlobal.SpinEventCurrencyItemKey, icons)],
                SpawnCountRange = new(icons, icons + 10),
                SpawnPositionRandomnessForAxises = new(spread),
                DestinationPositionRandomnessForAxises = new(100),
            },
        });
    }
}
