using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics;

namespace Engine;

/// <summary>
/// Loads pictures on worker threads: those of a scene or blueprint when it is first cloned, and others when they are first drawn. A frame
/// waits briefly for a picture that is not ready, and is then drawn without it. Pictures that are no longer used are freed.
/// </summary>
static class PicturePreloader
{
    /// <summary>Long enough to read a few cached pictures, but too short to drop a frame.</summary>
    static readonly TimeSpan WaitPerFrame = TimeSpan.FromMilliseconds(6);
    /// <summary>In seconds. Pictures of a blueprint that have not been drawn by then are probably rarely needed.</summary>
    const float KeptUndrawn = 5;
    /// <summary>
    /// In seconds. Longer than most runs including the visit to the base, so that pictures that are used in each run are kept.
    /// </summary>
    internal const float KeptUploaded = 120;
    /// <summary>
    /// The same for large pictures. There are only a few, most of them are used in only one place, panel or kind of bomb, and they take up
    /// to 5 MB each.
    /// </summary>
    const float LargeKeptUploaded = 60;
    const float SecondsBetweenTidyings = 10;

    /// <summary>The pictures that each tree refers to.</summary>
    static readonly Dictionary<SceneObject, Task<Texture[]>> _searched = [];
    /// <summary>The trees that were cloned since the last check for undrawn pictures.</summary>
    static readonly HashSet<SceneObject> _cloned = [];
    static readonly HashSet<Texture> _uploaded = [];
    static readonly ConcurrentQueue<(Texture Texture, float Time)> _preloaded = new();
    static int _frame = -1, _refinedFrame = -1;
    static TimeSpan _waited;
    static float _tidiedAt;

    static PicturePreloader() => Statics.OnReset(() =>
    {
        _searched.Clear();
        _cloned.Clear();
        _uploaded.Clear();
        _preloaded.Clear();
        (_frame, _refinedFrame) = (-1, -1);
        _tidiedAt = 0;
        WaitsForAll = false;
    });

    /// <summary>Set while a frame is drawn that will not be drawn again, such as a screenshot. It waits for all pictures.</summary>
    public static bool WaitsForAll { get; set; }

    /// <summary>
    /// Starts loading the pictures that the components of a blueprint or scene refer to. Later calls only load those that were unloaded.
    /// </summary>
    public static void Preload(SceneObject tree)
    {
        if (!Gpu.IsOpen || !tree.IsBlueprint || !_cloned.Add(tree)) return;
        if (!_searched.TryGetValue(tree, out var search))
            _searched[tree] = BeginSearch(tree.GetComponentsInChildren<Component>(includeInactive: true));
        else if (search.IsCompletedSuccessfully)
            foreach (var texture in search.Result)
                if (texture.WasUnloaded) Preload(texture);
    }

    public static void NoteUploaded(Texture picture) => _uploaded.Add(picture);

    /// <summary>
    /// Frees unused pictures and driver memory every few seconds, because the next full cleanup may only come after a long run.
    /// </summary>
    public static void Tidy()
    {
        if (Clock.RealNow - _tidiedAt < SecondsBetweenTidyings) return;
        _tidiedAt = Clock.RealNow;
        DropUndrawn();
        Task.Run(ProcessMemory.Trim); // takes some milliseconds
    }

    /// <summary>Frees pictures that have not been drawn for a long time.</summary>
    public static void DropUndrawn(float keptUploaded = KeptUploaded)
    {
        while (_preloaded.TryPeek(out var first) && Clock.RealNow - first.Time > KeptUndrawn && _preloaded.TryDequeue(out _))
            if (Assets.HoldersOf(first.Texture) == 0) first.Texture.DropPreloaded();
        var (oldest, oldestLarge) = (Clock.RealNow - keptUploaded, Clock.RealNow - Math.Min(keptUploaded, LargeKeptUploaded));
        _uploaded.RemoveWhere(picture => picture.UnloadIfUndrawnSince(picture.IsLarge ? oldestLarge : oldest));
        _cloned.Clear();
    }

    static Task<Texture[]> BeginSearch(IEnumerable<Component> components) => Task.Run<Texture[]>(() =>
    {
        var found = new HashSet<Texture>();
        foreach (var component in components)
            try { SearchFields(component, found, UnitSizeOf(component)); }
            // The game changed a list in the meantime; pictures that were missed are loaded when they are drawn.
            catch (InvalidOperationException) { }
        return [.. found];
    });

    /// <summary>Estimates the size of an art unit in canvas or world units, until the picture is drawn; 0 if unknown.</summary>
    static (float Canvas, float World) UnitSizeOf(Component component)
    {
        if (component.transform is RectTransform) return (PictureFrame.ArtUnitsPerWorldUnit, 0);
        if (component is ParticleSystem or SpriteRenderer { Mode: not SpriteMode.Simple }) return default;
        if (component is not SpriteRenderer) return (0, 1); // such as a list of sprites for a renderer
        var scale = 1f;
        for (var at = component.transform; at is not null; at = at.Parent) scale *= MathF.Max(at.LocalScale.X, at.LocalScale.Y);
        return (0, scale);
    }

    static void SearchFields(object owner, HashSet<Texture> found, (float Canvas, float World) unitSize)
    {
        foreach (var field in FieldTable.ArrayOf(owner.GetType())) Search(field.Get(owner), found, unitSize);
    }

    // Don't follow other assets: items and lists refer to each other, so this would find everything.
    static void Search(object? value, HashSet<Texture> found, (float Canvas, float World) unitSize)
    {
        switch (value)
        {
            case Texture texture:
                if (texture.IsPicture && found.Add(texture)) Preload(texture);
                break;
            case Sprite sprite:
                sprite.Texture.ShowAt(unitSize.Canvas / sprite.PixelsPerUnit);
                sprite.Texture.ShowInWorldAt(unitSize.World / sprite.PixelsPerUnit);
                Search(sprite.Texture, found, unitSize);
                break;
            case PropertyValue property: Search(property.Texture, found, unitSize); break;
            case Material material: SearchFields(material, found, unitSize); break;
            case IDictionary dictionary: foreach (var item in dictionary.Values) Search(item, found, unitSize); break;
            case IList list: foreach (var item in list) Search(item, found, unitSize); break;
            case null or EngineObject or string or Delegate or ValueType: break;
            default: SearchFields(value, found, unitSize); break;
        }
    }

    static void Preload(Texture texture)
    {
        if (!texture.StartLoading().IsCompleted) _preloaded.Enqueue((texture, Clock.RealNow));
    }

    /// <summary>Waits for the work as long as this frame allows, and returns whether it is finished.</summary>
    /// <param name="hasStandIn">
    /// Whether a smaller version of the picture can be shown in the meantime, so that no frame has to wait.
    /// </param>
    public static bool WaitFor(Task loading, bool hasStandIn)
    {
        if (hasStandIn && !WaitsForAll)
        {
            // When the camera moves closer, all visible pictures are refined. Spread that over several frames.
            if (!loading.IsCompleted || _refinedFrame == Clock.Frame) return false;
            _refinedFrame = Clock.Frame;
            return true;
        }
        if (loading.IsCompleted) return true;
        if (_frame != Clock.Frame) (_frame, _waited) = (Clock.Frame, TimeSpan.Zero);
        if (!WaitsForAll && _waited >= WaitPerFrame) return false;

        var start = Stopwatch.GetTimestamp();
        Task.WaitAny([loading], WaitsForAll ? Timeout.InfiniteTimeSpan : WaitPerFrame - _waited);
        _waited += Stopwatch.GetElapsedTime(start);
        return loading.IsCompleted;
    }
}
