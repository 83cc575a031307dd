/*
 * Stores a table from numbers to colours as an asset; Data returns the stored dictionary itself,
 * so changes made through it change the asset's content.
 */
namespace Blastrix;

/// <summary>Maps numbers to colours.</summary>
[Toolkit]
public class IntColorDictionaryData : DataAsset
{
    public IntColorDictionary SerializedData = [];

    public IntColorDictionary Data => SerializedData;

    public void Sort() => SerializedData.Sort();
}

[Toolkit]
public class IntColorDictionary : EngineSerializedDictionary<int, Color>;
