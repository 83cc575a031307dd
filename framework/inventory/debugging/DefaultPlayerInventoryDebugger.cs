namespace Norvane;

/// <summary>
/// The page of the developer options that lists the player's items, or all items, and changes their counts. The search also finds names
/// with typing errors.
/// </summary>
public class DefaultPlayerInventoryDebugger : Component
{
    [Authored] Button _inventoryButton;
    [Authored] Button _itemListButton;
    [Authored] Image[] _buttonFaces = [];
    [Authored] Sprite _openSprite;
    [Authored] Sprite _closedSprite;
    [Authored] Label _inventoryButtonText;
    [Authored] Label _itemListButtonText;
    [Authored] TextField _inventorySearchInput;
    [Authored] TextField _itemListSearchInput;
    [Authored] ScrollList _list;
    [Authored] InventoryDebuggerItemDisplay _itemReference;
    readonly Dictionary<string, InventoryDebuggerItemDisplay> _rows = [];
    bool _showsAll, _isOutdated;

    protected override void WhenCreated()
    {
        _inventoryButton.Clicked += OnInventoryButtonClicked;
        _itemListButton.Clicked += OnItemListButtonClicked;
        _inventorySearchInput.Changed += _ => Filter();
        _itemListSearchInput.Changed += _ => Filter();
    }

    protected override void WhenEnabled()
    {
        foreach (var (key, item) in InventoryRepresentationKeeper.GlobalSingle.KnownItemKeys)
        {
            if (!_rows.TryGetValue(key, out var row)) _rows[key] = row = Objects.Clone(_itemReference, _list.Content!);
            row.DisplayItem(item);
        }
        DefaultPlayerInventory.onItemChanged += OnItemChanged;
        OnInventoryButtonClicked();
        _inventorySearchInput.Focus();
    }

    protected override void WhenDisabled() => DefaultPlayerInventory.onItemChanged -= OnItemChanged;

    void OnInventoryButtonClicked() => Show(all: false);
    void OnItemListButtonClicked() => Show(all: true);

    void Show(bool all)
    {
        _showsAll = all;
        _inventorySearchInput.sceneObject.SetActive(!all);
        _itemListSearchInput.sceneObject.SetActive(all);
        Filter();
        _list.VerticalPosition = 1;
    }

    // Collecting ore can change an item many times per frame.
    void OnItemChanged(string key, int newCount)
    {
        if (_rows.TryGetValue(key, out var row)) row.IsOutdated = _isOutdated = true;
    }

    protected override void WhenLateTicked()
    {
        if (_isOutdated) Filter();
    }

    void Filter()
    {
        _isOutdated = false;
        var (held, all) = (0, 0);
        foreach (var row in _rows.Values)
        {
            if (row.IsOutdated) row.ShowCount();
            var isHeld = row.ItemCount != 0 && IsFuzzyMatch(row.ItemId, _inventorySearchInput.Text);
            var isListed = IsFuzzyMatch(row.ItemId, _itemListSearchInput.Text);
            if (isHeld) held++;
            if (isListed) all++;
            // A row that is being edited stays, even if its count is 0 now.
            row.sceneObject.SetActive((_showsAll ? isListed : isHeld) || row.IsEdited);
        }
        _inventoryButtonText.Text = $"Held {held}";
        _itemListButtonText.Text = $"All items {all}";
        (_buttonFaces[0].Sprite, _buttonFaces[1].Sprite) = _showsAll ? (_closedSprite, _openSprite) : (_openSprite, _closedSprite);
    }

    /// <summary>Returns whether the name contains the text, or differs from it by at most a third of its letters.</summary>
    public static bool IsFuzzyMatch(string itemName, string searchText)
    {
        if (string.IsNullOrWhiteSpace(searchText)) return true;
        var (name, text) = (itemName.ToLowerInvariant(), searchText.ToLowerInvariant());
        var (spacedName, underscoredText) = (name.Replace('_', ' '), text.Replace(' ', '_'));
        if (spacedName.Contains(text, StringComparison.Ordinal) || name.Contains(underscoredText, StringComparison.Ordinal)) return true;
        var tolerance = Math.Max(1, searchText.Length / 3);
        return LevenshteinDistance(spacedName, text) <= tolerance || LevenshteinDistance(name, underscoredText) <= tolerance;
    }

    /// <summary>Returns how many letters must be added, removed or replaced to turn one text into the other.</summary>
    public static int LevenshteinDistance(string s1, string s2)
    {
        var (above, row) = (new int[s2.Length + 1], new int[s2.Length + 1]);
        for (var j = 0; j <= s2.Length; j++) above[j] = j;
        for (var i = 1; i <= s1.Length; i++)
        {
            row[0] = i;
            for (var j = 1; j <= s2.Length; j++)
                row[j] = Math.Min(Math.Min(above[j], row[j - 1]) + 1, above[j - 1] + (s1[i - 1] == s2[j - 1] ? 0 : 1));
            (above, row) = (row, above);
        }
        return above[s2.Length];
    }
}

/// <summary>Marks the object with which a scene opens the page.</summary>
[Toolkit]
public class DefaultInventoryDebugTrigger : Component;
