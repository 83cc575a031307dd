namespace Blastrix;

/// <summary>
/// Makes an item a boost token. A temporary token is used immediately when it is received; an unlimited one works as long as the player
/// owns it.
/// </summary>
public class DS_BoostTokenItem : DataSet
{
    public GenericKey BoostKey;
    /// <summary>The effect that a temporary token shows on the unit.</summary>
    public SceneObject? TokenActorBlueprint;
    public bool IsInfiniteToken;
    public int TokenDurationInMinutes;
}

public class SOContext_BoostToken : ItemKeyProviderDataSetContext
{
    [Authored("itemName")] DSInstaller<StringVar> _name = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();
    [Authored] DSInstaller<DS_BoostTokenItem> _boostTokenItem = new();

    public override IDataSetInstaller[] GetInstallers() => [_name, _obtainedItem, _collected, IconGetter, _itemValue, _boostTokenItem];
}
