namespace Blastrix;

/// <summary>Which skin a unit wears: the live body that hangs on it.</summary>
public class DS_BlastrixSkinOwner : DataSet
{
    /// <summary>Skins hang below it.</summary>
    public SceneObject? ShellSceneObject;
    [Authored] Actor? _preexistingSkinInstance;
    /// <summary>A new skin is about to begin.</summary>
    [RunTime] public Action<IActor>? onBeforeNewSkinInstanceBegin;
    IActor? _activeSkinInstance;

    /// <summary>The old skin and the new one.</summary>
    public event Action<IActor?, IActor?>? onActiveShellSkinChanged;

    public IActor? ActiveSkinInstance
    {
        get => _activeSkinInstance;
        set
        {
            var old = _activeSkinInstance;
            _activeSkinInstance = value;
            if (!ReferenceEquals(old, value)) onActiveShellSkinChanged?.Invoke(old, value);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (_preexistingSkinInstance.IsAlive()) ActiveSkinInstance = _preexistingSkinInstance;
    }
}

/// <summary>Gives the unit room for its skin and its launchers.</summary>
public class MNF_BlastrixSkinOwner : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixSkinOwner> _playerShellDataset = new();
    [Authored] DSInstaller<DS_BlastrixUsablesController> _shellSlotsDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playerShellDataset.InstallField(actor);
        _shellSlotsDataset.InstallField(actor);
    }
}

/// <summary>How far the parts of a skin stand out.</summary>
public enum ShellVisualPartsStatus { SnappedToMax = 0, SnappedToMin = 1, Dynamic = 2, SnappedToMiddle = 3 }

/// <summary>The body of a unit. In a run its parts feel for the rock; whoever animates the unit snaps them to a fixed distance.</summary>
public class DS_BlastrixSkin : DataSet
{
    public class BlastrixModelPart
    {
        /// <summary>What glows when a bomb heats the unit.</summary>
        public BlastrixVisualPart[] VisualParts = [];
    }

    public BlastrixModelPart[] ShellVisualParts = [];
    [Authored] ShellVisualPartsStatus _status;

    /// <summary>The skin, the old status and the new one.</summary>
    public event Action<IActor, ShellVisualPartsStatus, ShellVisualPartsStatus>? onStatusChanged;

    public ShellVisualPartsStatus Status { get => _status; set => Change(ref _status, value, onStatusChanged); }

    /// <summary>The unit is drawn upright over its rolling body. While anybody is listed here, it is drawn as it is turned.</summary>
    public HashSet<object> TurnRequesters { get; } = [];

    /// <summary>Lets the requester turn the unit visibly, starting from upright so that the picture does not jump.</summary>
    public void BeginTurning(object requester, Body body)
    {
        TurnRequesters.Add(requester);
        (body.Rotation, body.AngularVelocity) = (0, 0);
        Actor!.MovementTransform.LocalRotation = Quaternion.Identity;
    }

    public void EndTurning(object requester) => TurnRequesters.Remove(requester);
}

public class MNF_BlastrixSkin : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixSkin> _shellVisualParts = new();

    public override void OnInstallManifestData(IActor? actor) => _shellVisualParts.InstallField(actor);
}
