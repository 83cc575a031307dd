namespace Norvane;

/// <summary>
/// The identity of everything that can be counted: a currency, a bomb, an upgrade, a map. Its keywords make the key under
/// which inventories and the item registry know it; items with equal keys are one item.
/// </summary>
public class ItemKeyProvider : DataAsset, IKeyProvider<string>
{
    [Authored] List<KeywordInfo> _keywords = [];
    string? _generatedKey, _minimizedKey;
    bool _isInPlay;

    public List<KeywordInfo> KeyWordInfos => _keywords;

    // Every count and look-up reads a key, so each is put together once. That of an item without keywords stays open.

    /// <summary>All keywords with their values, as in "ItemType=Bomb,ItemTypeCount=DynamiteLauncher".</summary>
    public virtual string Key => string.IsNullOrEmpty(_generatedKey)
        ? _generatedKey = string.Join(',', _keywords.Select(keyword => keyword.Key.ID + "=" + keyword.FinalValue))
        : _generatedKey;

    /// <summary>The values alone, as in "Bomb_DynamiteLauncher": the item's name in documents and statistics.</summary>
    public virtual string MinimizedKey => string.IsNullOrEmpty(_minimizedKey) ? _minimizedKey = string.Join('_', GetCategories()) : _minimizedKey;

    public virtual bool MinimizeInfo => false;

    /// <summary>The groups that the item belongs to: the value of each keyword.</summary>
    public IEnumerable<string> GetCategories()
    {
        foreach (var keyword in _keywords) yield return keyword.FinalValue;
    }

    /// <summary>For tools that make items. An item that the game already counts keeps its identity.</summary>
    public void SetKeywords(KeywordInfo[] keywordInfos)
    {
        if (_isInPlay) Log.Error("Never do that!", this);
        else _keywords = [.. keywordInfos];
    }

    protected override void WhenCreated() => _isInPlay = true;
}
