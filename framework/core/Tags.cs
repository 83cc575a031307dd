/*
 * Gives objects that are not actors a set of string tags, gathered from an authored list and, if
 * enabled, from the TagDefiner components beside it.
 */
namespace Norvane;

/// <summary>Holds tags for an object that is not an actor.</summary>
[Toolkit]
public class TagContainer : Component, ITagContainer, IComponentInterface
{
    [Authored] bool _alsoUseTagDefiners;
    [Authored("tags")] List<string> _tagList = [];
    HashSet<string>? _tagSet;

    /// <summary>
    /// Collected on first read and then kept, so a definer's later change is not seen.
    /// </summary>
    public HashSet<string> Tags => _tagSet ??= Collect();

    public bool Contains(string tagValue) => Tags.Contains(tagValue);

    HashSet<string> Collect()
    {
        HashSet<string> tags = [.. _tagList];
        if (_alsoUseTagDefiners)
            foreach (var definer in GetComponents<TagDefiner>()) tags.Add(definer.Tag);
        return tags;
    }
}

public class TagDefiner : Component, ITagDefiner
{
    [Authored] string _tag = "";

    public string Tag { get => _tag; set => _tag = value; }
}
