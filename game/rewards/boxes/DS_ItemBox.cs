namespace Blastrix;

public enum ChestLockType
{
    None = 0,
    /// <summary>Each opening uses a key item.</summary>
    KeyItem = 1,
    /// <summary>Each copy can be opened some time after it was received.</summary>
    Timed = 2,
}

/// <summary>Base class for items that are boxes. Subclasses choose the contents.</summary>
public abstract class DS_ItemBox : DataSet
{
    public ChestLockType LockType;
    /// <summary>If the box has no lock, open it as soon as it is collected during a run.</summary>
    public bool AutoUnlockInGame;
    public ItemKeyProvider? KeyItemLock;
    public float TimedLockDurationInHours;
    /// <summary>Copies above <see cref="StackLimitCount"/> must be discarded.</summary>
    public bool IsLimitedStackCount;
    public int StackLimitCount;
    /// <summary>If the player owns this product, there is no stack limit.</summary>
    public ItemKeyProvider? UnlimitedStackIAPKey;
    public SceneObject? ChestDisplayBlueprint;
    public float ValuePercentageForDisplay;

    /// <summary>The item that each opening uses; null if the box does not need a key.</summary>
    public ItemKeyProvider? RequiredKey => LockType == ChestLockType.KeyItem ? KeyItemLock : null;

    /// <summary>Chooses the contents of an opening and returns them in a new list.</summary>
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

/// <summary>The item of a box of type <typeparamref name="T"/>.</summary>
public abstract class SOContext_ItemBox<T> : ItemKeyProviderDataSetContext where T : DS_ItemBox, new()
{
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<StringVar> _itemName = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<T> _givenItems = new();

    public override IDataSetInstaller[] GetInstallers() => [_givenItems, _obtainedItem, IconGetter, _itemName, _collected];
}

/// <summary>Informs statistics and analytics about opened boxes. Creating it raises <see cref="OnItemBoxOpened"/>.</summary>
public class ItemBoxOpenEvent
{
    static ItemBoxOpenEvent() => Statics.OnReset(() => OnItemBoxOpened = null);

    public ItemBoxOpenEvent(ItemKeyProvider itemBoxKey, int openCount, List<ItemKeyProviderCountPack> givenItems)
    {
        (ItemBoxKey, OpenCount, GivenItems) = (itemBoxKey, openCount, givenItems);
        // The box is already used up, so an error in a listener must not lose its contents.
        OnItemBoxOpened.InvokeSafe(this);
    }

    public static event Action<ItemBoxOpenEvent>? OnItemBoxOpened;

    public ItemKeyProvider ItemBoxKey { get; }
    public int OpenCount { get; }
    public List<ItemKeyProviderCountPack> GivenItems { get; }

    public static ItemBoxOpenEvent CreateAndSend(ItemKeyProvider itemBoxKey, int openCount, ItemKeyProviderCountPackArray givenItems) =>
        new(itemBoxKey, openCount, [.. givenItems]);

    /// <summary>Uses the caller's list without copying it.</summary>
    public static ItemBoxOpenEvent CreateAndSend(ItemKeyProvider itemBoxKey, int openCount, List<ItemKeyProviderCountPack> givenItems) =>
        new(itemBoxKey, openCount, givenItems);
}
