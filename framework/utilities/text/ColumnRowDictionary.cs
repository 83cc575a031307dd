namespace Norvane;

/// <summary>Texts by key from the listed tables, with its own choice of columns.</summary>
[Toolkit]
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

    /// <summary>Adds the texts of the tables to those in the asset.</summary>
    public void ReadFromTextAssets()
    {
        _readData = Table.ReadColumns(_textAssets);
        _keyToValueList.AddRange(Table.PairsOf(_readData, _keyColumn, _valueColumn));
    }

    /// <summary>
    /// Prepares the lookup, and reads the tables if that has not been done yet. For duplicate keys, the first text is used.
    /// </summary>
    public void Initialize()
    {
        if (_keyToValueList.Count == 0) ReadFromTextAssets();
        foreach (var pair in _keyToValueList) _dictionary.TryAdd(pair.Key, pair.Value);
    }
}
