/*
 * Sells keys for a box in two steps. The trigger state looks up the box's products, has the panel
 * prepared without opening it, writes the box into the panel's variable and then opens it. The
 * panel state looks up the same products again from that box and starts one display for each.
 */
namespace Blastrix;

/// <summary>Opens the offer of keys for a box on request.</summary>
public class State_ItemBoxKeyPurchasePanelTrigger : MonoStateComponent
{
    [Authored] EventField<ItemKeyProvider> _itemBoxKeyPurchasePanelRequest = new();
    [Authored] GenericKey _panelKey;
    /// <summary>
    /// Not null while a panel is being prepared, which blocks further requests. Each way out must
    /// set it to null again.
    /// </summary>
    ItemBoxKeyIAPKeys? _itemBoxKeyIAPKeys;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_itemBoxKeyPurchasePanelRequest, OnItemBoxKeyPurchasePanelRequest);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _itemBoxKeyIAPKeys = null;
    }

    void OnItemBoxKeyPurchasePanelRequest(EventArgs args, ItemKeyProvider requestedItemBoxKey)
    {
        if (_itemBoxKeyIAPKeys is not null) return;
        // Stays null if the box has no products, so nothing opens and the next request is
        // accepted.
        _itemBoxKeyIAPKeys = DS_ItemBoxGlobal.GlobalSingle.GetIAPKeysForItemBox(requestedItemBoxKey);
        if (_itemBoxKeyIAPKeys is not null)
            GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_panelKey, OnPanelPrepared,
                _ => _itemBoxKeyIAPKeys = null, alsoOpen: false);
    }

    void OnPanelPrepared(IActor panel) => Open(panel).Forget(this);

    async Task Open(IActor panel)
    {
        // The state may have exited during the preparation, which also clears the offer.
        if (!IsRunning || _itemBoxKeyIAPKeys is not { } offer) return;
        // Set before opening, because the panel state reads its box only in OnEnter.
        panel.GetVariable<ItemKeyProvider>().Value = offer.ItemBoxKey;
        await Wait.Frame;
        _itemBoxKeyIAPKeys = null;
        ToggleableRequestProvider.OpenToggleable(_panelKey);
    }
}

/// <summary>Offers up to three products with keys for the box in its item variable.</summary>
public class State_ItemBoxKeyPurchasePanel : ItemKeyOwnerBaseState
{
    [Authored] Actor _tier1PurchaseDisplay;
    [Authored] Actor _tier2PurchaseDisplay;
    [Authored] Actor _tier3PurchaseDisplay;

    protected override void OnEnter()
    {
        base.OnEnter();
        var offer = DS_ItemBoxGlobal.GlobalSingle.GetIAPKeysForItemBox(_itemKeyDataset.Value);
        // Without an offer, all three keys are null and the displays are hidden.
        BeginDisplayForIAPKey(_tier1PurchaseDisplay, offer?.IAPKey_Tier_1);
        BeginDisplayForIAPKey(_tier2PurchaseDisplay, offer?.IAPKey_Tier_2);
        BeginDisplayForIAPKey(_tier3PurchaseDisplay, offer?.IAPKey_Tier_3);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var display in (Actor[])[_tier1PurchaseDisplay, _tier2PurchaseDisplay, _tier3PurchaseDisplay]) display.StopIfNot();
    }

    void BeginDisplayForIAPKey(Actor display, ItemKeyProvider? iapKey)
    {
        display.sceneObject.SetActive(iapKey is not null);
        if (iapKey is null)
        {
            display.StopIfNot();
            return;
        }
        // Initialize before accessing the data set, and set the product before the display begins,
        // so that it starts with the right one.
        display.InitializeIfNot();
        display.UserActor = Actor;
        display.GetDataSet<DS_BrixIAPItemDisplay>().ConsumableKeyPicker.ItemKeyProvider = iapKey;
        display.BeginIfNot();
    }
}
