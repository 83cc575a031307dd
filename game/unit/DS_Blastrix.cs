namespace Blastrix;

/// <summary>
/// The core of a unit that drops bombs, the player's or another: which bombs it carries, which one it fires next, which one
/// is alive, and what keeps it from firing.
/// </summary>
public class DS_Blastrix : DataSet
{
    /// <summary>How far ahead of a moving unit its bomb appears, along each axis.</summary>
    public Vector2 MovementOffset;
    /// <summary>Seconds from the end of one bomb to the next use; an item can add to it.</summary>
    public float ExplodeCooldown = 0.1f;
    /// <summary>The bombs to switch between. The first one is the default bomb.</summary>
    public SignalingList<ItemKeyProvider, ItemKeyProvider> SelectedBombKeys = new();
    /// <summary>While anyone stands here, the unit doesn't fire.</summary>
    public SignalingList<IActor, Actor> ExplosionBlockers = new();
    /// <summary>The scenes that hold or shelter the unit. While there are any, nothing hurts it; see <see cref="UnitHold"/>.</summary>
    public HashSet<IActor> Holders { get; } = [];
    [Authored] ItemKeyProvider? _selectedBombKey;
    [Authored] ItemKeyProvider? _defaultBombProvider;
    Actor? _activeUsableInstance;
    double _lastUsableItemUseTime;
    Transform _movementTransform = null!;
    DS_BlastrixUsageModificationZones? _modificationZones;

    /// <summary>Raised after each use of a bomb.</summary>
    public Action<BlastrixUseBombRequestArgs>? onBlastrixUsedUsableItem;
    public Action<IActor>? onBlastrixSpawnedUsableItem;

    public event Action<IDataSetContext?, ItemKeyProvider?, ItemKeyProvider?>? onSelectedBombKeyChanged;
    /// <summary>The old provider and the new one, not their bombs.</summary>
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

    /// <summary>Runs down while no bomb is alive.</summary>
    public float RemainingCooldown { get; set; }

    /// <summary>What the unit fires now; of its launchers only the one for this item is active.</summary>
    public ItemKeyProvider? SelectedBombKey { get => _selectedBombKey; set => Change(ref _selectedBombKey, value, onSelectedBombKeyChanged); }

    /// <summary>The bomb that is alive; the next one has to wait for its end.</summary>
    public Actor? ActiveUsableInstance { get => _activeUsableInstance; set => Change(ref _activeUsableInstance, value, onActiveUsableInstanceChanged); }

    public ItemKeyProvider? DefaultBomb { get; private set; }

    /// <summary>The item that supplies the default bomb. Another one puts its bomb in the first place of the selection.</summary>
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

    public DS_BlastrixUsageModificationZones ModificationZones => _modificationZones ??= GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>();

    /// <summary>Selects the bomb if it may be used where the unit is.</summary>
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

/// <summary>Makes an actor a unit that drops bombs: its data, its body, and an inventory, which for the player's is the player's own.</summary>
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
