/*
 * Declares the contract between a pool of cloned data assets and the assets: a clone is requested
 * by its original and handed back as itself.
 */
namespace Norvane;

/// <summary>Pools clones of data assets, so that each user gets its own.</summary>
public interface ISOPool : IBindableData
{
    bool ContainsRegistry(IPoolableDataAsset original);
    void Register(IPoolableDataAsset original, int initialCount);
    IPoolableDataAsset? Unregister(IPoolableDataAsset originalOrClone);
    IPoolableDataAsset? Retrieve(IPoolableDataAsset original);
    void Return(IPoolableDataAsset clone);
}

/// <summary>
/// An asset carries its own owner, original and state, so a clone can be traced back without
/// searching the pool.
/// </summary>
public interface IPoolableDataAsset
{
    ISOPool? OwnerPool { get; }
    IPoolableDataAsset? Original { get; }
    DataAsset SelfSO { get; }
    bool IsInitialized { get; }
    bool IsClone { get; }
    bool IsActive { get; }
    bool IsOriginal { get; }
    void InitializeAsOriginal(ISOPool ownerPool);
    void InitializeAsClone(ISOPool ownerPool, IPoolableDataAsset original);
    void CheckoutRetrieval();
    void CheckoutReturn();
    void CheckoutDestroy();
}
