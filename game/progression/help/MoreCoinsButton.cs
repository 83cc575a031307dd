namespace Blastrix;

/// <summary>A price tag that opens the panel for more coins when it is clicked.</summary>
public class MoreCoinsButton : Component
{
    [Authored] GenericKey _panel;

    protected override void WhenEnabled() => GetComponent<Button>()!.Clicked += Help;
    protected override void WhenDisabled() => GetComponent<Button>()!.Clicked -= Help;

    void Help() => GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_panel, null, null, alsoOpen: true);
}
