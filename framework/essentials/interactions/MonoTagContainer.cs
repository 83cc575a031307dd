/*
 * Keeps a set of tag IDs, filled from the authored keys at creation, and raises events when tags
 * are added or removed through its methods.
 */
namespace Norvane;

/// <summary>Gives an object without an actor its own tags, so that filters can check it like an actor.</summary>
[Toolkit]
public class MonoTagContainer : Component, ITagContainer, ITagOwner
{
    [Authored] GenericKey[] _tags = [];
    readonly HashSet<string> _tagHash = [];

    public event Action<ITagOwner, string>? onTagAdded;
    public event Action<ITagOwner, string>? onTagRemoved;
    public event Action<ITagOwner, string>? onTagsChanged;

    /// <summary>
    /// This is the live set, not a copy: changes made directly to it raise no events.
    /// </summary>
    public HashSet<string> Tags => _tagHash;

    protected override void WhenCreated()
    {
        foreach (var key in _tags) _tagHash.Add(key.ID);
    }

    public bool ContainsTag(string tag) => _tagHash.Contains(tag);

    public void AddTag(string tag)
    {
        _tagHash.Add(tag);
        onTagAdded?.Invoke(this, tag);
        onTagsChanged?.Invoke(this, tag);
    }

    public void RemoveTag(string tag)
    {
        _tagHash.Remove(tag);
        onTagRemoved?.Invoke(this, tag);
        onTagsChanged?.Invoke(this, tag);
    }

    public void ModifyFlagTag(string t, bool flagValue)
    {
        // Returns early if the tag is already in the requested state, so repeated calls raise no
        // events.
        if (flagValue == ContainsTag(t)) return;
        if (flagValue) AddTag(t);
        else RemoveTag(t);
    }
}
