namespace Blastrix;

/// <summary>Holds the release button while the selected default bomb has no run left; a click opens the selection.</summary>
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
        // Polled, since buying the selected bomb makes it usable without any change of the selection.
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
