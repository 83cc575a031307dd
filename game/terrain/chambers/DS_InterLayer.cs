namespace Blastrix;

/// <summary>A chamber between two layers of a map: who is inside, and who keeps it locked.</summary>
public class DS_InterLayer : DataSet
{
    public GenericKey DetectedActorGroupKey = null!;
    public Collider LayerCollider = null!;
    /// <summary>The chamber can be passed only while this is empty.</summary>
    public SignalingList<IActor, Actor> LockRequestingActors = new() { IsUnique = true };
    IActor? _blastrixInLayer;
    bool _isPlayerInLayer;

    /// <summary>Raised with the chamber, the old unit and the new one.</summary>
    public event Action<IActor?, IActor?, IActor?>? onBlastrixInLayerChanged;
    public event Action<IActor?, bool>? onIsPlayerInLayerChanged;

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

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        LockRequestingActors.InitializeIfNot();
    }
}

public class MNF_InterLayer : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_InterLayer> _interLayer = new();

    public override void OnInstallManifestData(IActor? actor) => _interLayer.InstallField(actor);
}
