namespace Blastrix;

/// <summary>Opens the level-up panel while there are rewards to collect, and pauses the menu flow until they have been shown.</summary>
public class State_LevelUpPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlowEvent = new();
    [Authored] GenericKey _panelKey;
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    readonly PanelHold _panel;
    IPlayerExpService _playerExp = null!;

    public State_LevelUpPanelTrigger() => _panel = new(this);

    protected override void OnGetData() => _playerExp = GlobalServices.GetService<IPlayerExpService>();

    protected override void OnEnter()
    {
        base.OnEnter();
        _menuFlowEvent.TryRegisterEvent(Actor, OnMenuFlow, MenuFlowPriorities.ShowLevelUpPanel, "LevelUpPanel");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _panel.Release();
        _menuFlowEvent.TryUnregisterEvent(Actor);
    }

    void OnMenuFlow(IEventContext? context)
    {
        if (_playerExp.IsAnyLevelUpRewardAvailable() && _tutorialPersistent.Required.InitialStage == InitialTutorialStage.Completed)
            _panel.Show(_panelKey, onDone: () => StartRoutine(FinishAfterCollecting()));
        else _menuFlowEvent.FinishOperation();
    }

    IEnumerator FinishAfterCollecting()
    {
        do yield return Wait.Frame;
        while (_playerExp.IsCollectingLevelUpRewards);
        _menuFlowEvent.FinishOperation();
    }
}
