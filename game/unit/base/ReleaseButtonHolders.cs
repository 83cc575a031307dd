namespace Blastrix;

/// <summary>Takes over the start button while the selected default bomb has no runs left. A click opens the selection.</summary>
public class State_ReleaseButtonDefaultBombUsage : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] GenericKey _defaultBombSelectionPanel;
    IPlayerDefaultBombService _defaultBombService = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _defaultBombService = GlobalServices.GetService<IPlayerDefaultBombService>();
        _button.Value.Clicked += OpenSelection;
        UntilExit(() => _button.Value.Clicked -= OpenSelection);
        // Check every frame, because buying the selected bomb does not change the selection.
        RegisterUpdate(UpdateMode.Update, StopIfUsable);
        StopIfUsable();
    }

    void StopIfUsable()
    {
        if (_defaultBombService.SelectedDefaultBombUsageData is { IsInfiniteUsage: true } or { RemainingUsage: > 0 }) Actor.StopIfNot();
    }

    void OpenSelection() => GlobalServices.GetService<IGameStateDependentPanelProvideService>()
        .PreparePanel(_defaultBombSelectionPanel, null, null, alsoOpen: true);
}
