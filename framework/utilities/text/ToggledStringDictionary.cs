namespace Norvane;

/// <summary>A text with a key that can be disabled.</summary>
public struct StringSetup
{
    public bool IsEnabled;
    public string Key;
    public string Value;

    /// <summary>The colour of the entry in lists.</summary>
    public readonly Color DefineColor() => IsEnabled ? new(0, 1, 0, 1) : new(1, 1, 1, 1);
}

/// <summary>Texts by key, each of which can be disabled.</summary>
public class ToggledStringDictionary : DataAsset
{
    [Authored] List<StringSetup> _stringSetups = [];

    /// <summary>Returns the enabled entries.</summary>
    public Dictionary<string, string> GetDictionary() =>
        _stringSetups.Where(setup => setup.IsEnabled).ToDictionary(setup => setup.Key, setup => setup.Value);
}
