namespace Norvane;

/// <summary>
/// Calculates an attribute's value from its upgrade level, with a curve, a handler, or a table whose last entry is also used for higher
/// levels.
/// </summary>
public class DS_NumericAttributeItem : DataSet, ILoaded
{
    [Authored] bool _useCurve;
    [Authored] bool _useArray = true;
    [Authored] bool _useCostHandler;
    [Authored] AnimationCurve? _upgradeLevelAttributeCurve;
    /// <summary>Only used for values from the curve.</summary>
    [Authored] FloatValueRounder _valueRounder;
    [Authored] float[] _upgradeLevelAttributeValue = [];
    [Authored] IUpgradeCostHandler? _attributeValueHandler;
    [Authored] float _displayedValueMultiplier = 1;

    public bool UseCurve => _useCurve;
    public bool UseArray => _useArray;
    public bool UseCostHandler => _useCostHandler;
    public AnimationCurve? UpgradeAttributeValueCurve => _upgradeLevelAttributeCurve;
    public float[] UpgradeLevelAttributeValue => _upgradeLevelAttributeValue;
    public IUpgradeCostHandler? UpgradeAttributeValueHandler => _attributeValueHandler;

    public float GetAttributeValue(int upgradeLevel)
    {
        if (_useCurve)
        {
            var value = _upgradeLevelAttributeCurve!.Evaluate(upgradeLevel);
            return _valueRounder.UseRoundTo ? _valueRounder.RoundValue(value) : value;
        }
        if (_useCostHandler) return _attributeValueHandler!.GetCost(upgradeLevel);
        return _upgradeLevelAttributeValue.Length == 0 ? 0
            : _upgradeLevelAttributeValue[Math.Min(upgradeLevel, _upgradeLevelAttributeValue.Length - 1)];
    }

    /// <summary>Returns the value as displayed, for example a share as a percentage.</summary>
    public float GetDisplayValue(int upgradeLevel) => GetAttributeValue(upgradeLevel) * _displayedValueMultiplier;

    // If a curve or a handler is set, always use it.
    void ILoaded.WhenLoaded() => (_useCurve, _useCostHandler) =
        (_useCurve || _upgradeLevelAttributeCurve is not null, _useCostHandler || _attributeValueHandler is not null);
}

/// <summary>The item of an upgrade. Its level, a count in the player's inventory, determines one or more attributes.</summary>
public class SOContext_NumericAttributeItem : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<UpgradeAbleItemDataset> _upgradableItem = new();
    [Authored] DSInstaller<DS_NumericAttributeItem>[] _numericAttributeItems = [new()];

    public DSInstaller<StringVar> ItemName => _itemName;
    public DSInstaller<UpgradeAbleItemDataset> UpgradableItem => _upgradableItem;
    public DSInstaller<DS_NumericAttributeItem>[] NumericAttributeItems => _numericAttributeItems;

    public override IDataSetInstaller[] GetInstallers() => [_itemName, IconGetter, _upgradableItem, .. _numericAttributeItems];
}

/// <summary>Gives an actor a variable with an item.</summary>
public class ItemKeyVarManifest : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _itemKeyDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _itemKeyDataset.InstallField(actor);

    protected override void OnConfigureEditorData(IActor? actor)
    {
        if (actor is not null) _itemKeyDataset.ConfigureEditorData(actor);
        base.OnConfigureEditorData(actor);
    }
}

/// <summary>Base class for contexts of item data that are separate from the item. They pass the item's key to their data sets.</summary>
public abstract class SODataSetContext_ItemKeyInitialized : SODataSetContext, IInitializedNorvaneObject<string>
{
    public bool IsInitialized { get; set; }

    public void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        foreach (var installer in GetInstallers())
            (installer.InstalledData as IInitializedNorvaneObject<string>)?.Initialize(initializeParameter);
    }
}
