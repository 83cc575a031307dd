namespace Blastrix;

/// <summary>An item that gives the unit its default bomb.</summary>
public class DS_DefaultBombProvider : DataSet
{
    public ItemKeyProvider UsedBombKey;
    /// <summary>The number of bombs at the start of a run, before the unit's multiplier.</summary>
    public int DefaultBombCount = 30;
    /// <summary>Its card in the selection panel.</summary>
    public LoadableReferenceHandlerSceneObject SelectDisplayBlueprint = new();
    /// <summary>The number of free runs per day for a player who does not own it.</summary>
    public int FreeMaxUsage;
    /// <summary>The product that unlocks it; null if it is not for sale.</summary>
    public ItemKeyProvider? IAPKey;

    /// <summary>Converts an amount of the default-bomb currency to a number of bombs.</summary>
    public int GetDefaultBombCurrencyConversion(int defaultCurrencyBombCount) => defaultCurrencyBombCount * DefaultBombCount / 100;
}

/// <summary>The item of a default-bomb provider, which can be owned, locked and displayed.</summary>
public class SOContext_DefaultBombProvider : ItemKeyProviderDataSetContext
{
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<RefVar<string>> _itemName = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_DefaultBombProvider> _defaultBombProvider = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();

    public override IDataSetInstaller[] GetInstallers() => [IconGetter, _itemName, _obtainedItem, _defaultBombProvider, _locked];
}
