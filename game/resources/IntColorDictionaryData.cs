namespace Blastrix;

/// <summary>Colours by number.</summary>
public class IntColorDictionaryData : DataAsset
{
    public IntColorDictionary SerializedData = [];

    public IntColorDictionary Data => SerializedData;

    public void Sort() => SerializedData.Sort();
}

public class IntColorDictionary : EngineSerializedDictionary<int, Color>;
