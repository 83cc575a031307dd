namespace Blastrix;

/// <summary>Lets a bomb throw smaller bombs.</summary>
public interface ISubBombSpawnerService
{
    /// <summary>
    /// Returns a new bomb with this one as its user. It has not begun yet. With stacked attributes it gets those of the next generation,
    /// otherwise the same as all other sub-bombs of this kind.
    /// </summary>
    IActor SpawnSubBomb(SceneObject blueprint, Vector3 position, Quaternion rotation, bool useStackedAttributes);

    /// <summary>Uses the bomb's default sub-bomb blueprint.</summary>
    IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes);
}

/// <summary>
/// Sub-bombs can throw sub-bombs of their own. Each generation takes the first attributes off the stack and passes the rest on to its own
/// sub-bombs. All sub-bombs of one bomb get the same attributes.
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
        bomb.GetDataSet<DS_Bomb>()
            .SetPressureResistanceIfHasOwnProperties(_explodeService.GetDataSet(Actor)!.GetBombProperties().PressureResistance);
        if (bomb.TryGetDataSet<DS_SubBombSpawner>(out var spawner))
            spawner.SubBombAttributeStack = [.. _bombSpawner.Required.SubBombAttributeStack];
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

/// <summary>A bomb that throws smaller ones, and the attributes of each generation.</summary>
public class DS_SubBombSpawner : DataSet
{
    public SceneObject? DefaultBombBlueprint;

    public List<BombAttributes> SubBombAttributeStack { get; set; } = [];

    /// <summary>Removes and returns the attributes of the next generation; null if there are none left.</summary>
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
