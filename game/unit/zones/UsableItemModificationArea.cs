namespace Blastrix;

/// <summary>
/// An area with its own rules for bombs: forbid all, forbid some, allow only some, or make them free. A unit that enters with a forbidden
/// bomb has to select another one.
/// </summary>
public class UsableItemModificationArea : Component, ITriggerListener
{
    /// <summary>If true, all bombs are forbidden, and the two lists below are ignored.</summary>
    public bool AllUsageBlocked = true;
    public List<ItemKeyProvider> BlockedItems = [];
    public List<ItemKeyProvider> OnlyAllowedItems = [];
    /// <summary>If true, all bombs are free, whatever the list contains.</summary>
    public bool AllConsumptionInfinite;
    public List<ItemKeyProvider> ConsumptionInfiniteItems = [];

    /// <summary>In world space. It does not change when the object moves.</summary>
    public Rect SelfRect { get; private set; }

    static DS_BlastrixUsageModificationZones Zones => GlobalDataSets.GetOrAddDataset<DS_BlastrixUsageModificationZones>();

    protected override void WhenCreated()
    {
        SelfRect = Rect.FromCenter(transform.Position.XY(), transform.WorldScale.XY());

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
        if (!InteractionExtension.TryGetActorFrom(other, out var actor) || actor is null || !actor.TryGetDataSet<DS_Blastrix>(out var unit))
            return;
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

    // Another area may overlap this one and forbid these bombs too. Then the unit keeps its selection and cannot fire.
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
