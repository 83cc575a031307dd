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

/// <summary>The kinds of damage that the unit's armour absorbs.</summary>
public class ShellDamageHandlerDataset : DataSet
{
    public GenericKey[] ArmorAbsorbedDamages = [];
}

/// <summary>Gives the unit room for its skin and its launchers.</summary>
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
