namespace Blastrix;

/// <summary>Controls the card of a pack: offers its one-time product until the player owns it, and then its repeatable one.</summary>
public class State_IAPPack : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BrixIAPItemDisplay> _iapDisplay = new();
    [Authored, Resolved] DSGetter<DS_Canvas> _canvasDataset = DSGetter<DS_Canvas>.SingleGlobal();
    /// <summary>Set to the current product.</summary>
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    /// <summary>Players who own this boost have no use for the product, so it is shown but not for sale.</summary>
    [Authored] GenericKey? _endlessBoost;

    public DS_BrixIAPItemDisplay Display => _iapDisplay.Required;
    public ItemKeyProvider? ConsumableKey => Display.ConsumableKeyPicker.ItemKeyProvider;
    public ItemKeyProvider? NonConsumableKey => Display.NonConsumableKeyPicker.ItemKeyProvider;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in Display.BuyButtons) button.Clicked += OnBuyButton;
        Evaluate();
        if (Display.AllParticles.Length > 0) StartRoutine(ParticleControl());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var button in Display.BuyButtons) button.Clicked -= OnBuyButton;
    }

    public void Evaluate()
    {
        var card = Display;
        card.NonConsumableAvailable = NonConsumableKey is { } once && !IsOwned(once);
        var offer = card.NonConsumableAvailable ? NonConsumableKey : ConsumableKey;
        if (offer is not null) _itemKey.Value = offer;

        foreach (var part in card.NonConsumableAvailableSceneObjects) part.SetActive(card.NonConsumableAvailable);
        foreach (var part in card.ConsumableAvailableSceneObjects) part.SetActive(!card.NonConsumableAvailable && offer is not null);
        var isForSale = offer is not null && !(_endlessBoost is not null && DS_BlastrixBoostGlobal.IsOwned(_endlessBoost));
        card.PurchaseAvailableContainer?.SetActive(isForSale);
        card.PurchaseUnAvailableContainer?.SetActive(!isForSale);
        if (_itemKey.Value.IsAlive())
            GivenItemDisplayData.Show(card.GivenItemDisplays, _itemKey.Value, PlayerBombBlastrixUtility.ShownCount);
    }

    /// <summary>Whether the product was bought, or all its items were included in another one.</summary>
    static bool IsOwned(ItemKeyProvider product) => product.GetCountInDefaultInventory() > 0
        || product.GetDataSet<DS_IAPGivenItems>() is { ConsumableItems.Count: 0, NonConsumableItems: { Count: > 0 } goods }
        && goods.All(pack => pack.ItemKey.GetCountInDefaultInventory() - LentCount(pack.ItemKey) >= pack.Count);

    /// <summary>How many of the item the player has only until a subscription ends.</summary>
    static int LentCount(ItemKeyProvider item) => GlobalDataSets.GetDataSet<ISubscriptionSaveProvider>().GetSubscriptionSaves()
        .Sum(save => save.CollectedNonConsumableRewards.TryGetValue(item.Key, out var count) ? count : 0);

    void OnBuyButton() => _iapRequest.Raise(Actor, new() { IAPItemKey = _itemKey.Value, OnPurchaseCompleted = IAPCompleted });

    void IAPCompleted(IAPCompleteArgs purchase)
    {
        if (IsRunning) Evaluate();
    }

    // Effects are paused while their card is scrolled out of view. The random waits spread the checks over several frames.
    IEnumerator ParticleControl()
    {
        for (var frames = Chance.Cosmetic.Next(0, 10); ; frames = Chance.Cosmetic.Next(5, 15))
        {
            while (frames-- > 0) yield return Wait.Frame;
            var isSeen = RectUtility.GetWorldRect((RectTransform)Actor.transform)
                .Overlaps(RectUtility.GetWorldRect(_canvasDataset.Required.CanvasRect));
            foreach (var effect in Display.AllParticles) effect.sceneObject.SetActive(isSeen);
        }
    }
}
