namespace Blastrix;

/// <summary>The gold bags of the raid.</summary>
public class DS_RaidEvent : DataSet
{
    /// <summary>One for each placement.</summary>
    public SceneObject[] GoldBagPrefabs = [];
    /// <summary>The number of bags that each of them shows.</summary>
    public int[] BagCounts = [];
    public List<IActor> SpawnedGoldBags { get; } = [];
    /// <summary>For each spawned object, the number of its bags.</summary>
    public List<int> SpawnedCounts { get; } = [];
    public int TotalGoldBags { get; set; }

    public int TakenGoldBags
    {
        get
        {
            var taken = 0;
            for (var i = 0; i < SpawnedGoldBags.Count; i++)
                if (!SpawnedGoldBags[i].IsAlive() || SpawnedGoldBags[i] is ICollectableItem { IsCollected: true })
                    taken += SpawnedCounts[i];
            return taken;
        }
    }
}

public class MNF_RaidEvent : MBDataSetManifest
{
    [Authored] DSInstaller<DS_RaidEvent> _raidEvent = new();
    [Authored] DSInstaller<DS_TerrainSpawnedResourcePlacementCombined> _placements = new();
    /// <summary>Half the width of the ground with gold bags.</summary>
    [Authored] float _horizontalBoundWidth;

    public override void OnInstallManifestData(IActor? actor)
    {
        _placements.DataSet!.HorizontalBoundWidth = _horizontalBoundWidth;
        _raidEvent.InstallField(actor);
        _placements.InstallField(actor);
    }

    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_raidEvent];
}

/// <summary>Fills the ground with gold bags.</summary>
public class State_RaidSpawnGoldBag : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RaidEvent> _raidEvent = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcePlacementCombined> _placements = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _placements.Required.InitializeActiveList();
        var raid = _raidEvent.Required;
        foreach (var (index, (blueprint, placement)) in raid.GoldBagPrefabs.Zip(_placements.Required.ActiveResourcePlacements).Index())
            foreach (var position in placement.CalculatePositions()) Spawn(blueprint, position, raid.BagCounts.ElementAtOrDefault(index));
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var bag in _raidEvent.Required.SpawnedGoldBags)
        {
            if (!bag.IsAlive()) continue;
            bag.StopIfNot();
            Objects.Destroy(bag.sceneObject);
        }
        _raidEvent.Required.SpawnedGoldBags.Clear();
        _raidEvent.Required.SpawnedCounts.Clear();
        _raidEvent.Required.TotalGoldBags = 0;
    }

    void Spawn(SceneObject blueprint, Vector2 position, int count)
    {
        var bag = Objects.Clone(blueprint, position.XYZ(), Quaternion.Identity).GetComponent<IActor>()!;
        bag.InitializeIfNot();
        bag.BeginIfNot();
        _raidEvent.Required.SpawnedGoldBags.Add(bag);
        _raidEvent.Required.SpawnedCounts.Add(count);
        _raidEvent.Required.TotalGoldBags += count;
    }
}

/// <summary>Gives the unit a default bomb at regular intervals.</summary>
public class State_AddDefaultBombEverySecond : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrix = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    /// <summary>Bombs per second.</summary>
    [Authored] float _addFrequency = 0.5f;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(AddBombs());
        UntilExit(StopAllRoutines);
    }

    IEnumerator AddBombs()
    {
        for (var pause = Wait.Seconds(1 / _addFrequency); ;)
        {
            if (_blastrix.Required.DefaultBomb is { } bomb) _inventory.Required.AddItem(bomb, 1, saveImmediately: false);
            yield return pause;
        }
    }
}

/// <summary>
/// Ends the raid when the time is up or all gold is taken. It is won with enough gold bags, and their gold is the reward.
/// </summary>
public class State_RaidEnding : EventGameState
{
    const float EndDelay = 1;

    [Authored, Resolved] DSGetter<DS_RaidEvent> _raidEvent = DSGetter<DS_RaidEvent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_EventWinPanel> _winPanel = DSGetter<DS_EventWinPanel>.SingleGlobal();
    [Authored] float _duration;
    [Authored] int _bagsToWin;
    [Authored] Label _timeText, _bagsText;
    float _timeLeft;
    int _shownTime, _shownBags;

    protected override void OnEnter()
    {
        base.OnEnter();
        (_timeLeft, _shownTime, _shownBags) = (_duration, -1, -1);
        RegisterUpdate(UpdateMode.Update, CountDown);
    }

    void CountDown()
    {
        if (_eventMapGlobal.Required.IsDecided) return;
        _timeLeft = MathF.Max(_timeLeft - Clock.Delta, 0);
        var (raid, taken) = (_raidEvent.Required, _raidEvent.Required.TakenGoldBags);
        Show((int)MathF.Ceiling(_timeLeft), taken);
        if (_timeLeft > 0 && taken < raid.TotalGoldBags) return;

        var panel = _winPanel.Required;
        panel.RewardCount = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IInventory>().GetItemCount(panel.RewardKey);
        End(isWon: taken >= _bagsToWin, EndDelay, $"{taken} of {_bagsToWin} bags.");
    }

    void Show(int seconds, int bags)
    {
        if (seconds != _shownTime) _timeText.Text = seconds.ToString();
        if (bags != _shownBags) _bagsText.Text = $"{bags} / {_bagsToWin}";
        (_shownTime, _shownBags) = (seconds, bags);
    }
}

/// <summary>A share of the price of the player's next upgrade.</summary>
public class UpgradeShareProvider : IItemCountProvider
{
    [Authored] float _share;

    public int GetCount(ItemKeyProvider requestedItemKey) =>
        Math.Max((_share * BRIXPlayerHelper_Upgrade.MinCoinCostOfAllAttributeUpgrades).RoundToInt(), 1);
}
