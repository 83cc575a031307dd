namespace Blastrix;

/// <summary>Gives several of the card's bombs for an ad or a ticket.</summary>
public class State_BombMarketDisplayRVBuy : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<DS_ItemDisplayBuyAble> _buyAbleDisplayDataSet = new();
    [Authored] EventField<ItemPurchaseArgs> _itemBoughtEvent = new();
    [Authored] BlastrixRewardedBoostButton _rewardedBoostButton;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (bomb, card, display) = (_itemKeyDataset.Value, Actor, _buyAbleDisplayDataSet.Required);
        var count = bomb.GetDataSet<BuyAbleItemDataset>().SpecialBuyCountMultiplier;
        _rewardedBoostButton.BigTitleTextOnPanel = $"+{count} Bombs";
        display.SpecialBuyTexts.Write($"+{count}");
        _rewardedBoostButton.OnRewardedBoostFinished += OnFinished;
        UntilExit(() => _rewardedBoostButton.OnRewardedBoostFinished -= OnFinished);

        // Paying starts the cooldown, which exits this state. The result arrives later, even if the card is gone.
        void OnFinished(bool isSuccess, bool isTicketUsed)
        {
            if (!isSuccess) return;
            DefaultPlayerInventory.AddItem(bomb, count, saveImmediately: true);
            ItemKeyProviderCountPackArray paid = isTicketUsed ? [new(DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey, 1)] : [];
            _itemBoughtEvent.Raise(card, new(display.Placement, bomb, card, count, !isTicketUsed, paid, _rewardedBoostButton.Button));
        }
    }
}
