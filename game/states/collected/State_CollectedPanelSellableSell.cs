/*
 * Runs the sale on the haul panel. After entering, it waits until all cards exist, then starts the
 * counting animation and offers the sale buttons together, so the player can sell before the
 * counting ends. Both prices lead to Sell, which exchanges goods for coins at once, ends the
 * counting and starts PayOut for the visible part. PayOut closes the panel after a normal sale and
 * shows the "next" button after a multiplied one. Without anything to sell, that button appears
 * directly.
 */
using System.Globalization;

namespace Blastrix;

/// <summary>Counts the value of the haul, sells it at the normal or the multiplied price, and closes the panel.</summary>
public class State_CollectedPanelSellableSell : MonoStateComponent
{
    const string Placement = "CollectedPanel";
    /// <summary>Seconds per card.</summary>
    const float CountTime = 0.25f;
    /// <summary>The number of cards from which coins fly to the price.</summary>
    const int CardsWithCoins = 4;

    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectedPanel = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _sellableDisplays = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedGivenInventory = DSGetter<IInventory>.SingleGlobal();
    /// <summary>A factor for all prices.</summary>
    [Authored, Resolved] DSGetter<INumericAttribute> _earningAttribute = new();
    [Authored] EventField<ItemSoldArgs> _itemSold = new();
    [Authored] EventField _sellableCoinFlow = new();
    float _multiplier = 1;
    /// <summary>
    /// True from OfferSale until a sale or the exit removes the handlers. A late ad result can then
    /// neither sell again nor attach the normal button anew.
    /// </summary>
    bool _isOnOffer;

    DS_CollectedPanel Panel => _collectedPanel.Required;
    DS_ItemDisplays Displays => _sellableDisplays.Required;
    IInventory Haul => _collectedContainedInventory.Required;
    IInventory Inventory => _collectedGivenInventory.Required;
    /// <summary>
    /// The invariant culture keeps the point: 1.5 gives "x1.5" and not "x1,5" on devices with a
    /// decimal comma.
    /// </summary>
    string MultiplierText => "x" + _multiplier.ToString(CultureInfo.InvariantCulture);
    float Earning => _earningAttribute.Required.Current;

    protected override void OnEnter()
    {
        base.OnEnter();
        HideSellButtons();
        Panel.NextButton.sceneObject.SetActive(false);
        Panel.MultipliedText.sceneObject.SetActive(false);
        Panel.Impatience.sceneObject.SetActive(false);
        Panel.TopMenuDisplay.InitializeIfNot();
        Panel.TopMenuDisplay.BeginIfNot();
        UntilExit(Panel.TopMenuDisplay.StopIfNot);
        ShowPrice(0);
        Panel.onIsSpawningDisplaysChanged += OnSpawningDisplaysChanged;
        UntilExit(() => Panel.onIsSpawningDisplaysChanged -= OnSpawningDisplaysChanged);
        // The cards may already be complete, and then no change event would follow. The direct
        // call covers that case and returns at once if cards are still being created.
        OnSpawningDisplaysChanged(Panel.IsSpawningDisplays);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The handlers are attached at different moments, some perhaps not at all. Removing them
        // all is harmless and keeps a later visit from running a click twice.
        ClearSellButtonRegister();
        Panel.NextButton.Clicked -= OnNextButton;
        StopAllRoutines();
    }

    void OnSpawningDisplaysChanged(bool isSpawning)
    {
        if (isSpawning) return;
        // One pass per visit is enough; another would attach the button handlers a second time.
        Panel.onIsSpawningDisplaysChanged -= OnSpawningDisplaysChanged;
        Panel.NextButton.Clicked += OnNextButton;
        if (Displays.DisplayOrder.Count == 0)
        {
            foreach (var dummy in Panel.DummySellableDisplays) dummy.transform.LocalScale = Vector3.One;
            PopIn(Panel.NextButton);
            return;
        }
        StartRoutine(CountUp());
        ChooseMultiplier();
        OfferSale();
    }

    void ChooseMultiplier()
    {
        // The curve is read at the normal proceeds, which already include the earning factor. Both
        // limits are exclusive: a curve value of exactly 2.5 gives 2, and exactly 1.75 gives 1.5.
        _multiplier = Panel.MoneyMultiplierCurve.Evaluate(GetSellableCoinCount()) switch { > 2.5f => 3, > 1.75f => 2, _ => 1.5f };
        foreach (var label in Panel.MultiplierTexts) label.Text = MultiplierText;
        // This is the whole multiplied payment, not the gain over a normal sale: 100 coins at a
        // factor of 2 show as +200.
        Panel.MultipliedSell.BigTitleTextOnPanel = $"+{GetSellableCoinCount(_multiplier)}";
        Panel.MultipliedSell.SmallTitleTextOnPanel = "Coins";
    }

