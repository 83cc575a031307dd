using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics;

namespace Engine;

/// <summary>
/// Gets pictures ready on worker threads: those of a scene or blueprint when it is first cloned, and any other when it is
/// first drawn. A frame waits a moment for a picture that is not ready, then goes on without it. Pictures that are
/// no longer drawn are freed.
/// </summary>
static class PicturePreloader
{
    /// <summary>Long enough to read a few cached pictures, too short to drop a frame.</summary>
    static readonly TimeSpan WaitPerFrame = TimeSpan.FromMilliseconds(6);
    /// <summary>In seconds. Most of what a blueprint names and has not shown by then is for rare occasions.</summary>
    const float KeptUndrawn = 30;
    /// <summary>In seconds. Longer than most runs with their visit to the base, so what is seen every round stays.</summary>
    internal const float KeptUploaded = 180;
    /// <summary>The same for large pictures. There are few, most belong to one place, panel or kind of bomb, and they take up to 5 MB each.</summary>
    const float LargeKeptUploaded = 60;
    const float SecondsBetweenTidyings = 10;

    /// <summary>The pictures that each tree names.</summary>
    static readonly Dictionary<SceneObject, Task<Texture[]>> searched = [];
    /// <summary>The trees that were cloned since the last look for undrawn pictures.</summary>
    static readonly HashSet<SceneObject> cloned = [];
    static readonly HashSet<Texture> uploaded = [];
    static readonly ConcurrentQueue<(Texture Texture, float Time)> preloaded = new();
    static int frame = -1, refinedFrame = -1;
    static TimeSpan waited;
    static float tidiedAt;

    static PicturePreloader() => Statics.OnReset(() =>
    {
        searched.Clear();
        cloned.Clear();
        uploaded.Clear();
        preloaded.Clear();
        (frame, refinedFrame) = (-1, -1);
        tidiedAt = 0;
        WaitsForAll = false;
    });

    /// <summary>Set while a picture is drawn that will not be drawn again, such as a screenshot: it waits for everything.</summary>
    public static bool WaitsForAll { get; set; }

    /// <summary>Starts on the pictures that the components of a blueprint or scene name; later, only on those that were unloaded.</summary>
    public static void Preload(SceneObject tree)
    {
        if (!Gpu.IsOpen || !tree.IsBlueprint || !cloned.Add(tree)) return;
        if (!searched.TryGetValue(tree, out var search)) searched[tree] = BeginSearch(tree.GetComponentsInChildren<Component>(includeInactive: true));
        else if (search.IsCompletedSuccessfully)
            foreach (var texture in search.Result)
                if (texture.WasUnloaded) Preload(texture);
    }

    public static void NoteUploaded(Texture picture) => uploaded.Add(picture);

    /// <summary>Frees pictures and what the driver left every few seconds, since the next clean-up may be a long run away.</summary>
    public static void Tidy()
    {
        if (Clock.RealNow - tidiedAt < SecondsBetweenTidyings) return;
        tidiedAt = Clock.RealNow;
        DropUndrawn();
        Task.Run(ProcessMemory.Trim); // takes some milliseconds
    }

    /// <summary>Frees the pictures that have waited long to be drawn, or to be drawn again.</summary>
    public static void DropUndrawn(float keptUploaded = KeptUploaded)
    {
        while (preloaded.TryPeek(out var first) && Clock.RealNow - first.Time > KeptUndrawn && preloaded.TryDequeue(out _))
            if (Assets.HoldersOf(first.Texture) == 0) first.Texture.DropPreloaded();
        var (oldest, oldestLarge) = (Clock.RealNow - keptUploaded, Clock.RealNow - Math.Min(keptUploaded, LargeKeptUploaded));
        uploaded.RemoveWhere(picture => picture.UnloadIfUndrawnSince(picture.IsLarge ? oldestLarge : oldest));
        cloned.Clear();
    }

    static Task<Texture[]> BeginSearch(IEnumerable<Component> components) => Task.Run<Texture[]>(() =>
    {
        var found = new HashSet<Texture>();
        foreach (var component in components)
            try { SearchFields(component, found, UnitSizeOf(component)); }
            catch (InvalidOperationException) { } // the game changed a list meanwhile; drawing asks for what was missed
        return [.. found];
    });

    /// <summary>A guess, until it is drawn, at how many canvas or world units a unit of its art covers; 0 if there is no telling.</summary>
    static (float Canvas, float World) UnitSizeOf(Component component)
    {
        if (component.transform is RectTransform) return (PictureFrame.ArtUnitsPerWorldUnit, 0);
        if (component is ParticleSystem or SpriteRenderer { Mode: not SpriteMode.Simple }) return default;
        if (component is not SpriteRenderer) return (0, 1); // a choice of pictures for some renderer
        var scale = 1f;
        for (var at = component.transform; at is not null; at = at.Parent) scale *= MathF.Max(at.LocalScale.X, at.LocalScale.Y);
        return (0, scale);
    }

    static void SearchFields(object owner, HashSet<Texture> found, (float Canvas, float World) unitSize)
    {
        foreach (var field in FieldTable.ArrayOf(owner.GetType())) Search(field.Get(owner), found, unitSize);
    }

    // Other assets are not followed: through items and lists, everything reaches everything.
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
        if (!texture.StartLoading().IsCompleted) preloaded.Enqueue((texture, Clock.RealNow));
    }

    /// <summary>Waits for the work as long as this frame can afford, and returns whether it is done.</summary>
    /// <param name="hasStandIn">Whether a coarser picture can be shown meanwhile, so that no frame has to wait.</param>
    public static bool WaitFor(Task loading, bool hasStandIn)
    {
        if (hasStandIn && !WaitsForAll)
        {
            // When the camera comes nearer, all that it sees becomes finer. That is spread over as many frames.
            if (!loading.IsCompleted || refinedFrame == Clock.Frame) return false;
            refinedFrame = Clock.Frame;
            return true;
        }
        if (loading.IsCompleted) return true;
        if (frame != Clock.Frame) (frame, waited) = (Clock.Frame, TimeSpan.Zero);
        if (!WaitsForAll && waited >= WaitPerFrame) return false;

        var start = Stopwatch.GetTimestamp();
        Task.WaitAny([loading], WaitsForAll ? Timeout.InfiniteTimeSpan : WaitPerFrame - waited);
        waited += Stopwatch.GetElapsedTime(start);
        return loading.IsCompleted;
    }
}
