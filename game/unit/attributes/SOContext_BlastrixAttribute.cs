namespace Blastrix;

/// <summary>What the attributes of the unit have in addition to others.</summary>
public class DS_BlastrixAttribute : DataSet
{
    public LoadableReferenceHandlerSceneObject IconContainer = new();
    /// <summary>Players who own this boost have no use for the attribute's upgrades.</summary>
    public GenericKey? EndlessBoost;

    public bool IsEndless => EndlessBoost is not null && DS_BlastrixBoostGlobal.IsOwned(EndlessBoost);
}

/// <summary>The item of an attribute. The player's count of it is the attribute's level.</summary>
public class SOContext_BlastrixAttribute : SOContext_NumericAttributeItem
{
    [Authored] DSInstaller<DS_BlastrixAttribute> _attribute = new();

    public DSInstaller<DS_BlastrixAttribute> Attribute => _attribute;

    public override IDataSetInstaller[] GetInstallers() => [_attribute, .. base.GetInstallers()];
}
