namespace Blastrix;

/// <summary>How an attribute is shown.</summary>
public class DS_BlastrixAttribute : DataSet
{
    public LoadableReferenceHandlerSceneObject IconContainer = new();
}

/// <summary>The item behind an attribute: its level is how many of it the player has.</summary>
public class SOContext_BlastrixAttribute : SOContext_NumericAttributeItem
{
    [Authored] DSInstaller<DS_BlastrixAttribute> _attribute = new();

    public DSInstaller<DS_BlastrixAttribute> Attribute => _attribute;

    public override IDataSetInstaller[] GetInstallers() => [_attribute, .. base.GetInstallers()];
}
