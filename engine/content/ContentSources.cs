namespace Engine;

/// <summary>Remembers where loaded things were written and how they are used, for the content check and for building ahead.</summary>
sealed class ContentSources
{
    readonly Dictionary<EngineObject, ContentSource> sources = [];
    readonly HashSet<ContentNode> bases = [];
    readonly HashSet<EngineObject> referenced = [];

    /// <summary>The blueprints and scenes that something loaded refers to, in that order, until they are built ahead.</summary>
    public Queue<EngineObject> Expected { get; } = [];

    public void Add(EngineObject thing, ContentNode definition) => Add(thing, new ContentSource(definition));
    public void Add(EngineObject thing, ContentSource source) => sources[thing] = source;

    /// <summary>Returns null for what was made by code.</summary>
    public ContentSource? Of(EngineObject thing) => sources.TryGetValue(thing, out var source) ? source : null;

    /// <summary>Notes that the asset or blueprint with this definition is extended, or placed in another tree.</summary>
    public void MarkAsBase(ContentNode definition) => bases.Add(definition);

    /// <summary>Notes that a field refers to the asset, the blueprint or a component of it.</summary>
    public void MarkAsReferenced(EngineObject thing)
    {
        if (referenced.Add(thing is Component component ? component.sceneObject : thing) && thing is SceneObject { PendingBuild: not null })
            Expected.Enqueue(thing);
    }

    /// <summary>Whether others build on the asset or blueprint and no field refers to it. Such a base may be incomplete.</summary>
    public bool IsOnlyBase(EngineObject thing) => Of(thing) is { } source && bases.Contains(source.Definition) && !referenced.Contains(thing);
}

/// <summary>Where something is written, and for a component from another blueprint, how it got into its tree.</summary>
/// <param name="Extension">The "extends" through which it was inherited.</param>
/// <param name="Placement">The "blueprint" through which it was placed as a child or in a scene.</param>
readonly record struct ContentSource(ContentNode Definition, ContentNode? Extension = null, ContentNode? Placement = null)
{
    public bool IsCopy => Extension is not null || Placement is not null;
    public string Place => (Extension ?? Definition).Place;
}
