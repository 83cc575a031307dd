namespace Blastrix;

/// <summary>The colours that content can refer to by name.</summary>
public enum BasicColor
{
    Red = 0, Green = 1, Blue = 2, Yellow = 3, WarmYellow = 4, Purple = 5, DarkBlue = 6, Orange = 7, LightYellow = 8, White = 9,
    LightOrange = 10,
    Black = 11,
}

[Toolkit]
public class BasicColorDictionary : EngineSerializedDictionary<BasicColor, Color>;

/// <summary>The colour values of the basic colours.</summary>
[Toolkit]
public class BasicColorDictionaryData : DataAsset
{
    public BasicColorDictionary SerializedData = [];

    public BasicColorDictionary Data => SerializedData;
}

[Toolkit]
public class BasicColorMaterialDictionary : EngineSerializedDictionary<BasicColor, Material>;

/// <summary>The material for each basic colour.</summary>
[Toolkit]
public class BasicColorMaterialDictionaryData : DataAsset
{
    public BasicColorMaterialDictionary SerializedData = [];

    public BasicColorMaterialDictionary Data => SerializedData;
}
