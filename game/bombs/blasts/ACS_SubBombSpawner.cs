namespace Blastrix;

/// <summary>Lets a bomb throw out smaller ones.</summary>
public interface ISubBombSpawnerService
{
    /// <summary>
    /// A new bomb that belongs to this one, not yet begun. With stacked attributes it has the numbers of the next generation,
    /// otherwise those that this bomb gives to all.
    /// </summary>
    IActor SpawnSubBomb(SceneObject blueprint, Vector3 position, Quaternion rotation, bool useStackedAttributes);

    /// <summary>The same with the blueprint that the bomb names.</summary>
    IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes);
}

/// <summary>
/// Gives each generation of bombs the next numbers of its spawner's stack, and what is left of the stack to its own children.
/// All children of one bomb are alike.
/// </summary>
public class ACS_SubBombSpawner : ActorMonoService<ISubBombSpawnerService>, ISubBombSpawnerService
{
    [Authored] DSGetter<IBlastrixBombExplodeService> _explodeService = new();
    [Authored] DSGetter<DS_SubBombSpawner> _bombSpawner = new();
    [Authored] DSVarGetter<BombAttributes> _defaultBombAttributes = new();
    BombAttributes? _subBombAttribute;

    protected override ISubBombSpawnerService Service => this;
    protected override bool BeginOnActorPreBegin => true;

    public override void OnServiceBegin()
    {
        _bombSpawner.GetDataSet(Actor);
        _defaultBombAttributes.GetDataSet(Actor);
        _subBombAttribute = null;
    }

    public override void OnServiceStop() { }

    public IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes) =>
        SpawnSubBomb(_bombSpawner.Required.DefaultBombBlueprint!, position, rotation, useStackedAttributes);

    public IActor SpawnSubBomb(SceneObject blueprint, Vector3 position, Quaternion rotation, bool useStackedAttributes)
    {
        var bomb = Actor.GOPool!.Retrieve(blueprint, position, rotation)!.GetComponent<IActor>()!;
        bomb.UserActor = Actor;
        bomb.InitializeIfNot();

        bomb.GetDataSet<IVar<BombAttributes>>().Value = useStackedAttributes ? NextGeneration() : _defaultBombAttributes.Value;
        bomb.GetDataSet<DS_Bomb>().SetPressureResistanceIfHasOwnProperties(_explodeService.GetDataSet(Actor)!.GetBombProperties().PressureResistance);
        if (bomb.TryGetDataSet<DS_SubBombSpawner>(out var spawner)) spawner.SubBombAttributeStack = [.. _bombSpawner.Required.SubBombAttributeStack];
        return bomb;
    }

    BombAttributes NextGeneration()
    {
        if (_subBombAttribute is not null) return _subBombAttribute;
        if (_bombSpawner.Required.Pick() is { } next) return _subBombAttribute = next;
        Log.Info("Warning: No sub bomb attributes available in stack, using default bomb attributes. Actor: " + Actor.name, this);
        return _defaultBombAttributes.Value;
    }
}

/// <summary>A bomb that throws smaller ones, and how strong each generation of them is.</summary>
public class DS_SubBombSpawner : DataSet
{
    public SceneObject? DefaultBombBlueprint;

    public List<BombAttributes> SubBombAttributeStack { get; set; } = [];

    /// <summary>Takes the numbers of the next generation out.</summary>
    public BombAttributes? Pick()
    {
        if (SubBombAttributeStack is not [var next, ..]) return null;
        SubBombAttributeStack.RemoveAt(0);
        return next;
    }
}

public class MNF_SubBombSpawner : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_SubBombSpawner> _bombSpawnerDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _bombSpawnerDataset.InstallField(actor);
}
