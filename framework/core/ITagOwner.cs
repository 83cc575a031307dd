namespace Norvane;

public interface ITagContainer
{
    HashSet<string> Tags { get; }
}

public interface ITagDefiner
{
    string Tag { get; }
}

/// <summary>An object whose tags can change at run time.</summary>
public interface ITagOwner : IComponentInterface
{
    event Action<ITagOwner, string> onTagAdded;
    event Action<ITagOwner, string> onTagRemoved;
    event Action<ITagOwner, string> onTagsChanged;
    bool ContainsTag(string tag);
    void AddTag(string tag);
    void RemoveTag(string tag);
    /// <summary>Adds the tag if the flag is true, and removes it otherwise.</summary>
    void ModifyFlagTag(string t, bool flagValue);
}
