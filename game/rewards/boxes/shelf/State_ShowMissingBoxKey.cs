namespace Blastrix;

/// <summary>Handles clicks on a locked box: offers keys if the store is open, and otherwise shows the missing key.</summary>
public class State_ShowMissingBoxKey : MonoStateComponent
{
    [Authored] EventField<ItemKeyProvider> _keyRequested = new();
    [Authored] EventField<ItemKeyProvider> _offerKeys = new();
    [Authored] GenericKey _storePanelKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_keyRequested, OnKeyRequested);
    }

    void OnKeyRequested(EventArgs args, ItemKeyProvider key)
    {
        var offer =
            DS_ItemBoxGlobal.GlobalSingle.ItemBoxKeyIAPKeysList.Find(offer => offer.ItemBoxKey.GetDataSet<DS_ItemBox>().RequiredKey == key);
        if (offer is not null && !DS_BlastrixUIGlobal.GlobalSingle.IsPanelLocked(_storePanelKey)) _offerKeys.Raise(null, offer.ItemBoxKey);
        else GlobalServices.GetService<IBlastrixOverlayUIItemAnimation>().PlayItemRequiredAnimation(key, null);
    }
}
