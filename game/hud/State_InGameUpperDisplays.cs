namespace Blastrix;

/// <summary>
/// Shows one bar at a time in the upper strip. A bar replaces one of equal or lower priority at once; otherwise it is queued.
/// When a bar's time is up, the queued bar with the lowest priority follows, and finally the default bar.
/// </summary>
public class State_InGameUpperDisplays : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InGameUpperContainer> _upperContainer = new();
    /// <summary>All bars that share the place.</summary>
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _toggleableGroup = new();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored] EventField<IActor> _showEvent = new();
    [Authored] EventField<IActor> _hideEvent = new();
    [Authored] EventField _openIfNot = new();
    [Authored] EventField _closeIfNot = new();
    Routine? _progressBarRoutine;
    bool _isInUse;

    public IActor? ActiveProgressBar { get; private set; }

    DS_InGameUpperContainer Strip => _upperContainer.Required;
    IEnumerable<IActor> Bars => _toggleableGroup.Required.ToggleableMap.Values;

    protected override void OnEnter()
    {
        base.OnEnter();
        _isInUse = _tutorialPersistent.Required.InitialStage == InitialTutorialStage.Completed;
        if (!_isInUse)
        {
            foreach (var bar in Bars) bar.sceneObject.SetActive(false);
            return;
        }
        foreach (var bar in Bars)
        {
            bar.UserActor = Actor;
            bar.InitializeIfNot();
            bar.BeginIfNot();
            _closeIfNot.Raise(bar);
        }
        Open(Strip.DefaultProgressBar);
        RegisterToEventField(_showEvent, OnShowEvent);
        RegisterToEventField(_hideEvent, OnHideEvent);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (!_isInUse) return;
        StopRoutine(_progressBarRoutine);
        foreach (var bar in Bars)
        {
            _closeIfNot.Raise(bar);
            bar.StopIfNot();
        }
        Strip.ActivationQueue.Clear();
        ActiveProgressBar = null;
    }

    public void Open(IActor? bar)
    {
        if (ActiveProgressBar is { } old) _closeIfNot.Raise(old);
        if (bar is not null) _openIfNot.Raise(bar);
        ActiveProgressBar = bar;
    }

    void OnShowEvent(EventArgs args, IActor bar)
    {
        var data = DataOf(bar);
        if (data.Priority >= (ActiveProgressBar is { } active ? DataOf(active).Priority : 0))
        {
            Open(bar);
            if (data.MaxDuration > 0) this.StartCleanRoutine(OpenBackRoutine(data.MaxDuration), ref _progressBarRoutine);
            return;
        }
        if (!Strip.ActivationQueue.Contains(bar)) Strip.ActivationQueue.AddToOrderedList(bar, static other => -DataOf(other).Priority);
    }

    void OnHideEvent(EventArgs args, IActor bar)
    {
        if (bar == ActiveProgressBar) Open(Strip.DefaultProgressBar);
    }

    IEnumerator OpenBackRoutine(float duration)
    {
        while (duration > 0)
        {
            yield return Wait.Seconds(duration);
            if (Strip.ActivationQueue is not [var next, ..])
            {
                Open(Strip.DefaultProgressBar);
                break;
            }
            Strip.ActivationQueue.RemoveAt(0);
            Open(next);
            duration = DataOf(next).MaxDuration;
        }
    }

    static DS_InGameProgressBar DataOf(IActor bar) => bar.GetDataSet<DS_InGameProgressBar>();
}

/// <summary>Shows the unit's health at the top of the HUD. It requests the place whenever the unit is damaged.</summary>
public class State_InGameUIHPBar : AttributeHandleOwnerState
{
    [Authored, Resolved] DSGetter<DS_IToggleable> _toggleableDataset = new();
    [Authored, Resolved] DSGetter<DS_InGameProgressBar> _progressBar = new();
    [Authored] EventField<IActor> _tryShow = new();

    protected override bool RegisterModificationApplied => false;
    protected override bool RegisterValueChange => true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _toggleableDataset.Required.onBeginOpening += OnBeginOpening;
        UntilExit(() => _toggleableDataset.Required.onBeginOpening -= OnBeginOpening);
        if (_toggleableDataset.Required.IsOpeningOrOpened) Refresh();
    }

    protected override void OnAttributeChanged(IActor? actor, float oldValue, float newValue)
    {
        if (newValue >= oldValue) return; // healing does not change an open bar
        if (_toggleableDataset.Required.IsOpeningOrOpened) Refresh();
        else StartFrom(oldValue);
        _tryShow.Raise(Actor, Actor);
    }

    // When the bar opens, animate from the health before the hit, not from the last value that it showed.
    void StartFrom(float health) =>
        _progressBar.Required.Progressors[0].SetValue(Math.Clamp(health / Math.Max(_attribute.Required.CurrentMax, 1), 0, 1),
            animated: false);

    void OnBeginOpening(DS_IToggleable panel) => Refresh();

    void Refresh()
    {
        var bar = _progressBar.Required;
        bar.Progressors[0].SetValue(_attribute.Required.CurrentPercentage, animated: true);
        bar.AdditionalTexts[0].Write(_attribute.Required.Current.RoundToInt());
    }
}

/// <summary>
/// Shows the cargo as a bar, as an icon for the free space, and as a number. During a boost it shows that the room is unlimited.
/// </summary>
public class State_InGameUpperCargo : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InGameUpperContainer> _upperContainer = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _cargoAttribute = new();
    [Authored, Resolved(Optional = true)] DSGetter<IBoostContainer> _boostContainer = new();
    [Authored] GenericKey? _infiniteCargoKey;
    /// <summary>Replaces the number.</summary>
    [Authored] SceneObject? _infiniteCargo;
    BoostTypeData? _infiniteBoostData;

    protected override void OnEnter()
    {
        base.OnEnter();
        _infiniteBoostData = _infiniteCargoKey is null ? null : _boostContainer.Data?.GetBoostTypeDataByKey(_infiniteCargoKey);
        _infiniteBoostData?.OnBoostActiveStateChanged += OnInfiniteBoostStateChanged;
        UntilExit(() => _infiniteBoostData?.OnBoostActiveStateChanged -= OnInfiniteBoostStateChanged);
        SetCargoFill();
        _cargoAttribute.Required.onCurrentChanged += CargoChanged;
        UntilExit(() => _cargoAttribute.Required.onCurrentChanged -= CargoChanged);
    }

    void CargoChanged(IActor? actor, float oldValue, float newValue) => SetCargoFill();
    void OnInfiniteBoostStateChanged(bool isActive) => SetCargoFill();

    void SetCargoFill()
    {
        var isInfinite = _infiniteBoostData is { IsActive: true };
        _infiniteCargo?.SetActive(isInfinite);
        var (strip, cargo) = (_upperContainer.Required, _cargoAttribute.Required);
        var free = cargo.CurrentPercentage;
        strip.CargoProgressor.SetValue(1 - free, animated: true);
        float steps = strip.CargoIcons.Length - 1;
        for (var i = 0; i < strip.CargoIcons.Length; i++) strip.CargoIcons[i].SetActive(free >= i / steps && free < (i + 1) / steps);
        var isFull = Actor_PlayerUpperText.IsCargoFull(cargo);
        strip.FullIcon?.SetActive(!isInfinite && isFull);
        strip.CargoCapacityText?.Write($"/{cargo.CurrentMax.FloorToInt()}");
        if (strip.CargoCountText is not { } count) return;
        count.sceneObject.SetActive(!isInfinite && !isFull);
        count.Write((cargo.CurrentMax - cargo.Current).FloorToInt());
    }
}