    void OfferSale()
    {
        _isOnOffer = true;
        // An owner of the free multiplier gets this button alone, with neither the normal sale nor
        // the ad beside it.
        if (Inventory.GetItemCount(DS_BlastrixCurrencyProvider.FreeMultiplierBoostKey) > 0)
        {
            Panel.BoostedMultiplierButton.Clicked += SellMultiplied;
            PopIn(Panel.BoostedMultiplierButton);
            return;
        }
        Panel.NormalSell.Clicked += OnNormalSell;
        PopIn(Panel.NormalSell);
        if (!GlobalServices.GetService<IBlastrixAdsService>().IsRewardedBoostAllowed(RewardedPlacementType.LevelEnd)) return;
        Panel.MultipliedSell.OnRewardedBoostStarted += OnRewardedBoostStarted;
        Panel.MultipliedSell.OnRewardedBoostFinished += OnRewardedBoostFinished;
        PopIn(Panel.MultipliedSell);
    }

    static void PopIn(Component button)
    {
        button.sceneObject.SetActive(true);
        button.transform.LocalScale = Vector3.Zero;
        button.transform.ScaleTo(1, 0.25f).Eased(Ease.OutBack);
    }

    /// <summary>Returns the proceeds of the sale. Like the sale, it rounds each kind of item separately.</summary>
    int GetSellableCoinCount(float multiplier = 1)
    {
        // Summed as a long, because several prices that each fit an int can exceed it together.
        var coins = 0L;
        foreach (var item in Displays.ItemKeyProviderActorDictionary.Keys) coins += PriceOf(item, multiplier * Earning);
        return coins.ToInt();
    }

    int PriceOf(ItemKeyProvider item, float multiplier) => SellableOf(item).GetPrice(Haul.GetItemCount(item), multiplier);

    static SellAbleItemDataset SellableOf(ItemKeyProvider item) => item.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>();

    // Count the plain prices first, then apply the bonus.
    IEnumerator CountUp()
    {
        yield return Wait.Seconds(0.65f);
        Panel.SellableScroll.VerticalPosition = 1;

        var (counted, total) = (0, 0L);
        foreach (var card in Displays.DisplayOrder)
        {
            card.transform.ScaleTo(Vector3.One, CountTime);
            // Compares before it increments, so the values 0 to 3 pass and the first four cards
            // send coins.
            if (counted++ < CardsWithCoins) _sellableCoinFlow.Raise(card);
            // The number runs from the sum before this card to the sum after it: with cards worth
            // 30 and 50, the second run goes from 30 to 80.
            var before = total.ToInt();
            total += PriceOf(Displays.ActorItemKeyDictionary[card], 1);
            yield return StartRoutine(RunningNumber.Run(before, total.ToInt(), CountTime, 0, ShowPrice, () => ShowPrice(total.ToInt())));
        }
        // With a plain sum of 80 and an earning factor of 1.5, the text now changes to 120, give
        // or take the rounding of each kind.
        ShowPrice(GetSellableCoinCount());

        foreach (var dummy in Panel.DummySellableDisplays)
        {
            dummy.transform.ScaleTo(Vector3.One, CountTime);
            yield return Wait.Seconds(CountTime);
        }
    }

    void ShowPrice(int price) => Panel.SellPriceText.Text = price.FormatNumber(isShort: false, 0);

    void OnNormalSell() => Sell(isMultiplied: false);

    /// <summary>
    /// The normal sale is blocked while the boost is in progress; otherwise the haul could be gone
    /// before the reward arrives.
    /// </summary>
    void OnRewardedBoostStarted() => Panel.NormalSell.Clicked -= OnNormalSell;

    void OnRewardedBoostFinished(bool success, bool isTicketUsed)
    {
        // The callback can arrive after the panel has closed.
        if (!_isOnOffer) return;
        // Removed before the result is checked, so that attaching it again after a failure leaves
        // a single subscription in any case.
        Panel.NormalSell.Clicked -= OnNormalSell;
        if (!success)
        {
            Panel.NormalSell.Clicked += OnNormalSell;
            return;
        }
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        SellMultiplied();
    }

    void SellMultiplied()
    {
        Sell(isMultiplied: true);
        Panel.MultipliedText.Text = MultiplierText;
        Panel.MultipliedText.sceneObject.SetActive(true);
    }

