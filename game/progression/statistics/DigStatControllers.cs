namespace Blastrix;

/// <summary>Counts the bombs that the player's unit uses, except those of abilities.</summary>
public class StatController_BombUsage : StatControllerBase
{
    [Authored] EventField<BlastrixUseBombRequestArgs> _onAnyBlastrixUsedBomb = new();
    [Authored] GenericKey _playerKey;
    [Authored] GenericKey _skillGK;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_onAnyBlastrixUsedBomb, OnAnyBlastrixUsedBomb);
    }

    void OnAnyBlastrixUsedBomb(EventArgs _, BlastrixUseBombRequestArgs use)
    {
        if (use is not { Requester: { } requester, UsingBlastrix: { } unit, UsedBombItemKeyProvider: { } bomb }) return;
        if (requester.ContainsTag(_skillGK.ID) || !unit.ContainsTag(_playerKey.ID)) return;

        Count<IBombUsageStat, ItemKeyProvider>(bomb, ApplyToStandart);
        if (bomb != BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset?.DefaultBomb) Count<IBombUsageStat, int>(PriceOf(bomb), ApplyToSpecial);
    }

    static int PriceOf(ItemKeyProvider bomb) =>
        bomb.TryGetDataSet<BuyAbleItemDataset>(out var buyable) ? buyable.GetBuyCostPack(0).FirstOrDefault()?.Count ?? 0 : 0;

    static void ApplyToStandart(IBombUsageStat pack, ItemKeyProvider bomb)
    {
        pack.UsedBombCount++;
        Add(pack.UsedBombDictionary ??= [], bomb.MinimizedKey);
    }

    static void ApplyToSpecial(IBombUsageStat pack, int price)
    {
        pack.UsedSpecialBombCount++;
        pack.UsedSpecialBombValue = Sum(pack.UsedSpecialBombValue, price);
    }
}

/// <summary>Counts the ore that fits into the cargo, and its value.</summary>
public class StatController_MineResource : StatControllerBase
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _inGameResourceCollectPass = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_inGameResourceCollectPass, OnMineCollected);
    }

    void OnMineCollected(EventArgs _, TerrainSpawnedItemCollectArgs ore)
    {
        var price = ore.CollectedItemKey.TryGetDataSet<SellAbleItemDataset>(out var sale) && sale.GivenItems is [var pay, ..]
            ? pay.Count : 0;
        Count<IMineCollectStat, Ore>(new(ore.CollectedItemKey.MinimizedKey, ore.Count, price), ApplyToStandart);
    }

    static void ApplyToStandart(IMineCollectStat pack, Ore ore)
    {
        pack.CollectedMineCount += ore.Count;
        pack.CollectedMineValue = Sum(pack.CollectedMineValue, (long)ore.Count * ore.Price);
        Add(pack.CollectedMines ??= [], ore.Key, ore.Count);
    }

    readonly record struct Ore(string Key, int Count, int Price);
}

public class StatController_TerrainDestruction : StatControllerBase
{
    [Authored] EventField<TerrainDestruction> _terrainDestruction = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_terrainDestruction, OnTerrainDeformed);
    }

    void OnTerrainDeformed(EventArgs _, TerrainDestruction cut) => Count<IDeformationStat, float>(cut.Destruction, ApplyToStandart);
    static void ApplyToStandart(IDeformationStat pack, float amount) => pack.DeformedTerrain += amount;
}

/// <summary>
/// Records the run's deepest point on the way home. If a journey ended the run, it is recorded on arrival, and if the game was closed, at
/// the next start.
/// </summary>
public class StatController_MaxDepth : StatControllerBase
{
    [Authored] AsyncEventField _rebaseRequested = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _rebaseRequested.TryRegisterEvent(null, OnRebaseRequested, PreBaseDelegationPriorities.Stats, null);
        UntilDestroyed(() => _rebaseRequested.TryUnregisterEvent(null));
        RecordOpenRuns(null, null);
        var maps = DS_MapLoad.GlobalSingle;
        maps.onActiveMapChanged += RecordOpenRuns;
        UntilDestroyed(() => maps.onActiveMapChanged -= RecordOpenRuns);
    }

    void RecordOpenRuns(ItemKeyProvider? left, ItemKeyProvider? entered)
    {
        foreach (var map in GlobalDataSets.GetDataSet<DS_MapStatPersistent>().MapStat.Values)
        {
            ApplyToStandart(map, map.DepthOfOpenRun);
            ApplyToStandart(_playerStatsPersistent, map.DepthOfOpenRun);
            map.DepthOfOpenRun = 0;
        }
    }

    void OnRebaseRequested(IEventContext? context)
    {
        Count<IMaxDepthStat, float>(DS_PlayerLogic.GlobalSingle.MaxDepthInLastRun, ApplyToStandart);
        if (ActiveMapStat is { } map) map.DepthOfOpenRun = 0;
        _rebaseRequested.FinishOperation();
    }

    static void ApplyToStandart(IMaxDepthStat pack, float depth) => pack.MaxDepth = Math.Max(pack.MaxDepth, depth);
}

/// <summary>Counts kills and completed attack zones.</summary>
public class StatController_Enemy : StatControllerBase
{
    [Authored] EventField<EnemyKilledArgs> _enemyKilledEvent = new();
    [Authored] EventField<IActor> _attackZoneCompletedEvent = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_enemyKilledEvent, OnEnemyKilled);
        Listen(_attackZoneCompletedEvent, OnZoneCompleted);
    }

    void OnEnemyKilled(EventArgs _, EnemyKilledArgs kill) => Count<IEnemyStat, EnemyKilledArgs>(kill, ApplyEnemyKilled);
    void OnZoneCompleted(EventArgs _, IActor zone) => Count<IEnemyStat, string>($"{zone.CategoryID}_{zone.ActorID}", ApplyZoneCompleted);

    static void ApplyEnemyKilled(IEnemyStat pack, EnemyKilledArgs kill)
    {
        pack.KilledEnemiesCount++;
        Add(pack.KilledEnemiesByType, kill.KilledEnemyID);
        if (kill.KillingActor?.ActorID is { } tool) Add(pack.KillingToolByType, tool);
    }

    static void ApplyZoneCompleted(IEnemyStat pack, string zone)
    {
        pack.CompletedAttackZonesCount++;
        Add(pack.CompletedAttackZonesByType, zone);
    }
}

/// <summary>Does nothing, because mini games have no statistics.</summary>
public class StatController_MiniGameCompleted : StatControllerBase;
