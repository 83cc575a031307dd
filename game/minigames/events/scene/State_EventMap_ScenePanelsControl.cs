namespace Blastrix;

/// <summary>Opens the entrance panel when the player arrives at an event, and the panel for its result when it has ended.</summary>
public class State_EventMap_ScenePanelsControl : MonoStateComponent
{
    [Authored] string _enterancePanelKey = "Panel_Event_Enterance";
    [Authored] string _losePanelKey = "Panel_Event_Lose";
    [Authored] string _winPanelKey = "Panel_Event_Win";

    protected override void OnEnter()
    {
        base.OnEnter();
        (DS_EventMapGlobal.GlobalSingle.IsDecided, DS_EventMapGlobal.GlobalSingle.LoseText) = (false, null);
        GameModeEventProvider.onGameModeEnded += OnGameModeEnded;
        UntilExit(() => GameModeEventProvider.onGameModeEnded -= OnGameModeEnded);
        ToggleableRequestProvider.OpenToggleable(_enterancePanelKey);
    }

    void OnGameModeEnded()
    {
        GameModeEventProvider.onGameModeEnded -= OnGameModeEnded;
        if (GameModeStatusProvider.IsOutcomeWin) ToggleableRequestProvider.OpenToggleable(_winPanelKey);
        // A level that the player has left has no result.
        else if (GameModeStatusProvider.IsOutcomeLose) ToggleableRequestProvider.OpenToggleable(_losePanelKey);
    }
}
