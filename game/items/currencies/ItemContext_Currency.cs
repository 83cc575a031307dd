/*
 * Bundles the data sets that describe a currency for two kinds of context, both of which return
 * the same five installers in the same order, so a data set added to one belongs in the other too.
 */
namespace Blastrix;

/// <summary>The item of a currency.</summary>
public class ItemContext_Currency : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _currencyName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    /// <summary>
    /// A field that is missing from this array is not handed out, so a new installer needs both.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() => [_currencyName, _obtainedItem, _collected, IconGetter, _itemValue];
}

/// <summary>The same data for a currency whose key is a separate asset.</summary>
[Toolkit]
public class SOContext_Currency : SODataSetContext
{
    [Authored] DSInstaller<StringVar> _currencyName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    protected override IDataSetInstaller[] GetInstallers() => [_currencyName, _obtainedItem, _collected, IconGetter, _itemValue];
}
