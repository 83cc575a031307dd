/*
 * Gives platform states a shared view of one platform through its item key. Ownership follows the
 * item's count in the default inventory, and the base is the platform whose key is held in a
 * shared variable.
 */
namespace Blastrix;

/// <summary>Base class for a platform's states. It tracks whether the platform is owned, and whether it is the base.</summary>
public abstract class State_RebasePlatformBase : ItemKeyOwnerBaseState
{
    [Authored, Resolved] protected DSVarGetter<string> _selectedPlatform = new();
    bool _isPlatformPurchased;

    /// <summary>
    /// The key may sit on the actor itself or on one of its users, which lets states on a module
    /// find their platform.
    /// </summary>
    protected State_RebasePlatformBase() => _itemKeyDataset = new(DataSetInstallType.Single, DataSetAddressType.ContextOrUsers);

    public event Action<bool>? onIsPlatformPurchasedChanged;

    public bool IsSelectedPlatform => _selectedPlatform.Value == PlatformKey.Key;

    public bool IsPlatformPurchased
    {
        get => _isPlatformPurchased;
        private set
        {
            // Listeners hear only real changes: going from one item to two raises nothing.
            if (_isPlatformPurchased == value) return;
            _isPlatformPurchased = value;
            onIsPlatformPurchasedChanged?.Invoke(value);
        }
    }

    /// <summary>The item of the platform's section.</summary>
    protected ItemKeyProvider PlatformKey => _itemKeyDataset.Value;
    protected override bool RegisterCountChange => true;

    /// <summary>
    /// Reads the count once for the key, and the method below keeps it up to date.
    /// </summary>
    protected override void Evaluate(ItemKeyProvider? itemKey) => IsPlatformPurchased = PlatformKey.GetCountInDefaultInventory() > 0;
    protected override void OnItemCountChangeClean(int newCount) => IsPlatformPurchased = newCount > 0;

    /// <summary>
    /// Also deselects the previous base, since its key no longer matches.
    /// </summary>
    protected void SelectAsBase() => _selectedPlatform.Value = PlatformKey.Key;
}
