namespace Blastrix;

/// <summary>A unit's skin and its current instance.</summary>
public class DS_BlastrixSkinOwner : DataSet
{
    /// <summary>The parent of skin instances.</summary>
    public SceneObject? ShellSceneObject;
    [Authored] Actor? _preexistingSkinInstance;
    /// <summary>Called before a new skin begins.</summary>
    [RunTime] public Action<IActor>? onBeforeNewSkinInstanceBegin;
    IActor? _activeSkinInstance;

    /// <summary>Arguments: old skin, new skin.</summary>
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

/// <summary>The kinds of damage that the unit's armour absorbs.</summary>
public class ShellDamageHandlerDataset : DataSet
{
    public GenericKey[] ArmorAbsorbedDamages = [];
}

/// <summary>Lets the unit have a skin and launchers.</summary>
public class MNF_BlastrixSkinOwner : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixSkinOwner> _playerShellDataset = new();
    [Authored] DSInstaller<DS_BlastrixUsablesController> _shellSlotsDataset = new();
    [Authored] DSInstaller<ShellDamageHandlerDataset> _shellDamageHandlerDataSet = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playerShellDataset.InstallField(actor);
        _shellSlotsDataset.InstallField(actor);
        _shellDamageHandlerDataSet.InstallField(actor);
    }
}
