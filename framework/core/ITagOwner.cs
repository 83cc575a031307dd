namespace Norvane;

public interface ITagContainer
{
    HashSet<string> Tags { get; }
}

public interface ITagDefiner
{
    string Tag { get; }
}

/// <summary>An object whose tags change while it runs.</summary>
public interface ITagOwner : IComponentInterface
{
    event Action<ITagOwner, string> onTagAdded;
    event Action<ITagOwner, string> onTagRemoved;
    event Action<ITagOwner, string> onTagsChanged;
    bool ContainsTag(string tag);
    void AddTag(string tag);
    void RemoveTag(string tag);
    /// <summary>Adds or removes the tag where that changes anything.</summary>
    void ModifyFlagTag(string t, bool flagValue);
}
