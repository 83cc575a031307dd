namespace Blastrix;

/// <summary>A condition that must be met before boxes can contain an item.</summary>
public interface IItemBoxContainedLock
{
    void Initialize(string itemKey);
    bool IsUnlocked();
}

/// <summary>The condition that must be met before boxes can contain the item.</summary>
public class DS_ItemBoxContainedLock : DataSet, IInitializedNorvaneObject<string>
{
    public IItemBoxContainedLock? ContainedLock;

    public virtual bool IsInitialized { get; set; }

    public virtual void Initialize(string initializeParameter)
    {
        IsInitialized = true;
        ContainedLock?.Initialize(initializeParameter);
    }

    public bool IsUnlocked() => ContainedLock?.IsUnlocked() ?? true;
}
