/*
 * Gives a pack of items to an inventory and then shows the gain. A touch, an explosion or a direct
 * call all end in Collect, which lets only the first one through, unpacks boxes, adds the items,
 * tells the listeners and calls ShowGain. That method stops the actor at once, except with flying
 * icons, where the last OnFlyingEnded does it. GivenCountPack has to be set between initialization
 * and begin, as ItemBlast_Fountain does, because the icon is requested on begin.
 */
namespace Blastrix;

/// <summary>
/// Actor_CollectableItem registers itself as a data set under this type, so that behaviours such as
/// ACM_ThrownCollectableItem can find it through their actor.
/// </summary>
public interface ICollectableItem
{
    ItemKeyProviderCountPack GivenCountPack { get; set; }
    TriggerArea2D TriggerArea { get; }
    bool IsCollected { get; }
    IActor Actor { get; }
    /// <summary>Raised once, after the items were added.</summary>
    event Action<ICollectableItem>? OnCollected;
    /// <summary>If null, the item's own inventory is used.</summary>
    void Collect(IInventory? givenInventory);
}

public enum ItemGiveAnimationType { FlyingItems = 0, ObtainedItemPanel = 1, GainedItemOverlay = 2, None = 3 }

/// <summary>Gives its items once, when the unit touches it or an explosion reaches it. For a box, gives the contents.</summary>
public class Actor_CollectableItem : Actor, ICollectableItem
{
    const float FlightDelay = 0.1f, IconScatter = 50;

    [Authored] DSGetter<BrixSoundDataSet> _soundData = new();
    [Authored] EventField<ExplosionSignalArgs> _onExplosionReceived = new();
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelEvent = new();
    [Authored] ItemGiveAnimationType _giveAnimationType;
    [Authored] TriggerArea2D _triggerArea2D;
    [Authored] DS_GivenItem _givenItem = new();
    [Authored] bool _saveInventoryOnCollect;
    [Authored] SpriteRenderer? _itemIcon;
    [Authored] float _itemIconSize = 1;

    IconRequester_SpriteRenderers? _iconRequester;
    Collider[] _colliders = [];
    /// <summary>
    /// Packs whose flight has not ended yet. It counts packs, not icons.
    /// </summary>
    int _flyingCount;

    public event Action<ICollectableItem>? OnCollected;

    public ItemKeyProviderCountPack GivenCountPack { get => _givenItem.CountPack; set => _givenItem.CountPack = value; }
    public TriggerArea2D TriggerArea => _triggerArea2D;
    public bool IsCollected { get; private set; }
    public IActor Actor => this;
    /// <summary>The items that were given; empty until it is collected.</summary>
    public ItemKeyProviderCountPackArray GivenItems { get; private set; } = [];

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_givenItem);
        SetDataSet<ICollectableItem>(this);
        _colliders = GetComponentsInChildren<Collider>();
        _soundData.GetDataSet(this);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // The icon is optional. It reads the item and count only here, so a pack that is set later
        // is given but not shown.
        if (_itemIcon is not null)
        {
            _iconRequester = new(_itemIcon, GivenCountPack.Count) { Size = _itemIconSize };
            _iconRequester.Request(GivenCountPack.ItemKey);
        }
        _onExplosionReceived.Register(this, OnExplosionReceived);
        _triggerArea2D.onTriggerEnterEvent += OnTriggered;
        foreach (var collider in _colliders) collider.enabled = true;
        _flyingCount = 0;
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopListening();
        _iconRequester?.Release();
        _iconRequester = null;
    }

    public virtual void Collect(IInventory? givenInventory)
    {
        if (IsCollected) return;
        // Set before anything else, so that a second touch, or a listener that calls Collect
        // again, returns above and the items are not added twice.
        IsCollected = true;
        StopListening();
        foreach (var collider in _colliders) collider.enabled = false;
        _soundData.Required.PlayRandom(1, isVolumeDependOnDistance: false);

        // Filled before the event, so that listeners can already read what was given.
        GivenItems = Unpack(GivenCountPack.ItemKey, GivenCountPack.Count);
        (givenInventory ?? _givenItem.GivenInventory).AddItem(GivenItems.Counts, _saveInventoryOnCollect);
        // Has to come before ShowGain, which may stop the actor: ACM_ThrownCollectableItem
        // unsubscribes when it stops and would miss the event.
        OnCollected?.Invoke(this);
        ShowGain();
    }

    void OnTriggered(Collider collider, IActor? actor) => Collect(null);
    void OnExplosionReceived(EventArgs args, ExplosionSignalArgs explosion) => Collect(null);

    void StopListening()
    {
        _onExplosionReceived.Unregister(this, OnExplosionReceived);
        _triggerArea2D.onTriggerEnterEvent -= OnTriggered;
    }

    static ItemKeyProviderCountPackArray Unpack(ItemKeyProvider item, int count)
    {
        // An item that is not a box is given as it is. For a box, the contents are read once and
        // multiplied: 2 boxes with 5 coins each give one pack of 10 coins.
        if (!item.TryGetDataSet<DS_ItemBox>(out var box)) return [new(item, count)];
        ItemKeyProviderCountPackArray contents =
            [.. box.GetGivenItemPack().Select(pack => new ItemKeyProviderCountPack(pack.ItemKey, count * pack.Count))];
        ItemBoxOpenEvent.CreateAndSend(item, count, contents);
        return contents;
    }

    void ShowGain()
    {
        // A box may be empty, and then there is no animation to wait for.
        if (GivenItems.FirstOrDefault() is { } first)
            switch (_giveAnimationType)
            {
                case ItemGiveAnimationType.FlyingItems:
                    FlyingCollect(GivenItems);
                    // Skips the stop below, because the flights start from this actor's transform
                    // and report back to it.
                    return;
                case ItemGiveAnimationType.ObtainedItemPanel:
                    _obtainedPanelEvent.Enqueue(new(GivenItems, this, ItemObtainShowRequest.RewardHeader));
                    break;
                // Shows only the first pack. Without an overlay service the case does not match,
                // and the actor just stops.
                case ItemGiveAnimationType.GainedItemOverlay when GlobalServices.TryGetService<IBlastrixOverlayUIItemAnimation>(
                    out var overlay):
                    overlay.PlayItemGainedAnimation(first.ItemKey, first.Count, null);
                    break;
            }
        StopIfNot();
    }

    void FlyingCollect(ItemKeyProviderCountPackArray givenItems)
    {
        // On the later maps, a reward can contain thousands of coins.
        const int MaxIcons = 12;
        // Set in full before the first spawn. If it were raised inside the loop, a flight that
        // ended early could bring it to 0 and stop the actor while other packs are still to come.
        _flyingCount = givenItems.Count();
        // Each pack gets its own request and thus its own OnEnded. The number of icons grows with
        // the pack: 3 items give 1 icon, 20 items give 5 to 6, and from 55 items on it stays at
        // 12.
        foreach (var pack in givenItems)
            GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
            {
                MovementArgs = new()
                {
                    SpawnTransform = MovementTransform, InitialDelay = FlightDelay, OnEnded = OnFlyingEnded,
                    SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
                },
                ItemFlowArgs = new()
                {
                    GivenItems = [pack], SpawnPositionRandomnessForAxises = new(IconScatter),
                    SpawnCountRange = new(Math.Min(pack.Count / 5 + 1, MaxIcons), Math.Min(pack.Count / 4 + 1, MaxIcons)),
                },
            });
    }

    void OnFlyingEnded()
    {
        if (--_flyingCount == 0) StopIfNot();
    }
}
