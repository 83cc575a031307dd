namespace Blastrix;

/// <summary>
/// Hides the buttons that stand in the world while somebody talks or a panel is open. They lie in front of the HUD, so they would
/// otherwise cover the panel.
/// </summary>
public class HiddenBehindPanels : FadingGroup
{
    protected override bool IsInTheWay => Clock.IsSuspended || GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is { ActiveDialogue: not null };
}
