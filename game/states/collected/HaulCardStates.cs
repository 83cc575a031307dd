namespace Blastrix;

/// <summary>Flies coins from a card of the haul to the total price when its value is added.</summary>
public class State_CollectedPanelSellableItem : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectPanel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] EventField _playCoinFlowEvent = new();
    [Authored] Image _coinImage;
    Routine? _flight;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_playCoinFlowEvent, OnPlay);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_flight);
    }

    void OnPlay(EventArgs args)
    {
        var coins = _itemKeyDataset.Value.GetDefaultKeeperItemContext().GetDataSet<SellAbleItemDataset>().GivenItems;
        _flight = DS_CollectedPanel.FlyCoins([.. coins], new(10, 14), _coinImage.transform, _collectPanel.Required.SellPriceIcon);
    }
}

/// <summary>
/// Shows the number of collected pieces. It is not updated, because the sale empties the inventory while the card is still visible.
/// </summary>
public class State_CollectedPanelCountText : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored] Label _text;

    protected override void Evaluate(ItemKeyProvider? itemKey)
    {
        if (itemKey is not null) _text.Write($"x{_inventory.Required.GetItemCount(itemKey)}");
    }
}

/// <summary>Shows the price that the player really gets for the item, including bonuses.</summary>
public class State_BrixItemDisplaySetSellTexts : ItemDisplaySetSellTextsState
{
    [Authored, Resolved] DSGetter<INumericAttribute> _earningAttribute = new();

    protected override float GetDisplayMultiplier(ItemKeyProvider itemKey) => _earningAttribute.Required.Current;
}
