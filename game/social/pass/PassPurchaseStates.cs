namespace Blastrix;

/// <summary>Opens the offer of the premium pass from the panel of the season pass, until the player owns it.</summary>
public class State_BattlePassBuyControl : MonoStateComponent
{
    [Authored] DSGetter<DS_BattlePassPanel> _battlePassPanel = new();
    [Authored] DSGetter<IBattlePassControlService> _battlePassData = DSGetter<IBattlePassControlService>.SingleGlobal();
    [Authored] GenericKey _premiumPassPurchasePanel;

    public IBattlePassControlService SeasonPassData => _battlePassData.Required;
    public bool PremiumPassActive => SeasonPassData.IsPremiumBattlePassAvailable;

    protected override void OnGetData()
    {
        base.OnGetData();
        _battlePassPanel.GetDataSet(Actor);
        _battlePassData.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var button = _battlePassPanel.Required.PremiumPassButton;
        button.Clicked += OnBuyButton;
        UntilExit(() => button.Clicked -= OnBuyButton);
    }

    void OnBuyButton()
    {
        if (!PremiumPassActive)
            GlobalServices.GetService<IGameStateDependentPanelProvideService>()
                .PreparePanel(_premiumPassPurchasePanel, null, null, alsoOpen: true);
    }
}

/// <summary>Sells the product of its panel, one purchase at a time, and then closes the panel.</summary>
public class State_BattlePassPurchasePanel : ItemKeyOwnerBaseState
{
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    [Authored] Button _buyButton;
    bool _isBuying;

    protected override void OnEnter()
    {
        base.OnEnter();
        _buyButton.Clicked += OnBuyButton;
        UntilExit(() => _buyButton.Clicked -= OnBuyButton);
    }

    // The panel can be closed and opened again while the purchase is still in progress.
    void OnBuyButton()
    {
        if (_isBuying) return;
        _isBuying = true;
        Log.Info("OnBuyButton called for Battle Pass Purchase Panel");
        _iapRequest.Raise(Actor, new()
        {
            IAPItemKey = _itemKeyDataset.Value,
            OnPurchaseCompleted = OnPurchaseCompleted,
            OnPurchaseFailed = OnPurchaseFailed,
        });
    }

    void OnPurchaseFailed()
    {
        _isBuying = false;
        Log.Error("Purchase failed for Battle Pass", this);
    }

    void OnPurchaseCompleted(IAPCompleteArgs args)
    {
        _isBuying = false;
        Log.Info("Purchase completed for Battle Pass");
        if (IsRunning) ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
    }
}
