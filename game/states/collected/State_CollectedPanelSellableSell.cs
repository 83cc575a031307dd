using System.Globalization;

namespace Blastrix;

/// <summary>Counts up what the haul is worth, sells it at the press of a button, and closes the panel once the coins have reached the player.</summary>
public class State_CollectedPanelSellableSell : MonoStateComponent
{
    const string Placement = "CollectedPanel";
    /// <summary>Seconds for each card.</summary>
    const float CountTime = 0.25f;
    /// <summary>As many cards send coins to the price.</summary>
    const int CardsWithCoins = 4;

    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectedPanel = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _sellableDisplays = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedGivenInventory = DSGetter<IInventory>.SingleGlobal();
    /// <summary>How many times its price everything brings.</summary>
    [Authored, Resolved] DSGetter<INumericAttribute> _earningAttribute = new();
    [Authored] EventField<ItemSoldArgs> _itemSold = new();
    [Authored] EventField _sellableCoinFlow = new();

    DS_CollectedPanel Panel => _collectedPanel.Required;
    DS_ItemDisplays Displays => _sellableDisplays.Required;
    IInventory Haul => _collectedContainedInventory.Required;
    float Earning => _earningAttribute.Required.Current;

    protected override void OnEnter()
    {
        base.OnEnter();
        Panel.NormalSell.sceneObject.SetActive(false);
        ShowPrice(0);
        Panel.onIsSpawningDisplaysChanged += OnSpawningDisplaysChanged;
        UntilExit(() => Panel.onIsSpawningDisplaysChanged -= OnSpawningDisplaysChanged);
        OnSpawningDisplaysChanged(Panel.IsSpawningDisplays);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Panel.NormalSell.Clicked -= OnNormalSell;
        StopAllRoutines();
    }

    void OnSpawningDisplaysChanged(bool isSpawning)
    {
        if (isSpawning) return;
        Panel.onIsSpawningDisplaysChanged -= OnSpawningDisplaysChanged;
        Panel.NormalSell.Clicked += OnNormalSell;
        Panel.NormalSell.sceneObject.SetActive(true);
        Panel.NormalSell.transform.LocalScale = Vector3.Zero;
        Panel.NormalSell.transform.ScaleTo(1, 0.25f).Eased(Ease.OutBack);
        StartRoutine(CountUp());
    }

    /// <summary>What the sale will bring.</summary>
    int GetSellableCoinCount()
    {
        var coins = 0L;
        foreach (var item in Displays.ItemKeyProviderActorDictionary.Keys) coins += PriceOf(item, Earning);
        return coins.ToInt();
    }

    int PriceOf(ItemKeyProvider item, float multiplier) => SellableOf(item).GetPrice(Haul.GetItemCount(item), multiplier);

    static SellAbleItemDataset SellableOf(ItemKeyProvider item) => item.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>();

    // The plain prices are added up first, then comes what the unit's skill makes of them.
    IEnumerator CountUp()
    {
        yield return Wait.Seconds(0.65f);
        Panel.SellableScroll.VerticalPosition = 1;

        var (counted, total) = (0, 0L);
        foreach (var card in Displays.DisplayOrder)
        {
            card.transform.ScaleTo(Vector3.One, CountTime);
            if (counted++ < CardsWithCoins) _sellableCoinFlow.Raise(card);
            var before = total.ToInt();
            total += PriceOf(Displays.ActorItemKeyDictionary[card], 1);
            yield return StartRoutine(RunningNumber.Run(before, total.ToInt(), CountTime, 0, ShowPrice, () => ShowPrice(total.ToInt())));
        }
        ShowPrice(GetSellableCoinCount());

        foreach (var dummy in Panel.DummySellableDisplays)
        {
            dummy.transform.ScaleTo(Vector3.One, CountTime);
            yield return Wait.Seconds(CountTime);
        }
    }

    void ShowPrice(int price) => Panel.SellPriceText.Text = price.ToString(CultureInfo.InvariantCulture);

    // All of it within one frame: what is saved in a frame is on the disk together or not at all, so the haul is never lost and
    // never paid twice.
    void OnNormalSell()
    {
        Panel.NormalSell.Clicked -= OnNormalSell;
        StopAllRoutines();

        var (sold, earning) = (0L, Earning);
        ItemKeyProvider? coin = null;
        foreach (var item in Displays.ItemKeyProviderActorDictionary.Keys)
        {
            var given = new ItemKeyProviderCountPackArray();
            var sellable = SellableOf(item);
            sellable.TrySellAll(Haul, _collectedGivenInventory.Required, item, out var pieces, earning, given);
            if (given.Count > 0) sold += given[0].Count;
            coin = sellable.GivenItems[0].ItemKey;
            _itemSold.Raise(Actor, new(Placement, item, Actor, pieces, false, given));
        }
        Haul.SaveData(null);
        _collectedGivenInventory.Required.SaveData(null);
        StartRoutine(PayOut(coin, sold.ToInt()));
    }

    IEnumerator PayOut(ItemKeyProvider? coin, int coins)
    {
        if (coin is not null && coins > 0)
        {
            yield return DS_CollectedPanel.FlyCoins([new(coin, coins)], new(25, 35), Panel.NormalSell.transform);
            yield return Wait.Seconds(0.1f);
        }
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
