namespace Blastrix;

/// <summary>Runs the panel of a pack that gives a reward on each of several days.</summary>
public class State_IAPProgressiveRewardPanel : MonoStateComponent
{
    [Authored] int _rewardIndex;
    [Authored] Button _purchaseButton;
    [Authored] SceneObject _purchasedSceneObject;
    [Authored] IAPProgressiveRewardDisplay[] _rewardDisplays = [];
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();
    IIAPProgressiveRewardGlobalService _service = null!;
    IAPProgressiveRewardData _rewardData = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _service = GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
        _rewardData = _service.IAPProgressiveRewards[_rewardIndex];
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        ShowPurchased(_service.IsProgressiveRewardPurchased(_rewardData));
        Listen();
        _service.SetRewardAvailableDate(_rewardData);
        foreach (var (day, card) in _rewardDisplays.Index())
        {
            card.InitializeIfNot();
            card.BeginIfNot();
            card.Configure(_rewardData, day);
        }
        StartRoutine(WatchNextGift());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        foreach (var card in _rewardDisplays) card.StopIfNot();
        _purchaseButton.Clicked -= OnPurchaseButton;
    }

    void Listen()
    {
        _purchaseButton.Clicked -= OnPurchaseButton;
        _purchaseButton.Clicked += OnPurchaseButton;
    }

    /// <summary>Updates the cards when a gift becomes collectable while the panel is open.</summary>
    IEnumerator WatchNextGift()
    {
        var wasReady = _service.IsProgressiveRewardCollectable(_rewardData);
        while (true)
        {
            yield return Wait.Seconds(1);
            var isReady = _service.IsProgressiveRewardCollectable(_rewardData);
            if (isReady != wasReady) UpdateCards();
            wasReady = isReady;
        }
    }

    void UpdateCards()
    {
        foreach (var card in _rewardDisplays) card.UpdateDisplay();
    }

    void ShowPurchased(bool isPurchased)
    {
        _purchaseButton.sceneObject.SetActive(!isPurchased);
        _purchasedSceneObject.SetActive(isPurchased);
    }

    void OnPurchaseButton()
    {
        _purchaseButton.Clicked -= OnPurchaseButton;
        _iapRequest.Raise(Actor,
            new() { IAPItemKey = _rewardData.IAPKey, OnPurchaseCompleted = OnPurchaseCompleted, OnPurchaseFailed = OnPurchaseFailed });
    }

    void OnPurchaseFailed()
    {
        if (IsRunning) Listen();
    }

    void OnPurchaseCompleted(IAPCompleteArgs purchase)
    {
        GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobalPersistent>().IntroducePurchasedReward(_rewardData.IAPKey);
        _service.SetRewardAvailableDate(_rewardData);
        if (!IsRunning) return;
        ShowPurchased(true);
        UpdateCards();
    }
}
