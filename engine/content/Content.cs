using System.Reflection;

namespace Engine;

/// <summary>
/// Loads the content folder: each file becomes an asset, a blueprint or a scene, named after the file. The format is described
/// in <c>content/README.md</c>.
/// </summary>
public static class Content
{
    static TypeNames? types;
    static ContentSources sources = new();

    static Content() => Statics.OnReset(() => (types, sources) = (null, new()));

    static TypeNames Types => types ??= TypeNames.Of([typeof(Content).Assembly]);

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
        (types, sources) = (TypeNames.Of([typeof(Content).Assembly, .. assemblies]), new());
        ThrowIfAny(new ContentLoad(types, sources).Run([.. files.OrderBy(file => file.Path, StringComparer.Ordinal)]));
        if (Gpu.IsOpen) PrepareCloning();
    }

    /// <summary>Compiles, on a worker thread, what cloning the loaded blueprints needs. With a window, loading does this itself.</summary>
    public static Task PrepareCloning() => Cloner.Rehearse();

    /// <summary>Throws a <see cref="BrokenContentException"/> if the loaded content lacks something that play would need.</summary>
    public static void CheckOmissions() => ThrowIfAny(new ContentCheck(Types, sources).FindOmissions());

    /// <summary>Returns the file and line that define an asset or component, or its name if it was made by code.</summary>
    public static string PlaceOf(EngineObject thing) => sources.Of(thing)?.Place ?? thing.name;

    /// <summary>Returns the component type of that name in the loaded assemblies; null if there is none or more than one.</summary>
    internal static Type? ComponentNamed(string name) => Types.Named(name, typeof(Component)) is [var only] ? only : null;

    static void ThrowIfAny(List<string> errors)
    {
        if (errors.Count > 0) throw new BrokenContentException(errors);
    }
}
