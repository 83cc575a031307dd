/*
 * Translates between an attribute type, its item and the item's type code through the global
 * attribute table. The getters go from the type to the item or code, and TryConvertToTypeCode goes
 * back from a code to the type.
 */
namespace Blastrix;

/// <summary>Finds the item of a unit's attribute.</summary>
public class UpgradeKeyGetter_BlastrixAttribute : UpgradeKeyGetter
{
    public BlastrixAttributeType AttributeType;

    public UpgradeKeyGetter_BlastrixAttribute() { }
    public UpgradeKeyGetter_BlastrixAttribute(BlastrixAttributeType attributeType) => AttributeType = attributeType;

    public override string? TypeCode => DS_BlastrixAttributes.GlobalSingle.GetAttributeTypeCode(AttributeType);
    /// <summary>
    /// Keeps the item of the latest GetDataSet call. Equals compares items with it, so an item
    /// cannot match before it is filled.
    /// </summary>
    public override ItemKeyProvider? Data { get; set; }
    /// <summary>All units share one table.</summary>
    public override ItemKeyProvider? GetDataSet(IDataSetContext? context) =>
        Data = DS_BlastrixAttributes.GlobalSingle.GetAttribute(AttributeType);

    /// <summary>
    /// Searches the types in turn and takes over the first whose code matches. If none does,
    /// AttributeType stays as it was.
    /// </summary>
    public override bool TryConvertToTypeCode(string? typeCode)
    {
        foreach (var type in Enum.GetValues<BlastrixAttributeType>())
        {
            if (DS_BlastrixAttributes.GlobalSingle.GetAttributeTypeCode(type) != typeCode) continue;
            AttributeType = type;
            return true;
        }
        return false;
    }

    public override bool Equals(object? obj) => obj switch
    {
        UpgradeKeyGetter_BlastrixAttribute other => other.AttributeType == AttributeType,
        UpgradeKeyGetter other => MeansTheSame(other),
        ItemKeyProvider item => item == Data,
        _ => false,
    };

    /// <summary>
    /// Depends on AttributeType, which must therefore not change while this object is a key in a
    /// dictionary or set.
    /// </summary>
    public override int GetHashCode() => (int)AttributeType;
}
