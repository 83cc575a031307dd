namespace Blastrix;

/// <summary>
/// The core data of any unit that drops bombs: the bombs it carries, the selected one, the active one, and what prevents it from firing.
/// </summary>
public class DS_Blastrix : DataSet
{
    /// <summary>How far in front of a moving unit its bomb appears, on each axis.</summary>
    public Vector2 MovementOffset;
    /// <summary>Seconds between the end of a bomb and the next use. An item can add to it.</summary>
    public float ExplodeCooldown = 0.1f;
    /// <summary>The bombs that can be selected. The first one is the default bomb.</summary>
    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombKeys = new();
    /// <summary>The unit cannot fire while this list has entries.</summary>
    public SignalingList<IActor, Actor> ExplosionBlockers = new();
    /// <summary>The cut-scenes that hold or protect the unit. It takes no damage while there are any; see <see cref="UnitHold"/>.</summary>
    public HashSet<IActor> Holders { get; } = [];
    [Authored] ItemKeyProvider? _selectedBombKey;
    [Authored] ItemKeyProvider? _defaultBombProvider;
    Actor? _activeUsableInstance;
    double _lastUsableItemUseTime;
    Transform _movementTransform = null!;
    DS_BlastrixUsageModificationZones? _modificationZones;

    /// <summary>Called after each use of a bomb.</summary>
    public Action<BlastrixUseBombRequestArgs>? onBlastrixUsedUsableItem;
    public Action<IActor>? onBlastrixSpawnedUsableItem;

    public event Action<IDataSetContext?, ItemKeyProvider?, ItemKeyProvider?>? onSelectedBombKeyChanged;
    /// <summary>Arguments: context, old provider, new provider (not their bombs).</summary>
    public event Action<IDataSetContext?, ItemKeyProvider?, ItemKeyProvider?>? onDefaultBombProviderKeyChanged;
    public event Action<IDataSetContext?, Actor?, Actor?>? onActiveUsableInstanceChanged;

    /// <summary>In seconds of game time.</summary>
    public double PreviousUsableItemUseTime { get; private set; }

    public double LastUsableItemUseTime
    {
        get => _lastUsableItemUseTime;
        set
        {
            if (value != _lastUsableItemUseTime) PreviousUsableItemUseTime = _lastUsableItemUseTime;
            _lastUsableItemUseTime = value;
        }
    }

    /// <summary>Decreases while no bomb is active.</summary>
    public float RemainingCooldown { get; set; }

    /// <summary>The selected bomb. Of the unit's launchers, only the one for this bomb is active.</summary>
    public ItemKeyProvider? SelectedBombKey
    {
        get => _selectedBombKey;
        set => Change(ref _selectedBombKey, value, onSelectedBombKeyChanged);
    }

    /// <summary>The active bomb. The next one has to wait until it has ended.</summary>
    public Actor? ActiveUsableInstance
    {
        get => _activeUsableInstance;
        set => Change(ref _activeUsableInstance, value, onActiveUsableInstanceChanged);
    }

    public ItemKeyProvider? DefaultBomb { get; private set; }

    /// <summary>The item that provides the default bomb. Changing it replaces the first selectable bomb.</summary>
    [DisallowNull]
    public ItemKeyProvider? DefaultBombProvider
    {
        get => _defaultBombProvider;
        set
        {
            if (_defaultBombProvider == value) return;
            DefaultBomb = BombOf(value);
            var old = _defaultBombProvider;
            _defaultBombProvider = value;
            if (SelectedBombKeys.Count > 0) SelectedBombKeys[0] = DefaultBomb;
            else SelectedBombKeys.Add(DefaultBomb);
            onDefaultBombProviderKeyChanged?.Invoke(Context, old, value);
        }
    }

    public DS_BlastrixUsageModificationZones ModificationZones =>
        _modificationZones ??= GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>();

    /// <summary>Selects the bomb if it can be used at the unit's position.</summary>
    public bool TrySetSelectedBombKey(ItemKeyProvider? bombKey)
    {
        if (!ModificationZones.IsCapableOfUsing(_movementTransform.Position.XY(), bombKey)) return false;
        SelectedBombKey = bombKey;
        return true;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (_defaultBombProvider.IsAlive()) DefaultBomb = BombOf(_defaultBombProvider);
        SelectedBombKeys.IsUnique = ExplosionBlockers.IsUnique = true;
        SelectedBombKeys.InitializeIfNot();
        ExplosionBlockers.InitializeIfNot();
        _movementTransform = Actor!.MovementTransform;
    }

    static ItemKeyProvider BombOf(ItemKeyProvider provider) => provider.GetDataSet<DS_DefaultBombProvider>().UsedBombKey;
}

/// <summary>
/// Makes an actor a unit that drops bombs: installs its data, body and inventory. The player's unit uses the player's own inventory.
/// </summary>
public class MNF_Blastrix : MBDataSetManifest
{
    [Authored] DSInstaller<BasePhysicsDataSet> _physicsDataset = new();
    [Authored] DSInstaller<BasePhysicsStatsDataset> _physicsStatsDataset = new();
    [Authored] DSInstaller<DS_Blastrix> _playerExplosionDataset = new();
    [Authored] bool _bindInventoryFromGlobal;
    [Authored] DSInstaller<InventoryData> _inventory = new();
    [Authored] DSInstaller<DS_CloneInventory> _cloneInventory = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _physicsDataset.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor)
    {
        _physicsDataset.InstallField(actor);
        _physicsStatsDataset.InstallField(actor);
        _playerExplosionDataset.InstallField(actor);
        if (_bindInventoryFromGlobal)
        {
            _cloneInventory.DataSet!.OriginalInventory = GlobalDataSets.GetDataSet<InventoryData>();
            _cloneInventory.InstallField(actor);
        }
        else _inventory.InstallField(actor);
    }
}
