/*
 * Plays particle effects in item displays, either for a trade or for a change in an item's count.
 * The two trade states register for their event on entry and hand its details to the shared Play,
 * which ignores other items, picks an effect by the way of payment and restarts it at the button.
 * The count state does not use that path: it listens to the inventory under one item key and
 * restarts its whole list of effects.
 */
namespace Blastrix;

/// <summary>
/// Base class for states that show particles at the pressed button when the display's item is bought, with a different effect for each way
/// to pay.
/// </summary>
public abstract class TradeParticleState : ItemKeyOwnerBaseState
{
    [Authored] ParticleSystem? _coinPurchaseParticle;
    [Authored] ParticleSystem? _rvPurchaseParticle;
    [Authored] ParticleSystem? _ticketPurchaseParticle;

    protected void Play(ItemKeyProvider item, Button? button, bool isRewarded, ItemKeyProviderCountPackArray? paid)
    {
        if (item != _itemKeyDataset.Value) return;
        // A rewarded trade ignores what was paid. Otherwise the first entry alone decides: a price
        // of coins first and gears second plays the coin effect.
        var particle = isRewarded ? _rvPurchaseParticle : ParticleFor(paid?.FirstOrDefault()?.ItemKey);
        // Covers a currency without an effect, for which ParticleFor returns null.
        if (!particle.IsAlive()) return;
        particle.sceneObject.SetActive(true);
        if (button.IsAlive()) particle.transform.Position = button.transform.Position;
        particle.Restart();
    }

    ParticleSystem? ParticleFor(ItemKeyProvider? currency) =>
        currency == DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey ? _ticketPurchaseParticle
        : currency == DS_BlastrixCurrencyProvider.CoinKey ? _coinPurchaseParticle
        : null;
}

public class State_PlayParticleOnPurchase : TradeParticleState
{
    [Authored] EventField<ItemPurchaseArgs> _purchaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_purchaseEvent, OnPurchase);
    }

    /// <summary>
    /// A missing or empty price counts as rewarded. With one coin pack the count is 1, so the
    /// purchase is not rewarded and ParticleFor picks the coin effect.
    /// </summary>
    void OnPurchase(EventArgs args, ItemPurchaseArgs purchase) =>
        Play(purchase.ItemKeyProvider, purchase.Button, purchase.RequiredItems is not { Count: > 0 }, purchase.RequiredItems);
}

[Toolkit]
public class State_PlayParticleOnUpgrade : TradeParticleState
{
    [Authored] EventField<UpgradedArgs> _purchaseEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_purchaseEvent, OnUpgrade);
    }

    void OnUpgrade(EventArgs args, UpgradedArgs upgrade) =>
        Play(upgrade.UpgradedItem, upgrade.Button, upgrade.IsSpecialUpgrade, upgrade.UpgradeCostPack);
}

/// <summary>Plays particles whenever the player's count of an item changes.</summary>
[Toolkit]
public class PlayParticleOnItemCountChanged : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSVarGetter<ItemKeyProvider> _itemKeyDataset = new();
    [Authored] ParticleSystem[] _particleSystems = [];
    [Authored] bool _useCustomKey;
    [Authored] ItemKeyProvider? _customKey;

    protected override void OnEnter()
    {
        // The item is read once, so that the exit handler unregisters the same key even if the
        // variable has changed by then.
        var (inventory, item) = (_inventory.Required, _useCustomKey ? _customKey! : _itemKeyDataset.Get(Actor)!.Value);
        inventory.RegisterItemChange(item.Key, OnCountChanged);
        UntilExit(() => inventory.UnregisterItemChange(item.Key, OnCountChanged));
    }

    /// <summary>
    /// The counts are not compared, so a loss restarts the effects just like a gain.
    /// </summary>
    void OnCountChanged(string key, int oldCount, int newCount)
    {
        foreach (var particles in _particleSystems) particles.Restart();
    }
}
