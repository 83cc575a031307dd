namespace Blastrix;

/// <summary>A lasting change of an attribute, as runes and skins bring it: times so much, plus so much.</summary>
public class AttributeModificationTarget
{
    public UpgradeKeyGetter_BlastrixAttribute TargetAttribute = new();
    public float Addition;
    public float Multiplication = 1;
    /// <summary>Stands beside the change in panels.</summary>
    public string ModifierName = "Rune";

    public float Modify(float attributeValue) => attributeValue * Multiplication + Addition;
}
