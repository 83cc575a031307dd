namespace Blastrix;

/// <summary>
/// Provides the blueprints of a unit's bombs, and takes each used bomb from its inventory, unless a boost or a zone makes it free.
/// </summary>
public class ACS_BlastrixBombBlueprintController : ActorMonoService<IBlastrixBombBlueprintController>, IBlastrixBombBlueprintController
{
    [Authored] DSGetter<IInventory> _inventory = new();
    [Authored] DSGetter<DS_Blastrix> _blastrix = new();
    /// <summary>With this tag, the unit's default bomb is free.</summary>
    [Authored] GenericKey _infiniteDefaultBombTag;

    protected IInventory Inventory => _inventory.Required;
    protected DS_Blastrix Blastrix => _blastrix.Required;
    protected override IBlastrixBombBlueprintController Service => this;

    protected override void OnAfterInitialize()
    {
        base.OnAfterInitialize();
        _inventory.GetDataSet(Actor);
        _blastrix.GetDataSet(Actor);
    }

    public override void OnServiceBegin() { }
    public override void OnServiceStop() { }

    public virtual bool TryGetBombBlueprint(ItemKeyProvider? itemKey, bool consume, [NotNullWhen(true)] out SceneObject? blueprint)
    {
        blueprint = null;
        if (itemKey is null || !itemKey.TryGetDataSet<DS_BlastrixUsableItem>(out var usable))
        {
            Log.Exception(new ArgumentException("Invalid item key provided to TryGetBombBlueprint: " + itemKey));
            return false;
        }
        if (consume && usable.ConsumeOnUse && !TryConsume(itemKey)) return false;
        blueprint = usable.UsedObject!;
        return true;
    }

    public virtual bool HasAnother(ItemKeyProvider itemKey) =>
        Inventory.GetItemCount(itemKey) > 0 || IsFree(itemKey) || !itemKey.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse;

    public virtual bool HasInfiniteDefaultBombBoost() => Actor.ContainsTag(_infiniteDefaultBombTag.ID);

    /// <summary>Returns true if the use is paid or free.</summary>
    protected virtual bool TryConsume(ItemKeyProvider itemKey)
    {
        if (IsFree(itemKey)) return true;
        if (Inventory.GetItemCount(itemKey) < 1) return false;
        Inventory.RemoveItem(itemKey, 1, saveImmediately: false);
        return true;
    }

    protected bool IsFree(ItemKeyProvider itemKey) => itemKey == Blastrix.DefaultBomb && HasInfiniteDefaultBombBoost()
        || GlobalDataSets.TryGetDataSet<DS_BlastrixUsageModificationZones>(out var zones)
        && zones.IsInfiniteUsage(Actor.MovementTransform.Position.XY(), itemKey);
}
