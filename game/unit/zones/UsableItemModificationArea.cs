namespace Blastrix;

/// <summary>
/// A part of a level with its own rules for bombs: none at all, not these, only those, or for free. A unit that comes in has
/// to put a forbidden bomb away.
/// </summary>
public class UsableItemModificationArea : Component, ITriggerListener
{
    /// <summary>No bomb at all; the two lists below then say nothing.</summary>
    public bool AllUsageBlocked = true;
    public List<ItemKeyProvider> BlockedItems = [];
    public List<ItemKeyProvider> OnlyAllowedItems = [];
    /// <summary>Every bomb is free, whatever the list says.</summary>
    public bool AllConsumptionInfinite;
    public List<ItemKeyProvider> ConsumptionInfiniteItems = [];
    Rect _selfRect;

    /// <summary>In the world; it stays where the object was made.</summary>
    public Rect SelfRect => _selfRect;

    static DS_BlastrixUsageModificationZones Zones => GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>();

    protected override void WhenCreated()
    {
        _selfRect = Rect.FromCenter(transform.Position.XY(), transform.WorldScale.XY());

        var area = GetComponent<Collider>() ?? sceneObject.AddComponent<BoxCollider>();
        area.IsTrigger = true;
        sceneObject.Layer = (int)BrixLayersHelper.KnownLayers.PlayerInteractable;

        foreach (var items in (ReadOnlySpan<List<ItemKeyProvider>>)[OnlyAllowedItems, BlockedItems, ConsumptionInfiniteItems])
            items.RemoveAll(item => !item.IsAlive());
    }

    protected override void WhenEnabled() => Zones.AddBlastrixUsageModificationZone(this);
    protected override void WhenDisabled() => Zones.RemoveBlastrixUsageModificationZone(this);

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (!InteractionExtension.TryGetActorFrom(other, out var actor) || actor is null || !actor.TryGetDataSet<DS_Blastrix>(out var unit)) return;
        if (AllUsageBlocked)
        {
            DeactivateActiveUsable(unit);
            return;
        }
        if (!IsAllowed(unit.SelectedBombKey)) SelectAllowed(unit);
        else if (BlockedItems.Contains(unit.SelectedBombKey!)) unit.SelectedBombKey = unit.DefaultBomb;

        if (unit.ActiveUsableInstance is not { } bomb || !bomb.TryGetVariable<ItemKeyProvider>(out var kind)) return;
        if (BlockedItems.Contains(kind.Value) || !IsAllowed(kind.Value)) DeactivateActiveUsable(unit);
    }

    bool IsAllowed(ItemKeyProvider? item) => OnlyAllowedItems.Count == 0 || OnlyAllowedItems.Contains(item!);

    // Another area over this one can refuse them all; the unit then keeps what it has and can't fire it.
    void SelectAllowed(DS_Blastrix unit)
    {
        foreach (var item in OnlyAllowedItems)
            if (unit.TrySetSelectedBombKey(item)) return;
    }

    static void DeactivateActiveUsable(DS_Blastrix unit)
    {
        unit.ActiveUsableInstance?.StopIfNot();
        unit.ActiveUsableInstance = null;
    }
}
