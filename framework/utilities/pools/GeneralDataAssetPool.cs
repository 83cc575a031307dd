/*
 * Gives each user a private clone of a shared data asset and reuses the clones.
 * GeneralDataAssetPool keeps, for each original, one list of clones in use and one of free clones;
 * PoolableDataAsset holds the matching state on the asset and offers hooks for subclasses.
 * Retrieve registers an uninitialized original by itself, then moves a clone to the active list,
 * and Return moves it back. SOPoolDataSet passes its calls on to such a pool.
 */
namespace Norvane;

/// <summary>A data asset that is cloned for each user, so that it can hold run-time state.</summary>
public abstract class PoolableDataAsset : DataAsset, IPoolableDataAsset
{
    public virtual ISOPool? OwnerPool { get; private set; }
    public virtual IPoolableDataAsset? Original { get; private set; }
    public virtual DataAsset SelfSO => this;
    public virtual bool IsInitialized { get; private set; }
    public virtual bool IsClone { get; private set; }
    /// <summary>Whether the copy is in use.</summary>
    public virtual bool IsActive { get; private set; }
    public virtual bool IsOriginal { get; private set; }

    public virtual void InitializeAsOriginal(ISOPool ownerPool)
    {
        // Passing itself as the original is what makes Begin mark the asset as an original and not
        // a clone.
        Begin(ownerPool, this);
        OnInitializeAsOriginal();
        // Set after the hook, so on a first initialization a subclass still reads false inside
        // OnInitializeAsOriginal.
        IsInitialized = true;
    }

    public virtual void InitializeAsClone(ISOPool ownerPool, IPoolableDataAsset original)
    {
        Begin(ownerPool, original);
        OnInitializeAsClone();
        IsInitialized = true;
    }

    public virtual void CheckoutRetrieval()
    {
        IsActive = true;
        OnCheckoutRetrieval();
    }

    public virtual void CheckoutReturn()
    {
        // The hook runs while IsActive is still true, the reverse of retrieval, where the flag is
        // set first. In both hooks the asset therefore counts as in use.
        OnCheckoutReturn();
        IsActive = false;
    }

    public virtual void CheckoutDestroy() => OnCheckoutDestroy();

    protected virtual void OnInitializeAsOriginal() { }
    protected virtual void OnInitializeAsClone() { }
    protected virtual void OnCheckoutDestroy() { }
    protected virtual void OnCheckoutReturn() { }
    protected virtual void OnCheckoutRetrieval() { }

    void Begin(ISOPool ownerPool, IPoolableDataAsset original)
    {
        if (IsInitialized) Log.Error("Reinitialization!", this);
        IsActive = false;
        IsOriginal = ReferenceEquals(original, this);
        IsClone = !IsOriginal;
        OwnerPool = ownerPool;
        Original = original;
    }
}

/// <summary>The copies of one original, in use and free.</summary>
public class PoolRegistry<T>
{
    public List<T> ActiveObjects = [];
    public List<T> InActiveObjects = [];
}

/// <summary>A pool of data-asset clones.</summary>
public class GeneralDataAssetPool : Component, ISOPool
{
    /// <summary>
    /// Compares by reference, so assets that override equality are still separate keys.
    /// </summary>
    readonly Dictionary<IPoolableDataAsset, PoolRegistry<IPoolableDataAsset>> _dictionary = new(ReferenceEqualityComparer.Instance);

    public bool ContainsRegistry(IPoolableDataAsset original) => _dictionary.ContainsKey(original);
    /// <summary>
    /// Original is null until initialization, so that is tested first.
    /// </summary>
    public bool ContainsPoolFor(IPoolableDataAsset originalOrClone) => originalOrClone.IsInitialized
        && ContainsRegistry(originalOrClone.Original!);

    public void Register(IPoolableDataAsset original, int initialCount)
    {
        if (original.IsInitialized)
        {
            Log.Error("This object is already initialized in another pool!", original.SelfSO);
            return;
        }
        if (ContainsRegistry(original)) return;
        original.InitializeAsOriginal(this);
        var registry = _dictionary[original] = new();
        for (var i = 0; i < initialCount; i++) registry.InActiveObjects.Add(Clone(original));
    }

