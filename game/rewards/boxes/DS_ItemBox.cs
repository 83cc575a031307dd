namespace Blastrix;

public enum ChestLockType
{
    None = 0,
    /// <summary>Each opening uses up one key item.</summary>
    KeyItem = 1,
    /// <summary>Each copy opens some time after it reached the inventory.</summary>
    Timed = 2,
}

/// <summary>Makes an item a box. Subclasses draw its contents.</summary>
public abstract class DS_ItemBox : DataSet
{
    public ChestLockType LockType;
    /// <summary>Opens a box without a lock as soon as it is collected in a run.</summary>
    public bool AutoUnlockInGame;
    public ItemKeyProvider? KeyItemLock;
    public float TimedLockDurationInHours;
    /// <summary>Copies above <see cref="StackLimitCount"/> are queued for discard when they arrive.</summary>
    public bool IsLimitedStackCount;
    public int StackLimitCount;
    /// <summary>Owning this product lifts the stack limit.</summary>
    public ItemKeyProvider? UnlimitedStackIAPKey;
    public SceneObject? ChestDisplayBlueprint;
    public float ValuePercentageForDisplay;

    /// <summary>The item that an opening uses up; null if the box has no such lock.</summary>
    public ItemKeyProvider? RequiredKey => LockType == ChestLockType.KeyItem ? KeyItemLock : null;

    /// <summary>Draws the contents of one opening into a new list.</summary>
    public abstract List<ItemKeyProviderCountPack> GetGivenItemPack();
    public abstract bool CanGiveAnyItem();

    public bool IsUnlimitedStack(IInventory inventory) =>
        !IsLimitedStackCount || UnlimitedStackIAPKey is { } product && inventory.GetItemCount(product) > 0;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<DS_ItemBox>(context);
    }
}

/// <summary>The item of a box of kind <typeparamref name="T"/>.</summary>
public abstract class SOContext_ItemBox<T> : ItemKeyProviderDataSetContext where T : DS_ItemBox, new()
{
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<StringVar> _itemName = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<T> _givenItems = new();

    public override IDataSetInstaller[] GetInstallers() => [_givenItems, _obtainedItem, IconGetter, _itemName, _collected];
}

/// <summary>Tells statistics and analytics that boxes were opened. Creating it raises <see cref="OnItemBoxOpened"/>.</summary>
public class ItemBoxOpenEvent
{
    static ItemBoxOpenEvent() => Statics.OnReset(() => OnItemBoxOpened = null);

    public ItemBoxOpenEvent(ItemKeyProvider itemBoxKey, int openCount, List<ItemKeyProviderCountPack> givenItems)
    {
        (ItemBoxKey, OpenCount, GivenItems) = (itemBoxKey, openCount, givenItems);
        OnItemBoxOpened?.Invoke(this);
    }

    public static event Action<ItemBoxOpenEvent>? OnItemBoxOpened;

    public ItemKeyProvider ItemBoxKey { get; }
    public int OpenCount { get; }
    public List<ItemKeyProviderCountPack> GivenItems { get; }

    public static ItemBoxOpenEvent CreateAndSend(ItemKeyProvider itemBoxKey, int openCount, ItemKeyProviderCountPackArray givenItems) =>
        new(itemBoxKey, openCount, [.. givenItems]);

    /// <summary>Keeps the caller's list, without a copy.</summary>
    public static ItemBoxOpenEvent CreateAndSend(ItemKeyProvider itemBoxKey, int openCount, List<ItemKeyProviderCountPack> givenItems) =>
        new(itemBoxKey, openCount, givenItems);
}
