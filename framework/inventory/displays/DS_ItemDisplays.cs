/*
 * Keeps a panel's displays in an ordered list and in three dictionaries that find an item by its
 * display, or a display by its item or item key. AddActor and RemoveActor update all four
 * collections before raising events, so handlers see them in agreement. Clear empties the
 * dictionaries first and then takes displays off the list one by one. Code that changes
 * DisplayOrder directly may reorder it, but must leave adding and removing to these methods.
 */
namespace Norvane;

/// <summary>The displays of a panel, each of which is an actor that shows one item, in the order in which they were added.</summary>
public class DS_ItemDisplays : DataSet
{
    [Authored] Transform _container;
    /// <summary>If true, adds the displays that are part of the panel's blueprint.</summary>
    [Authored] bool _autoInitialize;
    [Authored] bool _setAsUser;

    public event Action<Actor>? onAdded;
    public event Action<Actor>? onRemoved;
    public event Action? onChanged;
    public event Action? onDisplayOrderChanged;
    /// <summary>Call it after changing the order of the displays.</summary>
    [RunTime] public Action? onDisplayOrderChangedExternal;
    public event Action? onCleared;

    public List<Actor> DisplayOrder = [];

    public Transform Container => _container;
    public Dictionary<Actor, ItemKeyProvider> ActorItemKeyDictionary { get; } = [];
    public Dictionary<ItemKeyProvider, Actor> ItemKeyProviderActorDictionary { get; } = [];
    public Dictionary<string, Actor> ItemKeyMainDictionary { get; } = [];
    /// <summary>True while displays are removed by <see cref="Clear"/>.</summary>
    public bool IsBeingCleared { get; private set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (!_autoInitialize) return;
        // Copied because AddActor appends to DisplayOrder, which must not change while it is
        // enumerated. Clearing the list then keeps each display from being listed twice.
        Actor[] present = [.. DisplayOrder];
        DisplayOrder.Clear();
        foreach (var display in present)
        {
            // Comes before AddActor, which reads the item from the display's data sets.
            display.InitializeIfNot();
            if (_setAsUser) display.UserActor = Actor;
            AddActor(display);
        }
    }

    public void AddActor(Actor actor)
    {
        var item = ItemOf(actor);
        ActorItemKeyDictionary.Add(actor, item);
        ItemKeyProviderActorDictionary.Add(item, actor);
        // An item key can have one display: Add throws if the key is already present.
        ItemKeyMainDictionary.Add(item.Key, actor);
        DisplayOrder.Add(actor);
        onAdded?.Invoke(actor);
        onChanged?.Invoke();
        onDisplayOrderChanged?.Invoke();
    }

    public void RemoveActor(Actor actor)
    {
        // The item is read from the display again, so it must still be the one it was added with
        // for its entries to be found.
        var item = ItemOf(actor);
        ActorItemKeyDictionary.Remove(actor);
        ItemKeyProviderActorDictionary.Remove(item);
        ItemKeyMainDictionary.Remove(item.Key);
        DisplayOrder.Remove(actor);
        onRemoved?.Invoke(actor);
        onChanged?.Invoke();
        onDisplayOrderChanged?.Invoke();
    }

    /// <summary>Starts with the last display.</summary>
    public void Clear(bool alsoStopActors, bool alsoDestroyActors)
    {
        ActorItemKeyDictionary.Clear();
        ItemKeyProviderActorDictionary.Clear();
        ItemKeyMainDictionary.Clear();
        IsBeingCleared = true;
        // Handlers of onRemoved run before the display is stopped or destroyed. With three
        // displays they see 2, 1 and 0 left in the list, while the dictionaries are already empty.
        while (DisplayOrder is [.., var last])
        {
            DisplayOrder.RemoveAt(DisplayOrder.Count - 1);
            onRemoved?.Invoke(last);
            onChanged?.Invoke();
            if (alsoStopActors) last.StopIfNot();
            if (alsoDestroyActors) Objects.Destroy(last.sceneObject);
        }
        // Raised once per call, even if the list was empty, and while IsBeingCleared is still
        // true.
        onCleared?.Invoke();
        onDisplayOrderChanged?.Invoke();
        IsBeingCleared = false;
    }

    static ItemKeyProvider ItemOf(Actor display) => display.GetDataSet<IVar<ItemKeyProvider>>().Value;
}

public class MNF_ItemDisplays : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ItemDisplays> _displays = new();

    public override void OnInstallManifestData(IActor? actor) => _displays.InstallField(actor);
}
