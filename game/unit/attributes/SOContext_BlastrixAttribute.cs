namespace Blastrix;

/// <summary>The display data of an attribute.</summary>
public class DS_BlastrixAttribute : DataSet
{
    public LoadableReferenceHandlerSceneObject IconContainer = new();
}

/// <summary>The item of an attribute. The player's count of it is the attribute's level.</summary>
public class SOContext_BlastrixAttribute : SOContext_NumericAttributeItem
{
    [Authored] DSInstaller<DS_BlastrixAttribute> _attribute = new();

    public DSInstaller<DS_BlastrixAttribute> Attribute => _attribute;

    public override IDataSetInstaller[] GetInstallers() => [_attribute, .. base.GetInstallers()];
}
