namespace Blastrix;

/// <summary>Maps numbers to colours.</summary>
public class IntColorDictionaryData : DataAsset
{
    public IntColorDictionary SerializedData = [];

    public IntColorDictionary Data => SerializedData;

    public void Sort() => SerializedData.Sort();
}

public class IntColorDictionary : EngineSerializedDictionary<int, Color>;
