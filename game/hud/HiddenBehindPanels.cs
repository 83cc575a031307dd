namespace Blastrix;

/// <summary>
/// Hides the buttons over objects in the world during dialogues, and while a panel is open or an effect fills the view. They are drawn in
/// front of the HUD, and would cover the panel.
/// </summary>
public class HiddenBehindPanels : FadingGroup
{
    protected override bool IsInTheWay =>
        Clock.IsSuspended || FillsView.IsAnyActive || GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is { ActiveDialogue: not null };
}
