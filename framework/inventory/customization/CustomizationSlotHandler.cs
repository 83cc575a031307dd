/*
 * Routes cosmetic objects to the slots of a model by key. The authored pairs are copied into a
 * dictionary on creation, and adding or unbinding looks the slot up there and leaves the decision
 * to it. An unknown key is logged and reported as false, like a refusal by the slot.
 */
namespace Norvane;

/// <summary>Maps slot keys to the slots of a model.</summary>
[Toolkit]
public class CustomizationSlotHandler : Component
{
    [Authored] List<KeySlotPair> _keySlotPairList = [];
    readonly Dictionary<SlotKey, CustomizationSlotBase> _slotDictionary = [];

    protected override void WhenCreated()
    {
        // If a key occurs twice, the first pair wins and later ones are ignored.
        foreach (var pair in _keySlotPairList) _slotDictionary.TryAdd(pair.Key, pair.Slot);
    }

    public virtual bool TryAddCustomizationObject(SlotKey slotKey, CustomizationObject customizationObject) =>
        TryGetSlot(slotKey, out var slot) && slot.TryAddCustomizationObject(customizationObject);

    public virtual bool TryUnbindCustomizationObject(SlotKey slotKey, string customizationKey,
        [NotNullWhen(true)] out CustomizationObject? unbindedObject)
    {
        // The slot is not asked if the lookup fails, so the out value needs its null here.
        unbindedObject = null;
        return TryGetSlot(slotKey, out var slot) && slot.TryUnbindCustomizationObject(customizationKey, out unbindedObject);
    }

    bool TryGetSlot(SlotKey slotKey, [NotNullWhen(true)] out CustomizationSlotBase? slot)
    {
        if (!_slotDictionary.TryGetValue(slotKey, out slot)) Log.Info("Slot Key " + slotKey.name + " doesn't exist", this);
        return slot is not null;
    }
}

public class KeySlotPair
{
    public SlotKey Key;
    public CustomizationSlotBase Slot;
}

/// <summary>A cosmetic object that can be put into a slot.</summary>
[Toolkit]
public class CustomizationObject : Component
{
    [Authored] GenericKey _customizationKey;

    public string CustomizationKey => _customizationKey.ID;
}

public static class CustomizationSystemExtension
{
    /// <summary>Clones the blueprint into the slot. A clone that the slot refuses is destroyed again.</summary>
    public static void ApplyItemCustomizationToSlot(this SlotKey slotKey, CustomizationSlotHandler slotHandler, SceneObject blueprint)
    {
        var clone = Objects.Clone(blueprint);
        // The blueprint needs a CustomizationObject on its root. An unknown slot key also leads to
        // the clone's destruction.
        if (!slotHandler.TryAddCustomizationObject(slotKey, clone.GetComponent<CustomizationObject>()!)) Objects.Destroy(clone);
    }
}
