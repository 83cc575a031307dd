namespace Norvane;

/// <summary>Texts by key out of the tables that the asset names, with columns of its own choice.</summary>
public class ColumnRowDictionary : DataAsset
{
    [Authored] List<TextAsset> _textAssets = [];
    [Authored] List<ColumnToValuesInfo> _readData = [];
    [Authored] string _keyColumn = "";
    [Authored] string _valueColumn = "";
    [Authored] List<StringStringPair> _keyToValueList = [];
    readonly Dictionary<string, string> _dictionary = [];

    public string this[string key] => _dictionary[key];

    public bool ContainsKey(string key) => _dictionary.ContainsKey(key);

    /// <summary>Adds the pairs of the tables to those the asset already holds.</summary>
    public void ReadFromTextAssets()
    {
        _readData = Table.ReadColumns(_textAssets);
        _keyToValueList.AddRange(Table.PairsOf(_readData, _keyColumn, _valueColumn));
    }

    /// <summary>Makes the texts ready for look-ups, reading the tables if that was not done; the first text of a key counts.</summary>
    public void Initialize()
    {
        if (_keyToValueList.Count == 0) ReadFromTextAssets();
        foreach (var pair in _keyToValueList) _dictionary.TryAdd(pair.Key, pair.Value);
    }
}
