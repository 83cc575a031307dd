/*
 * Carries gains of upgrade cards from the inventory to the menu through one shared list,
 * DS_MenuCollectedItemShowRequest. The application behaviour listens to the counts of the card
 * items that bomb upgrades cost, and adds each increase to that list. When the menu state is
 * entered after the initial tutorial, it places a pooled card for each entry, starts a flight of
 * icons from it, and empties the list. The first flight to end, or the exit of the state, lifts
 * the block on upgrades.
 */
namespace Blastrix;

/// <summary>
/// Shows the items gained since the last time on cards, from which they fly to their places in the menu. Upgrades are blocked until the
/// first ones have landed.
/// </summary>
public class State_MenuCollectedItemsShowControl : MonoStateComponent
{
    /// <summary>
    /// Limits only the flying icons: a gain of 50 sends out 20, while the card is still given 50.
    /// </summary>
    const int MaxIcons = 20;
    const float FirstDelay = 1, DelayBetweenKinds = 0.1f;

    [Authored, Resolved] DSGetter<DS_BlastrixUpgradeLogic> _upgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] Transform _spawnPoint;
    /// <summary>Pooled.</summary>
    [Authored] BombStoreSlideCardActor _card;
    /// <summary>
    /// True while this state has an entry in BlockingList, so that it is removed once however many
    /// flights end.
    /// </summary>
    bool _blocked;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed) ShowGains();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Unblock();
    }

    void ShowGains()
    {
        var requests = DS_MenuCollectedItemShowRequest.GlobalSingle.ShowRequests;
        // While a menu tutorial is running the requests stay in the list, and a later entry into
        // the state can show them.
        if (requests.Count == 0 || _menuPanel.Required.MenuRunningTutorials.Count > 0) return;
        _blocked = true;
        _upgradeLogic.Required.BlockingList.Add(this);
        // The cards are all placed at once, but the flights start in turn: after 1 s, 1.1 s, 1.2 s
        // and so on.
        foreach (var (index, (item, count)) in requests.Index())
            Fly(item, Math.Min(count, MaxIcons), FirstDelay + DelayBetweenKinds * index, Present(item, count));
        requests.Clear();
    }

    BombStoreSlideCardActor Present(ItemKeyProvider item, int count)
    {
        var card = DefaultPoolProvider.GetGOPool()!.Retrieve(_card.sceneObject, _spawnPoint)!.GetComponent<BombStoreSlideCardActor>()!;
        card.InitializeIfNot();
        // A pooled card may have shown another item before, so its item and count are set before
        // it begins.
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        card.GivenCount = count;
        card.BeginIfNot();
        return card;
    }

    void Fly(ItemKeyProvider item, int count, float delay, BombStoreSlideCardActor card) =>
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            ItemFlowArgs = new()
            {
                GivenItems = [new(item, count)],
                SpawnCountRange = new(count, count),
                SpawnPositionRandomnessForAxises = new(75, 150),
                DestinationPositionRandomnessForAxises = new(35, 35),
                ScaleMultiplier = 1.5f,
            },
            MovementArgs = new()
            {
                SpawnTransform = card.transform,
                OnEnded = () =>
                {
                    if (card.IsAlive()) card.FadeOut();
                    Unblock();
                },
                InitialDelay = delay,
                SplineType = CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped,
                SpeedMultiplier = 0.75f,
            },
        });

    void Unblock()
    {
        if (_blocked) _upgradeLogic.Required.BlockingList.Remove(this);
        _blocked = false;
    }
}

/// <summary>Records every gain of upgrade cards, which the menu shows later.</summary>
public class SAB_BombCardMenuCollectedNotification : AmbrelApplicationBehaviour
{
    /// <summary>An upgrade costs coins first, then the bomb's cards.</summary>
    const int CardCostIndex = 1;

    /// <summary>
    /// If two bombs need the same card, it is registered once. The set also tells OnValidDestroy
    /// what to unregister.
    /// </summary>
    readonly HashSet<string> _cardKeys = [];
    IInventory _inventory = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var bomb in DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values)
        {
            if (!bomb.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade) || !upgrade.IsCostIndexValid(0)) continue;
            // A cost with coins alone has no element 1, which gives null, and the bomb is skipped.
            if (upgrade.GetUpgradeCostPacksOfGivenAlternative(0).ElementAtOrDefault(CardCostIndex)?.RequiredItemKey is not { } card)
                continue;
            if (_cardKeys.Add(card.Key)) _inventory.RegisterItemChange(card.Key, OnCountChanged);
        }
    }

    protected override void OnValidDestroy()
    {
        foreach (var key in _cardKeys) _inventory.UnregisterItemChange(key, OnCountChanged);
    }

    static void OnCountChanged(string itemKey, int old, int now)
    {
        // A rise from 3 to 8 is recorded as 5; spending cards records nothing.
        if (now > old && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var card))
            DS_MenuCollectedItemShowRequest.GlobalSingle.Add(card, now - old);
    }
}
