namespace Blastrix;

/// <summary>Opens a panel with everything that the card's product contains.</summary>
public class ACM_IAPPackDetailsButton : ActorBehaviour
{
    [Authored] GenericKey _panelKey;
    [Authored] Button _button;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        _button.Clicked += OnButton;
    }

    protected override void OnActorStop()
    {
        base.OnActorStop();
        _button.Clicked -= OnButton;
    }

    void OnButton()
    {
        if (Product is not null)
            GlobalServices.GetService<IGameStateDependentPanelProvideService>()
                .PreparePanel(_panelKey, OnPanelPrepared, null, alsoOpen: true);
    }

    ItemKeyProvider? Product => Actor.TryGetVariable<ItemKeyProvider>(out var variable) && variable.Value.IsAlive() ? variable.Value : null;

    void OnPanelPrepared(IActor panel)
    {
        if (Product is { } product) panel.GetVariable<ItemKeyProvider>().Value = product;
    }
}

/// <summary>Lists the contents of the product in its item variable.</summary>
public class Panel_IAPPackDetails : QAToggleableActor
{
    // Existing rows for common items.
    [Authored] IAPPackDetailListDisplay _coin;
    [Authored] IAPPackDetailListDisplay _ticket;
    [Authored] IAPPackDetailListDisplay _sawingDefaultBomb;
    [Authored] SceneObject _removeAds;
    /// <summary>The parent and the blueprint of the other rows.</summary>
    [Authored] Transform _spawnPoint;
    [Authored] SceneObject _blueprint;
    readonly List<SceneObject> _instances = [];

    public ItemKeyProvider SawingDefaultBombKey => DS_BlastrixIAPGlobal.GlobalSingle.SawingDefaultBombItemKey;

    protected override void OnOpening()
    {
        Clear();
        var goods = this.GetVariable<ItemKeyProvider>().Value.GetDataSet<DS_IAPGivenItems>();
        Dictionary<ItemKeyProvider, int> totals = [];
        foreach (var pack in goods.ConsumableItems.Concat(goods.NonConsumableItems))
            totals[pack.ItemKey] = totals.GetValueOrDefault(pack.ItemKey) + pack.Count;

        Show(_coin, DS_BlastrixCurrencyProvider.CoinKey);
        Show(_ticket, DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey);
        Show(_sawingDefaultBomb, SawingDefaultBombKey);
        _removeAds.SetActive(totals.Remove(DS_BlastrixCurrencyProvider.RemoveAdsKeyKey));
        foreach (var (item, count) in totals)
        {
            var row = Objects.Clone(_blueprint, _spawnPoint);
            _instances.Add(row);
            row.GetComponent<IAPPackDetailListDisplay>()!.SetItem(item, count);
        }
        _removeAds.transform.SetAsLastSibling();

        void Show(IAPPackDetailListDisplay row, ItemKeyProvider item)
        {
            var isGiven = totals.Remove(item, out var count);
            row.sceneObject.SetActive(isGiven);
            if (isGiven) row.SetItem(item, count);
        }
    }

    protected override void OnClosed() => Clear();

    protected override void OnStop()
    {
        Clear();
        base.OnStop();
    }

    void Clear()
    {
        foreach (var row in _instances) Objects.Destroy(row);
        _instances.Clear();
    }
}

/// <summary>A row of a pack's details.</summary>
public class IAPPackDetailListDisplay : Component
{
    const int MaxInFull = 1000;

    [Authored] Label _countText;
    [Authored] Mono_ItemIcon _itemIcon;
    [Authored] Mono_BlastrixItemNameText _itemName;
    [Authored] Mono_ItemDescriptionText _descriptionText;

    public void SetItem(ItemKeyProvider itemKey, int count)
    {
        if (_itemIcon.IsActiveAndEnabled) _itemIcon.Configure(itemKey, "Default");
        _itemName.Configure(itemKey);
        _descriptionText.Configure(itemKey);
        _countText.Text = "x" + (count <= MaxInFull ? count.ToString() : ((long)count).FormatNumber());
    }
}

/// <summary>Shows and hides a small explanation. Only one is open at a time.</summary>
public class ChestInfoButton : Component
{
    static readonly List<ChestInfoButton> ChestInfoButtons = [];

    [Authored] SceneObject _infoBox;
    [Authored] Button _button;

    static ChestInfoButton() => Statics.OnReset(ChestInfoButtons.Clear);

    protected override void WhenEnabled()
    {
        _button.Clicked += OnButton;
        ChestInfoButtons.Add(this);
    }

    protected override void WhenDisabled()
    {
        _button.Clicked -= OnButton;
        ChestInfoButtons.Remove(this);
        _infoBox.SetActive(false);
    }

    void OnButton()
    {
        var opens = !_infoBox.ActiveSelf;
        foreach (var other in ChestInfoButtons) other._infoBox.SetActive(opens && other._infoBox == _infoBox);
    }
}
