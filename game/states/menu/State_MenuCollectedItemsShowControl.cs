namespace Blastrix;

/// <summary>
/// Shows the items gained since the last time on cards, from which they fly to their places in the menu. Upgrades are blocked until the
/// first ones have landed. Waits for a moment without panels, and ends if the player opens one, clicks, or presses a key.
/// </summary>
public class State_MenuCollectedItemsShowControl : MonoStateComponent
{
    const int MaxIcons = 20;
    const float FirstDelay = 1, DelayBetweenKinds = 0.1f;
    /// <summary>The buttons of the base start after this state, and may begin an announcement.</summary>
    const int FramesBeforeCheck = 3;

    [Authored, Resolved] DSGetter<DS_BlastrixUpgradeLogic> _upgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] Transform _spawnPoint;
    /// <summary>Pooled.</summary>
    [Authored] BombStoreSlideCardActor _card;
    readonly List<(BombStoreSlideCardActor Card, Routine Flight)> _shown = [];
    HiddenUnderPanels _page = null!;
    bool _blocked;

    bool IsPageInView => _spawnPoint.sceneObject.IsActive && !_page.IsCovered && _menuPanel.Required.MenuRunningTutorials.Count == 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        _page = _spawnPoint.GetComponentInParent<HiddenUnderPanels>()!;
        if (GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed) StartRoutine(ShowGains());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Clear();
    }

    void Clear()
    {
        Unblock();
        foreach (var (card, flight) in _shown)
        {
            StopRoutine(flight);
            if (card.IsAlive()) card.StopIfNot();
        }
        _shown.Clear();
    }

    /// <summary>Runs as long as the base is open, because boxes can also be opened there.</summary>
    IEnumerator ShowGains()
    {
        for (var i = 0; i < FramesBeforeCheck; i++) yield return Wait.Frame;

        var requests = DS_MenuCollectedItemShowRequest.GlobalSingle.ShowRequests;
        while (true)
        {
            while (requests.Count == 0 || !IsPageInView) yield return Wait.Frame;

            // Some gains have had to wait for several runs. Those that the player has spent since then are not shown.
            var gains = requests.Select(gain => (Item: gain.Key, Count: Math.Min(gain.Value, DefaultPlayerInventory.GetItemCount(gain.Key))))
                .Where(gain => gain.Count > 0).ToArray();
            requests.Clear();
            if (gains.Length == 0) continue;

            var begun = Clock.RealNow;
            _blocked = true;
            _upgradeLogic.Required.BlockingList.Add(this);
            foreach (var (index, (item, count)) in gains.Index())
            {
                var card = Present(item, count);
                _shown.Add((card, Fly(item, Math.Min(count, MaxIcons), FirstDelay + DelayBetweenKinds * index, card)));
            }
            while (requests.Count == 0 && IsPageInView && Pointers.KeyPressedAt <= begun && !Mouse.WasPressed()) yield return Wait.Frame;
            Clear();
        }
    }

    BombStoreSlideCardActor Present(ItemKeyProvider item, int count)
    {
        var card = DefaultPoolProvider.GetGOPool()!.Retrieve(_card.sceneObject, _spawnPoint)!.GetComponent<BombStoreSlideCardActor>()!;
        card.InitializeIfNot();
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = item;
        card.GivenCount = count;
        card.BeginIfNot();
        return card;
    }

    Routine Fly(ItemKeyProvider item, int count, float delay, BombStoreSlideCardActor card) =>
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
                    card.FadeOut();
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

    readonly HashSet<string> _cardKeys = [];
    IInventory _inventory = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var bomb in DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values)
        {
            if (!bomb.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade) || !upgrade.IsCostIndexValid(0)) continue;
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
        if (now > old && HInventoryExtensions.TryGetItemKeyProviderFromItemKey(itemKey, out var card))
            DS_MenuCollectedItemShowRequest.GlobalSingle.Add(card, now - old);
    }
}
