namespace Blastrix;

/// <summary>Hides the buttons that stand in the world while somebody talks: the speech bubble would cover parts of them.</summary>
public class HiddenInDialogue : FadingGroup
{
    protected override bool IsInTheWay => GlobalDataSets.TryGetDataSet<DS_DialogueSystem>() is { ActiveDialogue: not null };
}
