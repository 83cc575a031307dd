namespace Blastrix;

/// <summary>A permanent bonus to an attribute, such as that of a rune or skin: first multiplied, then added.</summary>
public class AttributeModificationTarget
{
    public UpgradeKeyGetter_BlastrixAttribute TargetAttribute = new();
    public float Addition;
    public float Multiplication = 1;
    /// <summary>Shown beside the bonus in panels.</summary>
    public string ModifierName = "Rune";

    public float Modify(float attributeValue) => attributeValue * Multiplication + Addition;
}
