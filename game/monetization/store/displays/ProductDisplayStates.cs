namespace Blastrix;

/// <summary>The parts of a card for a product.</summary>
[Toolkit]
public class DS_IAPItemDisplay : DataSet
{
    public SceneObject OfferContainer;
    public Button BuyButton;
}

[Toolkit]
public class MNF_IAPItemDisplay : MBDataSetManifest
{
    [Authored] DSInstaller<RefVar<ItemKeyProvider>> _itemKey = new();
    [Authored] DSInstaller<DS_IAPItemDisplay> _itemDisplay = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _itemKey.InstallField(actor);
        _itemDisplay.InstallField(actor);
    }
}

/// <summary>Base class for cards whose button buys their product, with an animation when it is received.</summary>
public abstract class ProductDisplayState : MonoStateComponent
{
    [Authored, Resolved] protected DSGetter<DS_IAPItemDisplay> _nonConsumableDisplay = new();
    [Authored, Resolved] protected DSGetter<IAnimPlayerDataSet> _animPlayer = new();
    [Authored, Resolved] protected DSGetter<IAnimationDataSet> _animationDataset = new();
    [Authored, Resolved] protected DSGetter<InventoryData> _inventory = DSGetter<InventoryData>.SingleGlobal();
    [Authored, Resolved] protected DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] EventField<IAPCompleteArgs> _iapComplete = new();
    [Authored] EventField<IAPRequestArgs> _iapRequest = new();

    protected override void OnExit()
    {
        base.OnExit();
        CloseOffer();
    }

    protected void OpenOffer()
    {
        _iapComplete.Register(Actor, IAPCompleted);
        _nonConsumableDisplay.Required.BuyButton.Clicked += OnBuyButton;
    }

    protected void CloseOffer()
    {
        _iapComplete.Unregister(Actor, IAPCompleted);
        _nonConsumableDisplay.Required.BuyButton.Clicked -= OnBuyButton;
    }

    protected virtual void OnBought() => _animationDataset.Required.PlayOnAnimPlayer(0, _animPlayer.Required.AnimPlayer!, 1);

    void OnBuyButton() => _iapRequest.Raise(Actor, new() { IAPItemKey = _itemKey.Value });

    void IAPCompleted(EventArgs eventArgs, IAPCompleteArgs args)
    {
        if (args.PurchaseCompletedItemKey == _itemKey.Value) OnBought();
    }
}

/// <summary>Offers a product that can be bought repeatedly.</summary>
[Toolkit]
public class State_ConsumableDisplay : ProductDisplayState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        OpenOffer();
    }
}

/// <summary>Offers a product until the player owns it.</summary>
[Toolkit]
public class State_NonConsumableDisplay : ProductDisplayState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        _animPlayer.Required.AnimPlayer!.enabled = true;
        var isOwned = _inventory.Required.GetItemCount(_itemKey.Value) > 0;
        _nonConsumableDisplay.Required.OfferContainer.SetActive(!isOwned);
        if (!isOwned) OpenOffer();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _animationDataset.Required.onEnd -= OnBuyAnimationEnded;
        _animPlayer.Required.AnimPlayer!.enabled = false;
    }

    protected override void OnBought()
    {
        _animationDataset.Required.onEnd += OnBuyAnimationEnded;
        base.OnBought();
        CloseOffer();
    }

    void OnBuyAnimationEnded(IActor actor)
    {
        _animationDataset.Required.onEnd -= OnBuyAnimationEnded;
        _nonConsumableDisplay.Required.OfferContainer.SetActive(false);
    }
}

/// <summary>Plays a sound when the actor's product has been bought.</summary>
public class State_PlaySoundOnBuy : MonoStateComponent
{
    [Authored] EventField<IAPCompleteArgs> _iapComplete = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] AudioSource _audioSource;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_iapComplete, OnIAPComplete);
    }

    void OnIAPComplete(EventArgs eventArgs, IAPCompleteArgs args)
    {
        if (args.PurchaseCompletedItemKey == _itemKey.Value) _audioSource.Play();
    }
}
