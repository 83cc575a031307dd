namespace Blastrix;

/// <summary>Base class for a platform's states. It tracks whether the platform is owned, and whether it is the base.</summary>
public abstract class State_RebasePlatformBase : ItemKeyOwnerBaseState
{
    [Authored, Resolved] protected DSVarGetter<string> _selectedPlatform = new();
    bool _isPlatformPurchased;

    protected State_RebasePlatformBase() => _itemKeyDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);

    public event Action<bool>? onIsPlatformPurchasedChanged;

    public bool IsSelectedPlatform => _selectedPlatform.Value == PlatformKey.Key;

    public bool IsPlatformPurchased
    {
        get => _isPlatformPurchased;
        private set
        {
            if (_isPlatformPurchased == value) return;
            _isPlatformPurchased = value;
            onIsPlatformPurchasedChanged?.Invoke(value);
        }
    }

    /// <summary>The item of the platform's section.</summary>
    protected ItemKeyProvider PlatformKey => _itemKeyDataset.Value;
    protected override bool RegisterCountChange => true;

    protected override void Evaluate(ItemKeyProvider? itemKey) => IsPlatformPurchased = PlatformKey.GetCountInDefaultInventory() > 0;
    protected override void OnItemCountChangeClean(int newCount) => IsPlatformPurchased = newCount > 0;

    protected void SelectAsBase() => _selectedPlatform.Value = PlatformKey.Key;
}

/// <summary>Runs one state while the platform is the base, and another while it is not.</summary>
public class SM_PlatformSelected : BranchMonoStateComponent
{
    [Authored] StateField _selected = new();
    [Authored] StateField _notSelected = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _platformItemKey = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);
    [Authored, Resolved] DSVarGetter<string> _selectedPlatform = new();

    protected override IActorState InitialState => (_selectedPlatform.Value == _platformItemKey.Value.Key ? _selected : _notSelected).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _selected.InitializeIfNeedsInitialize(pool);
        _notSelected.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _selectedPlatform.onValueChanged += OnSelectedBaseChanged;
        UntilExit(() => _selectedPlatform.onValueChanged -= OnSelectedBaseChanged);
    }

    // An earlier listener may have destroyed the visuals, which exits this state.
    void OnSelectedBaseChanged(IDataSetContext? context, string old, string selected)
    {
        if (IsRunning) SwitchStateIfNotEntered(InitialState);
    }
}
