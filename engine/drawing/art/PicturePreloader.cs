using System.Collections;
using System.Collections.Concurrent;
using System.Diagnostics;

namespace Engine;

/// <summary>
/// Gets pictures ready on worker threads: those of a scene or blueprint when it is first cloned, and any other when it is
/// first drawn. A frame waits a moment for a picture that is not ready, then goes on without it.
/// </summary>
static class PicturePreloader
{
    /// <summary>Long enough to read a few cached pictures, too short to drop a frame.</summary>
    static readonly TimeSpan WaitPerFrame = TimeSpan.FromMilliseconds(6);
    /// <summary>In seconds. Most of what a blueprint names and has not shown by then is for rare occasions.</summary>
    const float KeptUndrawn = 60;

    static readonly HashSet<SceneObject> searched = [];
    static readonly ConcurrentQueue<(Texture Texture, float Time)> preloaded = new();
    static int frame = -1;
    static TimeSpan waited;

    static PicturePreloader() => Statics.OnReset(() =>
    {
        searched.Clear();
        preloaded.Clear();
        frame = -1;
        WaitsForAll = false;
    });

    /// <summary>Set while a picture is drawn that will not be drawn again, such as a screenshot: it waits for everything.</summary>
    public static bool WaitsForAll { get; set; }

    /// <summary>Starts on the pictures that the components of a blueprint or scene name. Only the first call for a tree does work.</summary>
    public static void Preload(SceneObject tree)
    {
        if (!Gpu.IsOpen || !tree.IsBlueprint || !searched.Add(tree)) return;
        var components = tree.GetComponentsInChildren<Component>(includeInactive: true);
        Task.Run(() =>
        {
            foreach (var component in components)
                try { SearchFields(component); }
                catch (InvalidOperationException) { } // the game changed a list meanwhile; drawing asks for what was missed
        });
    }

    /// <summary>Frees the pictures that have waited long to be drawn.</summary>
    public static void DropUndrawn()
    {
        while (preloaded.TryPeek(out var oldest) && Clock.RealNow - oldest.Time > KeptUndrawn && preloaded.TryDequeue(out _))
            if (Assets.HoldersOf(oldest.Texture) == 0) oldest.Texture.DropPreloaded();
    }

    static void SearchFields(object owner)
    {
        foreach (var field in FieldTable.ArrayOf(owner.GetType())) Search(field.Get(owner));
    }

    // Other assets are not followed: through items and lists, everything reaches everything.
    static void Search(object? value)
    {
        switch (value)
        {
            case Texture texture:
                if (!texture.StartLoading().IsCompleted) preloaded.Enqueue((texture, Clock.RealNow));
                break;
            case Sprite sprite: Search(sprite.Texture); break;
            case PropertyValue property: Search(property.Texture); break;
            case Material material: SearchFields(material); break;
            case IDictionary dictionary: foreach (var item in dictionary.Values) Search(item); break;
            case IList list: foreach (var item in list) Search(item); break;
            case null or EngineObject or string or Delegate or ValueType: break;
            default: SearchFields(value); break;
        }
    }

    /// <summary>Waits for the work as long as this frame can afford, and returns whether it is done.</summary>
    public static bool WaitFor(Task loading)
    {
        if (loading.IsCompleted) return true;
        if (frame != Clock.Frame) (frame, waited) = (Clock.Frame, TimeSpan.Zero);
        if (!WaitsForAll && waited >= WaitPerFrame) return false;

        var start = Stopwatch.GetTimestamp();
        Task.WaitAny([loading], WaitsForAll ? Timeout.InfiniteTimeSpan : WaitPerFrame - waited);
        waited += Stopwatch.GetElapsedTime(start);
        return loading.IsCompleted;
    }
}
