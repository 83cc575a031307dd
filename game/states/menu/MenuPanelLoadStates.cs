/*
 * Loads panels of the base ahead of their use and frees them during runs. Both states prepare
 * their panels through PanelHold and react to the same two signals: the start of a run releases
 * the panels, and the fully black screen on the way home loads them again. That event is finished
 * only once the requested loads have ended, whether they succeeded or failed. In both,
 * _menuLoadRequested tells that a load was asked for since the last release, not that it is
 * complete.
 */
namespace Blastrix;

/// <summary>
/// Keeps the menu, the upgrade panel and the more-coins panel loaded at the base. Releases them after a run has started, and loads them
/// again behind the dark screen on the way home. Also opens the menu for the first time.
/// </summary>
public class State_MenuStagePanelsLoadableLoad : MonoStateComponent
{
    /// <summary>Spreads the releases, so that they are not all in the run's first frame.</summary>
    const int FramesBetweenReleases = 10;

    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _gameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] AsyncEventField _menuStage = new();
    [Authored] AsyncEventField _preBaseFullyBlack = new();
    [Authored] GenericKey _menuKey;
    [Authored] GenericKey _upgradePanelKey;
    [Authored] GenericKey? _moreCoinsPanelKey;
    (GenericKey Key, PanelHold Hold)[] _panels = [];
    Routine? _releasing;
    readonly HashSet<GenericKey> _endedLoads = [];
    bool _menuLoadRequested;

    protected override void OnEnter()
    {
        base.OnEnter();
        // OfType drops a key that is null, so without the more-coins key there are two entries.
        // Their order is also the order of release.
        _panels = [
            .. new[] { _upgradePanelKey, _menuKey, _moreCoinsPanelKey }.OfType<GenericKey>().Select(key => (key, new PanelHold(this)))];
        var game = _gameState.Required;
        game.onPlayerReleasedChanged += OnPlayerReleasedChanged;
        UntilExit(() => game.onPlayerReleasedChanged -= OnPlayerReleasedChanged);
        _preBaseFullyBlack.TryRegisterEvent(Actor, OnFullyBlack, PreBaseBlackScreenPriorities.LoadMenuPanels, "LoadMenuPanels");
        // When the game starts directly with a run, nothing is loaded or opened here.
        // _menuLoadRequested stays false, so the first dark screen loads the panels.
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().ShouldReleaseOnStart) return;

        _menuStage.TryRegisterEvent(Actor, _ => StartRoutine(OpenWhenLoaded()), MenuFlowPriorities.OpenMenuPanel, null);
        Load();
    }

    protected override void OnExit()
    {
        StopAllRoutines();
        _preBaseFullyBlack.TryUnregisterEvent(Actor);
        _menuStage.TryUnregisterEvent(Actor);
        _menuLoadRequested = false;
        foreach (var panel in _panels) Guard.Run(panel.Hold.Release, this);
        base.OnExit();
    }

    /// <summary>
    /// A failed load counts as ended and a new run clears _menuLoadRequested, so neither leaves
    /// this waiting. The listener then removes itself, so the menu is opened here at most once per
    /// entry.
    /// </summary>
    IEnumerator OpenWhenLoaded()
    {
        while (_menuLoadRequested && !_endedLoads.Contains(_menuKey)) yield return Wait.Frame;
        yield return Wait.Frame;
        if (_gameState.Required.PlayerInBase) ToggleableRequestProvider.OpenToggleable(_menuKey);
        _menuStage.TryUnregisterEvent(Actor); // this also lets the next listener continue
    }

    void OnFullyBlack(IEventContext? context)
    {
        if (_menuLoadRequested) _preBaseFullyBlack.FinishOperation();
        else Load();
    }

    void Load()
    {
        _menuLoadRequested = true;
        // Keys left from the previous load would let OnLoadEnded finish the event too early.
        _endedLoads.Clear();
        foreach (var (key, hold) in _panels) hold.Prepare(key, _ => OnLoadEnded(key), onFailed: () => OnLoadEnded(key));
    }

    void OnLoadEnded(GenericKey key)
    {
        _endedLoads.Add(key);
        // Counts different keys: with three panels, the third one to end finishes the event, and a
        // repeated report changes nothing.
        if (_endedLoads.Count == _panels.Length) _preBaseFullyBlack.FinishOperation();
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        // Needed on the way home too, because a release still under way could free panels that
        // were just loaded again.
        StopRoutine(_releasing);
        if (isReleased) _releasing = StartRoutine(ReleaseOneByOne());
    }

    IEnumerator ReleaseOneByOne()
    {
        // Cleared before the first wait, so that the next dark screen loads again even if the run
        // ends before the last release. Three panels are released after about 10, 20 and 30
        // frames.
        _menuLoadRequested = false;
        foreach (var panel in _panels)
        {
            for (var i = 0; i < FramesBetweenReleases; i++) yield return Wait.Frame;
            panel.Hold.Release();
        }
    }
}

/// <summary>Keeps an additional panel loaded at the base, from the dark screen on the way home until the next run.</summary>
public class State_MenuStateLoadablePanelLoad : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _gameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] AsyncEventField _preBaseFullyBlack = new();
    [Authored] GenericKey _panelKey;
    readonly PanelHold _panel;
    bool _menuLoadRequested;

    public State_MenuStateLoadablePanelLoad() => _panel = new(this);

    protected GenericKey PanelKey => _panelKey;
    /// <summary>
    /// Asks the hold, because _menuLoadRequested is already true during the load and stays true
    /// after a failure.
    /// </summary>
    protected bool IsLoaded => _panel.Panel is not null;

    protected override void OnEnter()
    {
        base.OnEnter();
        var game = _gameState.Required;
        game.onPlayerReleasedChanged += OnPlayerReleasedChanged;
        UntilExit(() => game.onPlayerReleasedChanged -= OnPlayerReleasedChanged);
        _preBaseFullyBlack.TryRegisterEvent(Actor, OnFullyBlack, PreBaseBlackScreenPriorities.LoadMenuPanels, "Load_" + _panelKey.ID);
        Load();
    }

    protected override void OnExit()
    {
        Guard.Run(Release, this);
        _preBaseFullyBlack.TryUnregisterEvent(Actor);
        base.OnExit();
    }

    void OnFullyBlack(IEventContext? context)
    {
        if (_menuLoadRequested) _preBaseFullyBlack.FinishOperation();
        else Load();
    }

    void Load()
    {
        _menuLoadRequested = true;
        // Finishes on failure as well, so that a missing panel does not keep the event waiting.
        _panel.Prepare(_panelKey, _ => _preBaseFullyBlack.FinishOperation(), onFailed: _preBaseFullyBlack.FinishOperation);
    }

    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (isReleased) Release();
    }

    void Release()
    {
        _menuLoadRequested = false;
        _panel.Release();
    }
}
