namespace Engine;

/// <summary>Remembers where loaded things were written and how they are used, for the content check and for building ahead.</summary>
/// <param name="knowsComponents">Only the check needs to know of each component; there are some ten thousand.</param>
sealed class ContentSources(bool knowsComponents)
{
    readonly Dictionary<EngineObject, ContentSource> _sources = [];
    readonly HashSet<ContentPlace> _bases = [];
    readonly HashSet<EngineObject> _referenced = [];

    /// <summary>The blueprints and scenes that something loaded refers to, in that order, until they are built ahead.</summary>
    public Queue<EngineObject> Expected { get; } = [];

    public void Add(EngineObject asset, ContentNode definition) => _sources[asset] = new(definition.Place);

    public void Add(Component component, ContentNode definition, ContentNode? extension, ContentNode? placement)
    {
        if (knowsComponents) _sources[component] = new(definition.Place, extension?.Place, placement?.Place);
    }

    /// <summary>Returns null for what was made by code.</summary>
    public ContentSource? Of(EngineObject thing) => _sources.TryGetValue(thing, out var source) ? source : null;

    /// <summary>Notes that the asset or blueprint with this definition is extended, or placed in another tree.</summary>
    public void MarkAsBase(ContentPlace definition) => _bases.Add(definition);

    /// <summary>Notes that a field refers to the asset, the blueprint or a component of it.</summary>
    public void MarkAsReferenced(EngineObject thing)
    {
        if (_referenced.Add(thing is Component component ? component.sceneObject : thing)
            && thing is SceneObject { PendingBuild: not null })
            Expected.Enqueue(thing);
    }

    /// <summary>Whether others build on the asset or blueprint and no field refers to it. Such a base may be incomplete.</summary>
    public bool IsOnlyBase(EngineObject thing) => Of(thing) is { } source && _bases.Contains(source.Definition)
        && !_referenced.Contains(thing);
}

/// <summary>Where something is written, and for a component from another blueprint, how it got into its tree.</summary>
/// <param name="Extension">The "extends" through which it was inherited.</param>
/// <param name="Placement">The "blueprint" through which it was placed as a child or in a scene.</param>
readonly record struct ContentSource(ContentPlace Definition, ContentPlace? Extension = null, ContentPlace? Placement = null)
{
    public bool IsCopy => Extension is not null || Placement is not null;
    public ContentPlace Place => Extension ?? Definition;
}
