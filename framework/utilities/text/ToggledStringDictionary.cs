namespace Norvane;

/// <summary>A text under a key that can be switched off.</summary>
public struct StringSetup
{
    public bool IsEnabled;
    public string Key;
    public string Value;

    /// <summary>How the entry is tinted in lists.</summary>
    public readonly Color DefineColor() => IsEnabled ? new(0, 1, 0, 1) : new(1, 1, 1, 1);
}

/// <summary>Texts by key, each with a switch.</summary>
public class ToggledStringDictionary : DataAsset
{
    [Authored] List<StringSetup> _stringSetups = [];

    /// <summary>The entries that are switched on.</summary>
    public Dictionary<string, string> GetDictionary() =>
        _stringSetups.Where(setup => setup.IsEnabled).ToDictionary(setup => setup.Key, setup => setup.Value);
}