    public IPoolableDataAsset? Unregister(IPoolableDataAsset originalOrClone)
    {
        if (!originalOrClone.IsInitialized)
        {
            Log.Error("Not Initialized", originalOrClone.SelfSO);
            return null;
        }
        if (!ReferenceEquals(originalOrClone.OwnerPool, this))
        {
            Log.Error("Not owned by this pool", originalOrClone.SelfSO);
            return null;
        }
        var registry = _dictionary[originalOrClone.Original!];
        if (originalOrClone.IsClone)
        {
            (originalOrClone.IsActive ? registry.ActiveObjects : registry.InActiveObjects).Remove(originalOrClone);
            // The clone leaves its list but is not destroyed, and the caller receives it.
            return originalOrClone;
        }
        // Works on a snapshot, because a CheckoutDestroy override could return a clone and so
        // change the lists during the loop. Clones in use are destroyed too.
        foreach (var clone in registry.ActiveObjects.Concat(registry.InActiveObjects).ToArray())
        {
            clone.CheckoutDestroy();
            Objects.Destroy(clone.SelfSO);
        }
        // The empty registry stays in the dictionary, so a later Retrieve of this original still
        // finds it and makes new clones.
        registry.ActiveObjects.Clear();
        registry.InActiveObjects.Clear();
        return originalOrClone;
    }

    public IPoolableDataAsset? Retrieve(IPoolableDataAsset original)
    {
        if (!original.IsInitialized) Register(original, 1);
        else if (!ReferenceEquals(original.OwnerPool, this))
        {
            Log.Error("Owner is not this pool for " + original, original.SelfSO);
            return null;
        }
        var registry = _dictionary[original.Original!];
        // For a new original, Register has just made one clone, which is taken here. A second
        // Retrieve without a Return finds none free and clones another, leaving two active.
        if (registry.InActiveObjects.Count == 0) registry.InActiveObjects.Add(Clone(original.Original!));
        var clone = registry.InActiveObjects[0];
        registry.InActiveObjects.RemoveAt(0);
        registry.ActiveObjects.Add(clone);
        clone.CheckoutRetrieval();
        return clone;
    }

    /// <summary>Returns a clone to the pool. One that is not in use is ignored, or it could be handed to two users at once.</summary>
    public void Return(IPoolableDataAsset clone)
    {
        // Throws if the clone's original has no registry here.
        var registry = _dictionary[clone.Original!];
        if (!registry.ActiveObjects.Remove(clone)) return;
        // Runs before the clone joins the free list, so a Retrieve inside the hook cannot hand out
        // this same clone.
        clone.CheckoutReturn();
        registry.InActiveObjects.Add(clone);
    }

    IPoolableDataAsset Clone(IPoolableDataAsset original)
    {
        var clone = (IPoolableDataAsset)Objects.Clone(original.SelfSO);
        clone.InitializeAsClone(this, original);
        return clone;
    }
}

/// <summary>Makes a data-asset pool available as the <see cref="ISOPool"/> data set.</summary>
public class SOPoolDataSet : DataSet, ISOPool
{
    [Authored] GeneralDataAssetPool _dataAssetPool;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<ISOPool>(context);
    }

    /// <summary>
    /// The data set keeps no registry of its own. Assets registered through it record the
    /// GeneralDataAssetPool as their OwnerPool, not this object.
    /// </summary>
    public bool ContainsRegistry(IPoolableDataAsset original) => _dataAssetPool.ContainsRegistry(original);
    public void Register(IPoolableDataAsset original, int initialCount) => _dataAssetPool.Register(original, initialCount);
    public IPoolableDataAsset? Unregister(IPoolableDataAsset originalOrClone) => _dataAssetPool.Unregister(originalOrClone);
    public IPoolableDataAsset? Retrieve(IPoolableDataAsset original) => _dataAssetPool.Retrieve(original);
    public void Return(IPoolableDataAsset clone) => _dataAssetPool.Return(clone);
}
