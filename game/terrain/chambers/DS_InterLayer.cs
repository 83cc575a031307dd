namespace Blastrix;

/// <summary>A chamber between two layers of a map: the unit inside, requests to lock or darken it, and its attack.</summary>
public class DS_InterLayer : DataSet
{
    public GenericKey DetectedActorGroupKey;
    public Collider LayerCollider;
    /// <summary>The cells above the chamber. The chamber's states do not affect them.</summary>
    public List<IActor> InterlayerCeilingCells = [];
    public GenericKey? InterlayerCeilingCellGK;
    public SignalingList<INorvaneObject, INorvaneObject> DarkenRequestingObjects = new() { IsUnique = true };
    public SpriteRenderer[] LayerDarkenSprites = [];
    /// <summary>Props are saved by their index in this list: append, never reorder.</summary>
    public BlueprintInstantiateSetup[] PropInstantiateSetups = [];
    /// <summary>The chamber is locked while this list has entries.</summary>
    public SignalingList<IActor, Actor> LockRequestingActors = new() { IsUnique = true };
    /// <summary>The attack: these actors run in sequence.</summary>
    public InterLayerRunPack[] AttackRequestingActors = [];
    IActor? _blastrixInLayer;
    bool _isPlayerInLayer, _isAttackRunning;

    /// <summary>Arguments: chamber, old unit, new unit.</summary>
    public event Action<IActor?, IActor?, IActor?>? onBlastrixInLayerChanged;
    public event Action<IActor?, bool>? onIsPlayerInLayerChanged;
    public event Action<IActor?, bool>? onIsAttackRunningChanged;

    public bool HasAttack => AttackRequestingActors is { Length: > 0 };

    public IActor? BlastrixInLayer
    {
        get => _blastrixInLayer;
        set
        {
            if (_blastrixInLayer == value) return;
            (var old, _blastrixInLayer) = (_blastrixInLayer, value);
            onBlastrixInLayerChanged?.Invoke(Actor, old, value);
            IsPlayerInLayer = value is not null;
        }
    }

    public bool IsPlayerInLayer
    {
        get => _isPlayerInLayer;
        set
        {
            if (_isPlayerInLayer == value) return;
            _isPlayerInLayer = value;
            onIsPlayerInLayerChanged?.Invoke(Actor, value);
        }
    }

    public bool IsAttackRunning
    {
        get => _isAttackRunning;
        set
        {
            if (_isAttackRunning == value) return;
            _isAttackRunning = value;
            onIsAttackRunningChanged?.Invoke(Actor, value);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        DarkenRequestingObjects.InitializeIfNot();
        LockRequestingActors.InitializeIfNot();
    }
}

/// <summary>One actor of a chamber's attack. The next one starts when this one has finished or been cancelled.</summary>
public class InterLayerRunPack
{
    [Authored] string _requestID = "ENTER_WHO_WANTS_THIS_TO_HAPPEN";
    [Authored] List<RelationKey> _usedToUserRelations = [], _userToUsedRelations = [];
    [Authored] SceneObject _sceneObject;

    public string RequestID => _requestID;
    public List<RelationKey> UsedToUserRelations => _usedToUserRelations;
    public List<RelationKey> UserToUsedRelations => _userToUsedRelations;
    public SceneObject SceneObject => _sceneObject;
}

public class MNF_InterLayer : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InterLayer> _interLayer = new();
    [Authored] DSInstaller<DS_IDActorDictionary> _propDictionary = new();
    [Authored] DSInstaller<DS_InterLayerPersistent> _interLayerPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _interLayer.InstallField(actor);
        _propDictionary.InstallField(actor);
        _interLayerPersistent.InstallField(actor);
    }
}
