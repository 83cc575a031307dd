/*
 * Maps each upgradable attribute type to the item that stands for it. DS_BlastrixAttributes has
 * one installer per attribute and, on initialization, enters their variables in a dictionary,
 * which answers the lookups by type. The manifest installs the table and these variables for an
 * actor, while the asset context offers the same installers without one. Both take the list from
 * GetInstallers.
 */
namespace Blastrix;

/// <summary>The attributes of a unit. All except the fuel can be upgraded.</summary>
public enum BlastrixAttributeType
{
    HealthPoint = 0, MoveSpeed = 1, Fuel = 2, Cargo = 3, Power = 4, CountMultiplier = 5, RadiusMultiplier = 6, Earning = 7
}

/// <summary>The item of each attribute. The player's count of that item is the attribute's level.</summary>
public class DS_BlastrixAttributes : DataSet<DS_BlastrixAttributes>
{
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _powerAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _radiusMultiplierAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _countAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _healthAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _cargoAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _speedAttributeKey = new();
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _earningAttributeKey = new();
    /// <summary>
    /// Filled in OnInitializeData; until then lookups return null. Fuel has no entry, so its item,
    /// key and numeric attribute are null at any time.
    /// </summary>
    readonly Dictionary<BlastrixAttributeType, RefVar<ItemKeyProvider>> _availableAttributes = [];

    public ItemKeyProvider? GetAttribute(BlastrixAttributeType attributeType) =>
        _availableAttributes.GetValueOrDefault(attributeType)?.Value;

    /// <summary>The key with which the attribute's item is installed.</summary>
    public string? GetAttributeTypeCode(BlastrixAttributeType attributeType) => _availableAttributes.GetValueOrDefault(attributeType)?.Key;

    /// <summary>
    /// Exchanges the item inside the existing variable, which the installer shares, instead of
    /// replacing the dictionary entry. A type without an entry, such as Fuel, is ignored.
    /// </summary>
    public void SetAttributeKey(BlastrixAttributeType attributeType, ItemKeyProvider attributeKey)
    {
        if (_availableAttributes.TryGetValue(attributeType, out var variable)) variable.Value = attributeKey;
    }

    public DS_NumericAttributeItem? GetNumericAttribute(BlastrixAttributeType attributeType) =>
        GetAttribute(attributeType)?.GetDataSet<DS_NumericAttributeItem>();

    /// <summary>
    /// A further attribute needs its field both here and in OnInitializeData: here to be installed,
    /// there to be found by its type.
    /// </summary>
    public IEnumerable<IDataSetInstaller> GetInstallers() =>
        [_powerAttributeKey, _countAttributeKey, _healthAttributeKey, _cargoAttributeKey, _speedAttributeKey, _earningAttributeKey,
            _radiusMultiplierAttributeKey];

    /// <summary>
    /// The installers must have their variables by now. A null stored here would make the lookups
    /// answer as if the unit had no such attribute.
    /// </summary>
    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _availableAttributes[BlastrixAttributeType.HealthPoint] = _healthAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.MoveSpeed] = _speedAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.Cargo] = _cargoAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.Power] = _powerAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.CountMultiplier] = _countAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.RadiusMultiplier] = _radiusMultiplierAttributeKey.DataSet!;
        _availableAttributes[BlastrixAttributeType.Earning] = _earningAttributeKey.DataSet!;
    }
}

public class MNF_BlastrixAttributes : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixAttributes> _attributes = new();

    public DS_BlastrixAttributes Attributes => _attributes.DataSet!;

    public override void OnInstallManifestData(IActor? actor)
    {
        // The table goes first, because the installers of the next step are fields of it.
        _attributes.InstallField(actor);
        foreach (var installer in Attributes.GetInstallers()) installer.InstallField(actor);
    }
}

/// <summary>The attribute table as an asset, for contexts that are not actors.</summary>
[Toolkit]
public class SOContext_BlastrixAttributes : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<DS_BlastrixAttributes> _attributes = new();

    public DS_BlastrixAttributes Attributes => _attributes.DataSet!;

    /// <summary>
    /// The table precedes its attributes, as in the manifest. Its data set must exist when this is
    /// called, since the rest of the list is read from it.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() => [_attributes, .. Attributes.GetInstallers()];
}
