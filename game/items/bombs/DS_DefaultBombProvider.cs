namespace Blastrix;

/// <summary>An item that supplies a unit with the bomb it always has.</summary>
public class DS_DefaultBombProvider : DataSet
{
    public ItemKeyProvider UsedBombKey;
    /// <summary>How many bombs a run begins with, before the unit's own multiplier.</summary>
    public int DefaultBombCount = 30;
    /// <summary>Its card where the player chooses a provider.</summary>
    public LoadableReferenceHandlerSceneObject SelectDisplayBlueprint = new();
    /// <summary>Free runs a day for a player who doesn't own it.</summary>
    public int FreeMaxUsage;
    /// <summary>The product that buys it; none if it isn't for sale.</summary>
    public ItemKeyProvider? IAPKey;

    /// <summary>How many bombs an amount of the default-bomb currency is worth.</summary>
    public int GetDefaultBombCurrencyConversion(int defaultCurrencyBombCount) => defaultCurrencyBombCount * DefaultBombCount / 100;
}

/// <summary>A default-bomb provider as an item: it can be owned, locked and shown.</summary>
public class SOContext_DefaultBombProvider : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<RefVar<string>> _itemName = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_DefaultBombProvider> _defaultBombProvider = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();

    public override IDataSetInstaller[] GetInstallers() => [IconGetter, _itemName, _obtainedItem, _defaultBombProvider, _locked];
}
