using System.Diagnostics;
using System.Reflection;

namespace Engine;

/// <summary>
/// Loads the content folder: each file becomes an asset, a blueprint or a scene, named after the file. The format is described
/// in <c>content/README.md</c>.
/// </summary>
public static class Content
{
    static TypeNames? _types;
    static ContentSources _sources = new(knowsComponents: false);
    static ContentLoad? _unbegun;

    static Content() => Statics.OnReset(() => (_types, _sources, _unbegun) = (null, new(knowsComponents: false), null));

    /// <summary>Tests switch this off: they use a small part of the content, and a long frame does not bother them.</summary>
    public static bool BuildsAhead { get; set; } = true;

    static TypeNames Types => _types ??= TypeNames.Of([typeof(Content).Assembly]);

    /// <summary>
    /// Loads a whole folder and checks that nothing required is left out. Files may name the types of the given assemblies and
    /// of the engine. Throws a <see cref="BrokenContentException"/> that lists all errors.
    /// </summary>
    public static void Load(string folder, params ReadOnlySpan<Assembly> assemblies)
    {
        Load(ContentFile.AllIn(folder), assemblies);
        CheckOmissions();
    }

    /// <summary>Loads a selection of files, which may be incomplete: <see cref="CheckOmissions"/> is left to the caller.</summary>
    public static void Load(IEnumerable<ContentFile> files, params ReadOnlySpan<Assembly> assemblies)
    {
        Read(files, assemblies, checksAll: true);
        Begin();
    }

    /// <summary>
    /// The quick way to load, for content that has passed the check: reads the data assets, and leaves each blueprint and scene
    /// until it is needed. It may run on a worker thread while nothing else uses the engine. Call <see cref="Begin"/> afterwards.
    /// </summary>
    public static void Read(IEnumerable<ContentFile> files, params ReadOnlySpan<Assembly> assemblies) =>
        Read(files, assemblies, checksAll: false);

    static void Read(IEnumerable<ContentFile> files, ReadOnlySpan<Assembly> assemblies, bool checksAll)
    {
        List<ContentFile> sorted = [.. files.OrderBy(file => file.Path, StringComparer.Ordinal)];
        var parsing = ContentLoad.ParseAhead(sorted);
        (_types, _sources) = (TypeNames.Of([typeof(Content).Assembly, .. assemblies]), new(knowsComponents: checksAll));
        parsing.Wait();
        var load = new ContentLoad(sorted, _types, _sources);
        ThrowIfAny(load.Run(checksAll));
        _unbegun = load;
    }

    /// <summary>Runs the created and enabled callbacks of the assets that were read.</summary>
    public static void Begin()
    {
        _unbegun?.Begin();
        _unbegun = null;
    }

    /// <summary>Announces a blueprint or scene that code will find by name to <see cref="BuildAhead"/>.</summary>
    public static void Expect(EngineObject? blueprintOrScene)
    {
        if (blueprintOrScene is not null) _sources.Expected.Enqueue(blueprintOrScene);
    }

    /// <summary>
    /// Spends about that time on building the blueprints that loaded content refers to, so that no frame of play has to. Bases and
    /// what only other scenes need are left alone.
    /// </summary>
    public static void BuildAhead(TimeSpan time)
    {
        var start = Stopwatch.GetTimestamp();
        while (BuildsAhead && Stopwatch.GetElapsedTime(start) < time && _sources.Expected.TryDequeue(out var next))
        {
            (next as SceneObject)?.BuildIfNot();
            (next as SceneAsset)?.BuildIfNot();
        }
    }

    /// <summary>
    /// Prepares, on a worker thread, the types of the built blueprints for cloning. With a window, building does this itself.
    /// </summary>
    public static Task PrepareCloning()
    {
        Cloner.Rehearse(Assets.FindAll<SceneObject>().Where(blueprint => blueprint.PendingBuild is null));
        return Task.Run(Cloner.WaitForCopiers);
    }

    /// <summary>Throws a <see cref="BrokenContentException"/> if the loaded content lacks something that play would need.</summary>
    public static void CheckOmissions() => ThrowIfAny(new ContentCheck(Types, _sources).FindOmissions());

    /// <summary>Returns a line for each slot of the content that was built, and for each item that joined it.</summary>
    public static IEnumerable<string> DescribeSlots() => Slots.Describe();

    /// <summary>
    /// Returns the file and line that define an asset or component, or at least its blueprint; its name if it was made by code.
    /// </summary>
    public static string PlaceOf(EngineObject thing) =>
        (_sources.Of(thing) ?? (thing is Component part ? _sources.Of(part.sceneObject.Root) : null))?.Place.ToString() ?? thing.name;

    /// <summary>Returns the component type of that name in the loaded assemblies; null if there is none or more than one.</summary>
    internal static Type? ComponentNamed(string name) => Types.Named(name, typeof(Component)) is [var only] ? only : null;

    static void ThrowIfAny(List<string> errors)
    {
        if (errors.Count > 0) throw new BrokenContentException(errors);
    }
}
