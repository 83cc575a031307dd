namespace Blastrix;

/// <summary>Places the remaining coins of a void area in small clusters around its children.</summary>
public class ACM_VoidAreaCoinPlacer : ActorBehaviour
{
    /// <summary>For a child with this name, its own children are used instead.</summary>
    const string GroupName = "AutoPlaced";
    const int LargestCluster = 4;

    /// <summary>It must save the inventory when collected, because that also saves the number of remaining coins.</summary>
    [Authored] SceneObject _coinBlueprint;
    readonly List<IActor> _coinObjects = [];
    List<Transform>? _spawnPoints;
    DS_VoidAreaPersistent _voidAreaPersistent = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _voidAreaPersistent = Actor.GetDataSet<DS_VoidAreaPersistent>();
        // Only once: afterwards, the coins are children too.
        _spawnPoints ??= [.. transform.Children.SelectMany(child => child.name == GroupName ? child.Children.ToArray() : [child])];
        if (_voidAreaPersistent.RemainingCoinCount <= 0) return;
        if (_spawnPoints.Count == 0) Log.Error("No spawn point found for coin placement.", this);
        else StartRoutine(SpawnCoins(_spawnPoints));
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
        foreach (var coin in _coinObjects.Where(coin => coin.IsAlive()))
        {
            Guard.Run(coin.StopIfNot, this);
            Objects.Destroy(coin.sceneObject);
        }
        _coinObjects.Clear();
    }

    IEnumerator SpawnCoins(List<Transform> points)
    {
        yield return Wait.Frame;
        points.Shuffle();
        for (int remaining = _voidAreaPersistent.RemainingCoinCount, index = 1; remaining > 0; index++)
        {
            var count = Math.Min(Chance.Range(1, LargestCluster + 1), remaining);
            remaining -= count;
            for (var i = 0; i < count; i++)
                Spawn(points[index % points.Count].Position + new Vector3(Chance.Range(-1f, 1f), Chance.Range(-1f, 1f), 0));
            yield return Wait.Frame;
        }
    }

    void Spawn(Vector3 position)
    {
        var instance = Objects.Clone(_coinBlueprint, transform);
        instance.transform.Position = position;
        var coin = instance.GetComponent<IActor>()!;
        coin.InitializeIfNot();
        _coinObjects.Add(coin);
        coin.GetDataSet<ICollectableItem>().OnCollected += OnCoinCollected;
        coin.BeginIfNot();
    }

    void OnCoinCollected(ICollectableItem coin)
    {
        _coinObjects.Remove(coin.Actor);
        _voidAreaPersistent.RemainingCoinCount--;
        _voidAreaPersistent.SaveData(null);
    }
}
