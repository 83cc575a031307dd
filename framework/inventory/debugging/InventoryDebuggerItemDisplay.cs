using System.Globalization;

namespace Norvane;

/// <summary>An item on the inventory page, with its count and a field for adding more.</summary>
public class InventoryDebuggerItemDisplay : Component
{
    const string KeySuffix = "_ItemKP";

    [Authored] Label _itemIdText;
    [Authored] TextField _itemCountText;
    [Authored] TextField _addItemInput;
    [Authored] Button _addItem;
    [Authored] Button _removeItem;
    /// <summary>The text that the count's field got from the row.</summary>
    string _shownText = "";

    public ItemKeyProvider ItemKeyProvider { get; private set; } = null!;
    public string ItemId => ItemKeyProvider.name;
    /// <summary>The count that the row shows.</summary>
    public int ItemCount { get; private set; }
    public bool IsEdited => _itemCountText.IsFocused || _addItemInput.IsFocused;
    /// <summary>Whether the count has changed since it was shown.</summary>
    internal bool IsOutdated { get; set; }

    protected override void WhenCreated()
    {
        _itemCountText.EditEnded += OnItemCountTextChanged;
        _addItemInput.Submitted += OnAddItem;
        _addItem.Clicked += OnAddItem;
        _removeItem.Clicked += OnRemoveItem;
    }

    public void DisplayItem(ItemKeyProvider itemKey)
    {
        ItemKeyProvider = itemKey;
        sceneObject.name = ItemId;
        _itemIdText.Text = ItemId.Replace(KeySuffix, "");
        ShowCount();
    }

    internal void ShowCount()
    {
        ItemCount = DefaultPlayerInventory.GetItemCount(ItemKeyProvider);
        // Keep a text that is being typed.
        IsOutdated = _itemCountText.IsFocused;
        if (!IsOutdated) _itemCountText.SetQuietly(_shownText = Text(ItemCount));
    }

    void OnAddItem()
    {
        if (TryParse(_addItemInput.Text, out var amount)) DefaultPlayerInventory.AddItem(ItemKeyProvider, amount, false);
    }

    void OnRemoveItem() => DefaultPlayerInventory.RemoveItem(ItemKeyProvider, DefaultPlayerInventory.GetItemCount(ItemKeyProvider), false);

    // The count may have changed while the field had the focus, so only a number that was typed is written.
    void OnItemCountTextChanged(string newText)
    {
        if (newText != _shownText && TryParse(newText, out var count)) DefaultPlayerInventory.SetItemCount(ItemKeyProvider, count, false);
        ShowCount();
    }

    static string Text(int count) => count.ToString(CultureInfo.InvariantCulture);
    static bool TryParse(string text, out int number) => int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out number);
}
