/*
 * Shows an item's count in one of two containers, one for zero and one for a count of at least 1.
 * MNF_ItemCountBlob installs the labels and containers as a dataset on the actor;
 * State_SetItemCountBlob resolves it, draws the count once on enter and redraws it with a punch at
 * each registered inventory change until exit.
 */
namespace Blastrix;

/// <summary>The small number on an item's display, with a different look for zero.</summary>
public class DS_ItemCountBlob : DataSet
{
    public SceneObject NoItemCountContainer;
    public Label NoItemCountText;
    public SceneObject HasItemCountContainer;
    public Label HasItemCountText;
}

public class MNF_ItemCountBlob : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemCountBlob> _display = new();

    public override void OnInstallManifestData(IActor? actor) => _display.InstallField(actor);
}

/// <summary>Shows the player's count of the display's item.</summary>
public class State_SetItemCountBlob : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemCountBlob> _display = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    ItemKeyProvider _item = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _item = _itemKeyDataset.Value;
        Show(animated: false);
        Follow(_item);
        // The default bomb's count includes what its currency can buy, so a change of the currency
        // must redraw it as well.
        if (_item == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb) Follow(DS_BlastrixCurrencyProvider.DefaultBombKey);
    }

    void Follow(ItemKeyProvider counted)
    {
        _inventory.Required.RegisterItemChange(counted.Key, OnCountChanged);
        UntilExit(() => _inventory.Required.UnregisterItemChange(counted.Key, OnCountChanged));
    }

    void OnCountChanged(string itemKey, int oldCount, int newCount) => Show(animated: true);

    void Show(bool animated)
    {
        var (blob, count) = (_display.Required, PlayerBombBlastrixUtility.CountWithCurrency(_inventory.Required, _item));
        blob.HasItemCountContainer.SetActive(count >= 1);
        blob.NoItemCountContainer.SetActive(count < 1);
        (count < 1 ? blob.NoItemCountText : blob.HasItemCountText).Text = count.ToString();
        if (count < 1) return;
        var container = blob.HasItemCountContainer.transform;
        // A punch that is cut short would leave the container at an odd scale, and the next would
        // start from there.
        container.LocalScale = Vector3.One;
        if (!animated) return;
        Tweens.Kill(container);
        container.PunchScale(new(0.2f, 0.2f, 0), 0.35f, vibrato: 1);
    }
}
