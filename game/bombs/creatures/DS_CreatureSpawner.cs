namespace Blastrix;

/// <summary>The creatures that a bomb has released.</summary>
public class DS_CreatureSpawner : DataSet
{
    public SignalingList<IActor, Actor> SpawnedCreatures = new();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SpawnedCreatures.InitializeIfNot();
    }

    /// <summary>Stops all creatures, and removes the bombs that they have placed.</summary>
    public void ClearCreatures()
    {
        foreach (var creature in LivingCreatures())
        {
            SpawnedCreatures.Remove(creature); // one by one, because clearing the list raises no events for its items
            Discard(creature.GetDataSet<DS_BlastrixCreature>().PlacedUnExplodedBombs);
            creature.StopIfNot();
        }
        SpawnedCreatures.Clear();
    }

    /// <summary>Unsubscribes a listener from the end of every creature's life.</summary>
    public void RemoveAction(Action<IActor> action)
    {
        foreach (var creature in LivingCreatures()) creature.GetDataSet<DS_BlastrixCreature>().OnCreatureLifeEnded -= action;
    }

    /// <summary>Returns placed bombs to their pool, whether or not they have begun, and clears the list.</summary>
    internal static void Discard(List<IActor> bombs)
    {
        foreach (var bomb in bombs)
        {
            if (!bomb.IsAlive() || bomb.IsBeingDestroyed) continue;
            if (bomb.IsRunning) bomb.StopIfNot();
            else bomb.sceneObject.GetComponent<IGOPoolMember>()!.ReturnToPool();
        }
        bombs.Clear();
    }

    // When the level ends, creatures may be destroyed before their bomb.
    List<IActor> LivingCreatures() => [.. SpawnedCreatures.Where(creature => creature.IsAlive() && !creature.IsBeingDestroyed)];
}

public class MNF_CreatureSpawner : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CreatureSpawner> _spawnedCreaturesDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _spawnedCreaturesDataset.InstallField(actor);
}
