/*
 * Turns the player's level into a notification flag and uses the start of the menu flow to show a
 * one-time panel. Level changes update the flag in the shared data set, where the menu button
 * reads it. The menu flow handler is registered only while the saved flag says that the panel was
 * not shown yet. Each run of the handler must end by finishing the operation or unregistering,
 * because the sequence waits for it.
 */
namespace Blastrix;

public interface IUpComingMarsService
{
    bool IsNotificationActive { get; set; }
}

/// <summary>Opens a panel that announces the next world, once, when the player has reached the required level.</summary>
public class APS_UpComingMarsService : ApplicationMonoService<IUpComingMarsService>, IUpComingMarsService
{
    [Authored] AsyncEventField _menuFlowStartedEvent = new();
    [Authored] GenericKey _marsMapPanelKey;
    readonly PanelHold _panel;
    DS_PlayerExpGlobalPersistent _playerExp = null!;
    DS_UpComingMarsGlobal _global = null!;
    DS_UpComingMarsGlobalPersistent _saved = null!;
    bool _hasAnnounced;

    public APS_UpComingMarsService() => _panel = new(this);

    protected override IUpComingMarsService Service => this;

    public bool IsNotificationActive { get => _global.IsNotificationActive; set => _global.IsNotificationActive = value; }

    public override void OnServiceBegin()
    {
        _playerExp = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _global = DS_UpComingMarsGlobal.GlobalSingle;
        _saved = GlobalDataSets.GetDataSet<DS_UpComingMarsGlobalPersistent>();
        _playerExp.OnPlayerLevelChanged += OnPlayerLevelChanged;
        // The event only reports later changes, so the current level is evaluated once by hand.
        OnPlayerLevelChanged(0, _playerExp.PlayerLevel);
        if (!_saved.FullScreenShownOnce)
            _menuFlowStartedEvent.TryRegisterEvent(null, OnMenuFlowStarted, MenuFlowPriorities.UpComingMarsPanel, "UpComingMars");
    }

    public override void OnServiceStop()
    {
        _playerExp.OnPlayerLevelChanged -= OnPlayerLevelChanged;
        _panel.Release();
        _menuFlowStartedEvent.TryUnregisterEvent(null);
    }

    /// <summary>
    /// The OR keeps the flag set once it is true, whatever level is reported later.
    /// </summary>
    void OnPlayerLevelChanged(int oldLevel, int newLevel) =>
        IsNotificationActive |= BlastrixFeatureUnlockLevels.IsUpComingMarsPopupUnlocked(newLevel);

    void OnMenuFlowStarted(IEventContext? context)
    {
        // Cleared for each attempt, so that OnPanelDone judges only this one.
        _hasAnnounced = false;
        if (IsNotificationActive) _panel.Show(_marsMapPanelKey, _ => _hasAnnounced = true, OnPanelDone);
        else _menuFlowStartedEvent.FinishOperation();
    }

    // If the panel could not be opened, it is opened at the next return to the base.
    void OnPanelDone()
    {
        if (!_hasAnnounced)
        {
            _menuFlowStartedEvent.FinishOperation();
            return;
        }
        // Recorded only after the panel was really shown; a failed attempt leaves the registration
        // in place.
        _saved.FullScreenShownOnce = true;
        _saved.SaveData(null);
        _menuFlowStartedEvent.TryUnregisterEvent(null); // this also continues the sequence
    }
}
