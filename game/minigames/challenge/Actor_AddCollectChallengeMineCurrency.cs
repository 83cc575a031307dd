/*
 * Adds the number of sold items, not their price, to the running challenge's score and to a
 * separate count of currency not yet notified, if the item is in the ore list.
 */
namespace Blastrix;

/// <summary>Counts the ore that the user sells as points for the challenge.</summary>
public class Actor_AddCollectChallengeMineCurrency : Actor
{
    [Authored] EventField<ItemSoldArgs> _itemSold = new();
    /// <summary>The ores that count.</summary>
    [Authored] ItemRepresentationList _mineList;

    protected override void OnBegin()
    {
        base.OnBegin();
        _itemSold.Register(this, OnItemSold);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _itemSold.Unregister(this, OnItemSold);
    }

    void OnItemSold(EventArgs eventArgs, ItemSoldArgs sale)
    {
        var challenge = DS_CollectChallengeGlobalPersistent.GlobalSingle;
        if (!_mineList.KeyDictionary.ContainsKey(sale.ItemKeyProvider.Key)) return;
        if (!DS_CollectChallengeGlobal.GlobalSingle.ChallengeAvailable || !challenge.IsChallengeRunning) return;
        DS_CollectChallengeMineGlobalPersistent.GlobalSingle.UnNotifiedCurrencyCount += sale.SoldItemCount;
        // Comes last, because Actor_CollectChallangeGlobal listens to this score and updates the
        // whole challenge; the other count already includes the sale by then.
        challenge.CurrentChallengeScore += sale.SoldItemCount;
    }
}
