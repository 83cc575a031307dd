namespace Blastrix;

/// <summary>The ground of a map.</summary>
public class DS_Environment : DataSet
{
    [Authored] Transform _terrainTilesParent;
    public List<Actor> TerrainTiles = [];

    public Transform TerrainTilesParent => _terrainTilesParent;

    protected override void OnConfigureEditorData(IActor actor)
    {
        base.OnConfigureEditorData(actor);
        TerrainTiles = [.. _terrainTilesParent.Children.Select(child => child.sceneObject.GetComponent<Actor>()).OfType<Actor>()];
    }
}

/// <summary>Actors by number.</summary>
public class DS_IDActorDictionary : DataSet, IEnumerable<KeyValuePair<int, Actor>>
{
    public IntegerActorDictionary Dictionary = [];

    public Actor this[int id] { get => Dictionary[id]; set => Dictionary[id] = value; }

    public void Clear() => Dictionary.Clear();
    public void Add(int id, Actor actor) => Dictionary[id] = actor;
    public bool TryAdd(int id, Actor actor) => Dictionary.TryAdd(id, actor);
    public bool Remove(int id) => Dictionary.Remove(id);
    public bool ContainsKey(int id) => Dictionary.ContainsKey(id);
    public bool TryGetValue(int id, [NotNullWhen(true)] out Actor? actor) => Dictionary.TryGetValue(id, out actor);
    public IEnumerator<KeyValuePair<int, Actor>> GetEnumerator() => Dictionary.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        foreach (var (id, actor) in Dictionary.ToArray())
        {
            if (actor.IsAlive()) continue;
            Dictionary.Remove(id);
            HDebug.Log($"Removed null actor with ID: {id} in {Actor}");
        }
    }
}

public class MNF_Environment : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Environment> _environment = new();
    [Authored] DSInstaller<DS_IDActorDictionary> _terrainTiles = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _environment.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _environment.InstallField(actor);
        _terrainTiles.InstallField(actor);
    }
}

/// <summary>Gets all tiles of the map ready; they save into the map's file.</summary>
public class State_InitializeTerrainTiles : MonoStateComponent
{
    [Authored] DSGetter<DS_IDActorDictionary> _terrainTiles = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!)
        {
            tile.CategoryID = Actor.CategoryID;
            tile.UserActor = Actor;
            tile.InitializeIfNot();
        }
        FinishIfNot();
    }
}

public class State_BeginTerrainTiles : MonoStateComponent
{
    [Authored] DSGetter<DS_IDActorDictionary> _terrainTiles = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!) tile.BeginIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var (_, tile) in _terrainTiles.GetDataSet(Actor)!) tile.StopIfNot();
    }
}

/// <summary>Stands for the ground of the map that is loaded.</summary>
public class DS_EnvironmentGlobal : DataSet<DS_EnvironmentGlobal>;

/// <summary>What the player has finished in the ground for good, on all devices.</summary>
public class DS_EnvironmentGlobalPersistent : DS_CloudDatabaseSynced<DS_EnvironmentGlobalPersistent>
{
    [CloudSyncedVariable] public StringListSyncVar CompletedAttackLayers = new();
    [CloudSyncedVariable] public StringListSyncVar CompletedRewardRooms = new();

    public event Action<string>? OnAttackLayerCompleted;

    public override string TableName => "Environment";

    public void AddCompletedAttackLayer(IActor actor) => AddCompletedAttackLayer(GetActorUniqueID(actor));

    public void AddCompletedAttackLayer(string attackID)
    {
        if (IsAttackLayerCompleted(attackID)) return;
        CompletedAttackLayers.Add(attackID);
        OnAttackLayerCompleted.InvokeSafe(attackID);
        SaveData(null);
    }

    public bool IsAttackLayerCompleted(string layerID) => CompletedAttackLayers.Contains(layerID);
    public bool IsAttackLayerCompleted(IActor actor) => IsAttackLayerCompleted(GetActorUniqueID(actor));

    public static string GetActorUniqueID(IDataSetContext context) => context.CategoryID + "_" + context.PersistenceID;
    public static string GetActorUniqueID(ItemKeyProvider mapKey, string attackName) => mapKey.GetDataSet<DS_MapItem>().ActorsCategoryID + "_" + attackName;

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        OnAttackLayerCompleted = null;
    }
}

public class SOManifest_EnvironmentGlobal : SODataSetManifest
{
    public DSInstaller<DS_EnvironmentGlobal> EnvironmentGlobal = new();
    public DSInstaller<DS_EnvironmentGlobalPersistent> EnvironmentGlobalPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers() => [EnvironmentGlobal, EnvironmentGlobalPersistent];
}

/// <summary>How the pressure of the depth takes from an attribute.</summary>
public class PressureDecrementManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<RefVar<AnimationCurve>> _pressureDecrement = new();

    public AnimationCurve AnimationCurve => _pressureDecrement.DataSet!.Value;

    public override void OnInstallManifestData(IActor? actor) => _pressureDecrement.InstallField(actor);
}

/// <summary>Pictures by number.</summary>
public class TextureIndexDataset : DataSet
{
    public IntTextureDictionary TextureIDs = [];
}

public class IntTextureDictionary : EngineSerializedDictionary<int, Texture>;

public class TextureIndexManifest : MBDataSetManifest
{
    [Authored] bool _isGlobal = true;
    [Authored, Inlined] DSInstaller<TextureIndexDataset> _textureIndex = new();

    public override void OnInstallManifestData(IActor? actor) => _textureIndex.InstallField(_isGlobal ? null : actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => _isGlobal ? [_textureIndex] : [];
}

/// <summary>Keeps the pictures of a kind of ground loaded while its object is there and the level runs.</summary>
public class RequestLoadableTextureMono : AmbrelGameModeBehaviour
{
    [Authored] ItemKeyProvider _textureOwner;
    [Authored] DSGetter<DS_LoadableTextureOwner> _loadableTexture = new(DataSetInstallType.Key, DataSetAddressType.Context);

    public DS_LoadableTextureOwner? Requested { get; private set; }

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        Request();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (GameModeStatusProvider.IsGameModeRunning) Request();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Requested?.RequestReleaseTexture(null);
        Requested = null;
    }

    void Request()
    {
        if (Requested is not null) return;
        Requested = _loadableTexture.GetDataSet(_textureOwner.GetDefaultKeeperItemContext())!;
        Requested.RequestTexture(null);
    }
}
