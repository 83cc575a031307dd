namespace Blastrix;

/// <summary>Keeps an item out of boxes until something has happened.</summary>
public interface IItemBoxContainedLock
{
    void Initialize(string itemKey);
    bool IsUnlocked();
}

/// <summary>What an item waits for before boxes can hold it.</summary>
public class DS_ItemBoxContainedLock : DataSet, IInitializedNorvaneObject<string>
{
    public IItemBoxContainedLock? ContainedLock;
    string _itemKey = "";

    public virtual bool IsInitialized { get; set; }

    public virtual void Initialize(string initializeParameter)
    {
        _itemKey = initializeParameter;
        IsInitialized = true;
        ContainedLock?.Initialize(_itemKey);
    }

    public bool IsUnlocked() => ContainedLock?.IsUnlocked() ?? true;
}
