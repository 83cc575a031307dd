namespace Norvane;

/// <summary>The game's texts by key, from all tables in the content folder "TextDictionary".</summary>
public static class TD
{
    const string _keyColumn = "Keys", _valueColumn = "Values";

    static readonly Dictionary<string, string> _keyToText = [];
    static bool _isInstalled;

    static TD() => Statics.OnReset(() =>
    {
        _keyToText.Clear();
        _isInstalled = false;
    });

    /// <summary>Reads the tables again. Optional, because the first lookup does this too.</summary>
    public static void InstallLocalization()
    {
        _isInstalled = true;
        _keyToText.Clear();
        var tables = Assets.FindAll<TextAsset>("TextDictionary");
        if (tables.Count == 0)
        {
            Log.Info("No localization files found in Resources/TextDictionary, skipping this process");
            return;
        }
        foreach (var pair in Table.PairsOf(Table.ReadColumns(tables), _keyColumn, _valueColumn))
            if (!_keyToText.TryAdd(pair.Key, pair.Value)) Log.Warning($"Duplicate text key {pair.Key}. The first text is used.");
    }

    public static string Get(string key) => Texts[key];

    public static bool TryGet(string key, [NotNullWhen(true)] out string? text) => Texts.TryGetValue(key, out text);

    static Dictionary<string, string> Texts
    {
        get
        {
            if (!_isInstalled) InstallLocalization();
            return _keyToText;
        }
    }
}

/// <summary>Texts with fixed keys.</summary>
public static class TDS
{
    public static string Level => TD.Get("LEVEL");
    public static string Stage => TD.Get("STAGE");
}