    // Everything happens in one frame: changes of one frame are saved together, so the haul can neither be lost nor paid twice. Errors of
    // listeners are caught, because the player cannot leave the panel before the end of the sale.
    void Sell(bool isMultiplied)
    {
        // Must be found before the buttons are hidden, because the choice between the two
        // multiplied buttons depends on which one is still active.
        var pressed = !isMultiplied ? Panel.NormalSell.transform
            : Panel.BoostedMultiplierButton.sceneObject.ActiveSelf ? Panel.BoostedMultiplierButton.transform
                : Panel.MultipliedSell.transform;
        ClearSellButtonRegister();
        // Hide the buttons, or another click on the multiplier would use a ticket for nothing.
        HideSellButtons();

        // The offer and the earning factor multiply: an offer of 2 with earnings of 1.5 pays 3
        // times the plain price.
        var (sold, multiplier) = (0L, isMultiplied ? _multiplier * Earning : Earning);
        ItemKeyProvider? coin = null;
        foreach (var item in Displays.ItemKeyProviderActorDictionary.Keys)
        {
            var given = new ItemKeyProviderCountPackArray();
            var sellable = SellableOf(item);
            sellable.TrySellAll(Haul, Inventory, item, out var pieces, multiplier, given);
            // The list is new for each kind, and if it stays empty, that kind adds nothing to the
            // sum.
            if (given.Count > 0) sold += given[0].Count;
            coin = sellable.GivenItems[0].ItemKey;
            Guard.Run(() => _itemSold.Raise(Actor, new(Placement, item, Actor, pieces, isMultiplied, given)), this);
        }
        Inventory.SaveData(null);
        Haul.SaveData(null);
        Panel.OnPanelCompleted.InvokeSafe();

        // Uses the coins really received, because the haul is now empty and calculating the price
        // again would give 0.
        EndCountUp(sold.ToInt());
        Panel.SellParticle.transform.Position = pressed.Position;
        Panel.SellParticle.Restart();
        // Has to start after EndCountUp, which stops all routines. The coin is set by then, since
        // a sale is offered only if there is at least one card.
        StartRoutine(PayOut(new(coin!, sold.ToInt()), isMultiplied));
    }

    void EndCountUp(int price)
    {
        StopAllRoutines();
        ShowPrice(price);
        // The counting may have stopped before it reached the later cards and empty places, so all
        // are brought to full size here.
        foreach (var card in Displays.DisplayOrder) card.transform.ScaleTo(Vector3.One, CountTime);
        foreach (var dummy in Panel.DummySellableDisplays) dummy.transform.ScaleTo(Vector3.One, CountTime);
    }

    IEnumerator PayOut(ItemKeyProviderCountPack coins, bool isMultiplied)
    {
        Panel.TopMenuDisplay.GetDataSet<DS_IToggleable>().OpenIfNot(default);
        yield return null;
        if (coins.Count > 0)
        {
            // The normal button is already hidden, but its transform still gives the starting
            // point for both kinds of sale.
            var flight = DS_CollectedPanel.FlyCoins([coins], isMultiplied ? new(40, 60) : new(25, 35), Panel.NormalSell.transform);
            yield return Panel.Impatience.ClickOr(flight);
            StopRoutine(flight); // or skipped coins would fly in front of the next panel
        }
        yield return Wait.Seconds(0.1f);
        // After a multiplied sale the panel stays open, so the player can see the applied
        // multiplier until clicking on.
        if (isMultiplied) PopIn(Panel.NextButton);
        else ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    void OnNextButton()
    {
        // After a sale this is the second report and finds nothing left to move. If there was
        // nothing to sell, it is the only one, and the finds depend on it.
        Panel.OnPanelCompleted.InvokeSafe();
        ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }

    void ClearSellButtonRegister()
    {
        _isOnOffer = false;
        Panel.NormalSell.Clicked -= OnNormalSell;
        Panel.BoostedMultiplierButton.Clicked -= SellMultiplied;
        Panel.MultipliedSell.OnRewardedBoostStarted -= OnRewardedBoostStarted;
        Panel.MultipliedSell.OnRewardedBoostFinished -= OnRewardedBoostFinished;
    }

    void HideSellButtons()
    {
        Panel.NormalSell.sceneObject.SetActive(false);
        Panel.MultipliedSell.sceneObject.SetActive(false);
        Panel.BoostedMultiplierButton.sceneObject.SetActive(false);
    }
}
