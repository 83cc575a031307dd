/*
 * Keeps the boosts of a unit and reports their changes. A container finds the type by the ID of
 * the key, hands it the instance, and raises events that depend on how many instances the type
 * then has. BoostContainerDataSet holds its own list, while DS_BlastrixBoostClone passes calls and
 * subscriptions on to the global container, so units with a clone share one state. Both bind
 * themselves as IBoostContainer, and the manifest chooses which one a unit gets.
 */
namespace Blastrix;

/// <summary>
/// The kinds of boost that a unit can have, with their active instances. It neither combines instances nor updates their time.
/// </summary>
public interface IBoostContainer : IBindableData
{
    List<BoostTypeData> Boosts { get; }

    /// <summary>Raised for a type's first instance, after <see cref="OnBoostInstanceAdded"/>.</summary>
    event Action<BoostTypeData>? OnBoostActivated;
    event Action<BoostTypeData, BoostInstanceData>? OnBoostInstanceAdded;
    /// <summary>Does nothing if the instance is already active or there is no type with its key.</summary>
    void AddBoostInstance(BoostInstanceData instance);

    /// <summary>Raised for a type's last instance, after <see cref="OnBoostInstanceRemoved"/>.</summary>
    event Action<BoostTypeData>? OnBoostDeactivated;
    event Action<BoostTypeData, BoostInstanceData>? OnBoostInstanceRemoved;
    /// <summary>
    /// Needs the object that was added, because instances are compared by reference and a copy
    /// counts as another boost. Does nothing if the instance is not active.
    /// </summary>
    void RemoveBoostInstance(BoostInstanceData instance);

    IEnumerable<BoostTypeData> GetActiveBoosts();
    BoostTypeData? GetBoostTypeDataByKey(GenericKey key);
}

/// <summary>Base class for containers with their own boosts.</summary>
public abstract class BoostContainerDataSet : DataSet, IBoostContainer
{
    [Authored] List<BoostTypeData> _boosts = [];

    public event Action<BoostTypeData>? OnBoostActivated, OnBoostDeactivated;
    public event Action<BoostTypeData, BoostInstanceData>? OnBoostInstanceAdded, OnBoostInstanceRemoved;

    public List<BoostTypeData> Boosts => _boosts;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBoostContainer>(context);
    }

    /// <summary>
    /// Evaluated during enumeration, so a stored result shows the types that are active then, not
    /// at the time of the call.
    /// </summary>
    public IEnumerable<BoostTypeData> GetActiveBoosts() => _boosts.Where(type => type.IsActive);
    public BoostTypeData? GetBoostTypeDataByKey(GenericKey key) => _boosts.Find(type => type.BoostKey.ID == key.ID);

    /// <summary>
    /// The first instance of a type raises OnBoostInstanceAdded and then OnBoostActivated, because
    /// the count is 1; a second one raises only OnBoostInstanceAdded. The type's own events come
    /// before both, from inside AddActiveBoost.
    /// </summary>
    public void AddBoostInstance(BoostInstanceData instance)
    {
        foreach (var type in _boosts)
        {
            if (type.BoostKey.ID != instance.BoostKey.ID || !type.AddActiveBoost(instance)) continue;
            FillDefaults(type, instance);
            OnBoostInstanceAdded?.Invoke(type, instance);
            if (type.ActiveBoosts.Count == 1) OnBoostActivated?.Invoke(type);
            return;
        }
    }

    public void RemoveBoostInstance(BoostInstanceData instance)
    {
        if (GetBoostTypeDataByKey(instance.BoostKey) is not { } type || !type.RemoveActiveBoost(instance)) return;
        OnBoostInstanceRemoved?.Invoke(type, instance);
        // Of two instances, the first removal leaves the type active, so only the second one gets
        // here with an empty list.
        if (!type.IsActive) OnBoostDeactivated?.Invoke(type);
    }

    /// <summary>
    /// Runs after the instance has joined the type's list but before the container's events, so
    /// their listeners see the filled values. Changes reach the caller's object too, because it is
    /// shared.
    /// </summary>
    protected virtual void FillDefaults(BoostTypeData type, BoostInstanceData instance) { }
}

/// <summary>The boosts of one unit.</summary>
public class DS_BlastrixBoost : BoostContainerDataSet;

/// <summary>Makes the player's global boosts available as a unit's own.</summary>
public class DS_BlastrixBoostClone : DataSet, IBoostContainer
{
    IBoostContainer? _globalBoostContainer;

    /// <summary>
    /// Handlers go straight to the global container, which holds them even after the unit is gone,
    /// so subscribers must remove them.
    /// </summary>
    public event Action<BoostTypeData>? OnBoostActivated
    {
        add => Global.OnBoostActivated += value;
        remove => Global.OnBoostActivated -= value;
    }

    public event Action<BoostTypeData>? OnBoostDeactivated
    {
        add => Global.OnBoostDeactivated += value;
        remove => Global.OnBoostDeactivated -= value;
    }

    public event Action<BoostTypeData, BoostInstanceData>? OnBoostInstanceAdded
    {
        add => Global.OnBoostInstanceAdded += value;
        remove => Global.OnBoostInstanceAdded -= value;
    }

    public event Action<BoostTypeData, BoostInstanceData>? OnBoostInstanceRemoved
    {
        add => Global.OnBoostInstanceRemoved += value;
        remove => Global.OnBoostInstanceRemoved -= value;
    }

    public List<BoostTypeData> Boosts => Global.Boosts;
    /// <summary>
    /// Looked up at first use and then kept, so the global container must be installed by then.
    /// </summary>
    IBoostContainer Global => _globalBoostContainer ??= GlobalDataSets.GetDataSet<IBoostContainer>();

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IBoostContainer>(context);
    }

    public void AddBoostInstance(BoostInstanceData instance) => Global.AddBoostInstance(instance);
    public void RemoveBoostInstance(BoostInstanceData instance) => Global.RemoveBoostInstance(instance);
    public IEnumerable<BoostTypeData> GetActiveBoosts() => Global.GetActiveBoosts();
    public BoostTypeData? GetBoostTypeDataByKey(GenericKey key) => Global.GetBoostTypeDataByKey(key);
}

public class MNF_BlastrixBoost : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixBoost> _blastrixBoostDataset = new();
    [Authored] DSInstaller<DS_BlastrixBoostClone> _blastrixBoostCloneDataset = new();
    [Authored] bool _useCloneDataset;

    public override void OnInstallManifestData(IActor? actor)
    {
        // Installs just one of them, because both would bind themselves as the unit's
        // IBoostContainer.
        if (_useCloneDataset) _blastrixBoostCloneDataset.InstallField(actor);
        else _blastrixBoostDataset.InstallField(actor);
    }
}
