namespace Blastrix;

public interface ISpinEventModeSceneService
{
    /// <summary>Returns how many coins a blast would pay now.</summary>
    int GetNonCollectedCoinCount();
}

/// <summary>Counts the coins in the ground of the fair, and clears the list of won prizes for each run.</summary>
public class GMS_SpinEventModeSceneService : GameModeMonoService<ISpinEventModeSceneService>, ISpinEventModeSceneService
{
    [Authored] DSGetter<DS_TerrainSpawnedResourcePlacement> _spawnedCoins = DSGetter<DS_TerrainSpawnedResourcePlacement>.SingleGlobal();
    [Authored] DSGetter<IInventory> _spinInventory = new();

    protected override ISpinEventModeSceneService Service => this;

    public override void OnServiceBegin()
    {
        _spinInventory.GetDataSet(null);
        ClearPrizes();
        BrixGameStateEventProvider.OnReleased += ClearPrizes;
    }

    public override void OnServiceStop() => BrixGameStateEventProvider.OnReleased -= ClearPrizes;

    public int GetNonCollectedCoinCount()
    {
        var coins = _spawnedCoins.GetDataSet(null)!;
        var saved = coins.Context!.GetDataSet<MineResourcePlacementPersistentDataset>().PlacementSaveStatus;
        var buried = coins.ActiveResourcePlacements.Sum(
            placement => saved.Find(record => record.PlacementID == placement.ID) is { Healths.Length: > 0 } record
                ? record.Healths.Count(health => health > 0)
                : placement.Count);
        return KMathExtension.RoundToInt(DS_SpinEventGlobal.GlobalSingle.CollectedCoinPercentageOnTNT * buried);
    }

    void ClearPrizes() => _spinInventory.Required.RemoveAll(true);
}
