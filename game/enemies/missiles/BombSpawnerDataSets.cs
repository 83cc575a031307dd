namespace Blastrix;

/// <summary>The number and timing of a spawner's missiles.</summary>
public class EnemySpawnerDataset : DataSet
{
    [Authored] int _loopCount = 5;
    [Authored] float _spawnPointDelay;
    [Authored] float _spawnLoopDelay;
    [Authored] float _initialDelay;
    /// <summary>The tag that the spawner has while it is spawning.</summary>
    public GenericKey? BusyTag;
    /// <summary>Called with each missile once it is set up.</summary>
    [RunTime] public Action<IActor>? onSpawned;

    public int LoopCount => _loopCount;
    /// <summary>Seconds between two spawn points, or two child spawners, of one loop.</summary>
    public float SpawnPointDelay => _spawnPointDelay;
    public float SpawnLoopDelay => _spawnLoopDelay;
    public float InitialDelay => _initialDelay;
    /// <summary>The number of missiles in all loops.</summary>
    public int TotalSpawnCount { get; set; }

    public void SetBusy(IActor spawner, bool isBusy)
    {
        if (BusyTag is null || spawner.HasTag(BusyTag) == isBusy) return;
        if (isBusy) spawner.AddTag(BusyTag.ID);
        else spawner.RemoveTag(BusyTag.ID);
    }
}

/// <summary>The start and target points of a spawner's missiles, in launch order.</summary>
public class TargetedBombSpawnerDataset : DataSet
{
    public struct TransformPack
    {
        /// <summary>Its up axis is the missile's initial direction.</summary>
        public Transform SpawnPoint;
        public Transform TargetPoint;
    }

    /// <summary>The maximum deviation from the target point on each axis.</summary>
    public float Bias = 0.25f;
    /// <summary>If set, each of its children is a pack, with the spawn point and the target point as its first two children.</summary>
    public Transform? TransformPacksParent;
    public List<TransformPack> TransformPacks = [];

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        if (TransformPacksParent is not null) GetPacks([.. TransformPacksParent.Children]);
    }

    protected virtual void GetPacks(Transform[] packs) =>
        TransformPacks = [.. packs.Select(pack => new TransformPack { SpawnPoint = pack.Children[0], TargetPoint = pack.Children[1] })];
}

/// <summary>Adds a third point to each pack: where its missile starts circling or stops waving.</summary>
public class DoubleTargetBombSpawnerDataset : TargetedBombSpawnerDataset
{
    public Transform[] MidPoints = [];

    protected override void GetPacks(Transform[] packs)
    {
        base.GetPacks(packs);
        MidPoints = [.. packs.Select(pack => pack.Children[2])];
    }
}

/// <summary>A spawner that consists of other spawners.</summary>
public class CombinedEnemySpawnerDataset : DataSet
{
    /// <summary>If set, the actors on its children are the spawners.</summary>
    public Transform? SpawnersParent;
    public Actor[] EnemySpawners = [];

    /// <summary>Spawners that have begun and not stopped yet.</summary>
    public List<Actor> ActiveSpawners { get; } = [];

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        if (SpawnersParent is not null)
            EnemySpawners = [.. SpawnersParent.Children.Select(child => child.GetComponent<Actor>()).OfType<Actor>()];
    }
}

public class BombSpawnerManifest : TemplateSingleDataManifest<EnemySpawnerDataset>;

public class TargetedBombSpawnerManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<TargetedBombSpawnerDataset> _targetedBombSpawner = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        if (actor is not null) _targetedBombSpawner.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _targetedBombSpawner.InstallField(actor);
}

public class DoubleTargetBombSpawnerManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DoubleTargetBombSpawnerDataset> _circlingBombSpawner = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        if (actor is not null) _circlingBombSpawner.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _circlingBombSpawner.InstallField(actor);
        _circlingBombSpawner.BindField<TargetedBombSpawnerDataset>(actor);
    }
}

public class CombinedEnemySpawnerManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<CombinedEnemySpawnerDataset> _levelEnemySpawners = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        if (actor is not null) _levelEnemySpawners.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _levelEnemySpawners.InstallField(actor);
}
