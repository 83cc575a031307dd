/*
 * Fills a row from an item and requests its icon, which arrives through OnIconReceived. Disabling
 * the row releases the request, and enabling it displays the remembered item again.
 */
using System.Globalization;

namespace Norvane;

/// <summary>A simple row for an item, with its icon, its name and a count.</summary>
[Toolkit]
public class BasicItemDisplayer : Component, IIconRequester
{
    public ItemKeyProvider? ItemKeyProvider;
    public Image? ItemIcon;
    public Label ItemNameText;
    public Label? ItemCountText;
    DS_ItemIconGetter? _iconGetter;

    public int ItemCount { get; private set; }
    int IIconRequester.RequestedItemCount => ItemCount;
    string IIconRequester.RequestID => "Default";

    protected override void WhenEnabled()
    {
        if (ItemKeyProvider is not null) DisplayItem(ItemKeyProvider);
    }

    protected override void WhenDisabled() => ReleaseIcon();

    public void DisplayItem(ItemKeyProvider keyProvider)
    {
        // Must run before the lookup overwrites _iconGetter, or the old request could no longer be
        // released.
        ReleaseIcon();
        ItemKeyProvider = keyProvider;
        if (keyProvider.GetDefaultKeeperItemContext().TryGetDataSet(out _iconGetter)) _iconGetter.RequestItemIcon(this);
        SetName(keyProvider.name);
    }

    public void SetItemCount(int count)
    {
        // Only the number is updated; no new icon is requested for the changed count.
        ItemCount = count;
        ItemCountText?.Text = count.ToString(CultureInfo.InvariantCulture);
    }

    public void SetName(string name) => ItemNameText.Text = name;

    void IIconRequester.OnIconReceived(Sprite? icon) => ItemIcon?.Sprite = icon;

    void ReleaseIcon()
    {
        _iconGetter?.ReleaseItemIcon(this);
        // Clearing the field turns a repeated release into a no-op.
        _iconGetter = null;
    }
}
