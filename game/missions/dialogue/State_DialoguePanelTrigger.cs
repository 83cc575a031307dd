namespace Blastrix;

/// <summary>Opens the dialogue panel for a request, and the previous panel again when the dialogue is closed.</summary>
public class State_DialoguePanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_DialogueSystem> _dialogueSystem = DSGetter<DS_DialogueSystem>.SingleGlobal();
    [Authored] GenericKey _panelKey;
    [Authored] GenericKey _gameplayPanelKey;
    bool _isReplacing;

    DS_DialogueSystem Dialogues => _dialogueSystem.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Dialogues.onDialogueRequested += OnDialogueRequested;
        Dialogues.onDialogueEndRequested += OnDialogueEndRequested;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Dialogues.onDialogueRequested -= OnDialogueRequested;
        Dialogues.onDialogueEndRequested -= OnDialogueEndRequested;
    }

    void OnDialogueRequested(BrixDialogueRequest request)
    {
        Log.Info("Dialogue Requested", this);
        var replaced = Dialogues.ActiveDialogueRequest;
        Dialogues.ActiveDialogueRequest = request;
        if (replaced != request)
        {
            // Most callers close the dialogue when their request has finished, but now that would close the new one.
            _isReplacing = true;
            replaced?.Finish();
            _isReplacing = false;
        }
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_panelKey, null, OnPanelLost, alsoOpen: true, BrixGameStateProvider.GameState);
    }

    void OnDialogueEndRequested()
    {
        if (_isReplacing) return;
        Close();
        // The caller also closes its dialogue when it is destroyed with the level or the game. Then the HUD cannot be opened any more.
        if (!App.IsQuitting && BrixGameStateProvider.IsPlayerReleased
            && GlobalDataSets.TryGetDataSet<GameModeDataSet>() is { IsInjected: true })
            ToggleableRequestProvider.OpenToggleable(_gameplayPanelKey);
    }

    // If the panel fails to load, skip the dialogue, so that its caller can continue.
    void OnPanelLost(IActor? panel)
    {
        if (!IsRunning) return;
        if (panel is null) Dialogues.ActiveDialogueRequest?.Finish();
        else Close();
    }

    void Close()
    {
        Dialogues.ActiveDialogueRequest?.IsDialogueSequenceEnded = true;
        ToggleableRequestProvider.CloseToggleable(_panelKey);
    }
}
