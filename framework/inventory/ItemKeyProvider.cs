namespace Norvane;

/// <summary>
/// The identity of everything that can be counted: a currency, a bomb, an upgrade, a map. Its keywords form the key that is used in
/// inventories and the item registry. Items with equal keys are the same item.
/// </summary>
public class ItemKeyProvider : DataAsset, IKeyProvider<string>
{
    [Authored] List<KeywordInfo> _keywords = [];
    string? _generatedKey, _minimizedKey;
    bool _isInPlay;

    public List<KeywordInfo> KeyWordInfos => _keywords;

    // Cached, because every count and lookup needs a key. For an item without keywords, nothing is cached.

    /// <summary>All keywords with their values, as in "ItemType=Bomb,ItemTypeCount=DynamiteLauncher".</summary>
    public virtual string Key => string.IsNullOrEmpty(_generatedKey)
        ? _generatedKey = string.Join(',',
            _keywords.Select(keyword => keyword.Key.ID + "=" + (keyword.LacksValueKey ? "" : keyword.FinalValue)))
        : _generatedKey;

    /// <summary>Only the values, as in "Bomb_DynamiteLauncher". Used in documents and statistics.</summary>
    public virtual string MinimizedKey =>
        string.IsNullOrEmpty(_minimizedKey) ? _minimizedKey = string.Join('_', GetCategories()) : _minimizedKey;

    public virtual bool MinimizeInfo => false;

    /// <summary>The categories of the item: the value of each keyword.</summary>
    public IEnumerable<string> GetCategories()
    {
        foreach (var keyword in _keywords) yield return keyword.FinalValue;
    }

    /// <summary>For tools that create items. Do not use it for existing items, whose identity would change.</summary>
    public void SetKeywords(KeywordInfo[] keywordInfos)
    {
        if (_isInPlay) Log.Error("Never do that!", this);
        else _keywords = [.. keywordInfos];
    }

    protected override void WhenCreated() => _isInPlay = true;

    /// <summary>Two items with the same key would share their counts, and the registry would only know the first.</summary>
    class EveryItemHasItsOwnKey : IContentRule
    {
        public IEnumerable<string> Faults() =>
            from item in Assets.FindAll<ItemKeyProvider>()
            where item.KeyWordInfos.Count > 0
            group item by item.Key into namesakes
            where namesakes.Count() > 1
            let first = namesakes.First()
            from copy in namesakes.Skip(1)
            select $"{Content.PlaceOf(copy)}: \"{copy.name}\" has the same keywords as \"{first.name}\" in {Content.PlaceOf(first)}. Give the new one its own.";
    }
}
