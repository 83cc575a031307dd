namespace Norvane;

/// <summary>
/// An ordered list of tick callbacks. Invoking iterates over a snapshot and guards each callback. The array is copied only if a callback
/// is removed during an invocation.
/// </summary>
public sealed class CallbackList
{
    readonly Dictionary<Action, int> last = [];
    Action?[] slots = new Action?[16];
    /// <summary>The array that the last such invocation has finished with, kept for the next copy.</summary>
    Action?[]? spare;
    int[] earlier = new int[16];
    int count, holes;
    bool isInUse;

    public int Count => count - holes;

    public void Add(Action callback)
    {
        // An invocation in progress stops before the new slot.
        if (count == slots.Length) Grow();
        earlier[count] = last.GetValueOrDefault(callback, -1);
        last[callback] = count;
        slots[count++] = callback;
    }

    /// <summary>Removes the last occurrence of the callback.</summary>
    public void Remove(Action callback)
    {
        if (!last.TryGetValue(callback, out var place)) return;
        Detach();
        if (earlier[place] >= 0) last[callback] = earlier[place];
        else last.Remove(callback);
        slots[place] = null;
        holes++;
    }

    public void Invoke()
    {
        if (holes * 2 > count && !isInUse) CloseGaps();
        var current = slots;
        var end = count;
        var wasInUse = isInUse;
        isInUse = true;
        for (var i = 0; i < end; i++)
        {
            if (current[i] is not { } callback) continue;
            try { callback(); }
            catch (Exception error) { Log.Exception(error, callback.Target as EngineObject); }
        }
        isInUse = wasInUse && current == slots;
        if (wasInUse || current == slots) return;
        Array.Clear(current);
        spare = current;
    }

    public void Clear()
    {
        last.Clear();
        slots = new Action?[16];
        earlier = new int[16];
        count = holes = 0;
        isInUse = false;
    }

    void Grow()
    {
        Array.Resize(ref slots, slots.Length * 2);
        Array.Resize(ref earlier, earlier.Length * 2);
        isInUse = false;
    }

    // Copy on write: the invocation in progress keeps iterating over the old array.
    void Detach()
    {
        if (!isInUse) return;
        var copy = spare?.Length == slots.Length ? spare : new Action?[slots.Length];
        Array.Copy(slots, copy, count);
        (slots, spare) = (copy, null);
        isInUse = false;
    }

    void CloseGaps()
    {
        var end = count;
        last.Clear();
        count = holes = 0;
        for (var i = 0; i < end; i++)
        {
            if (slots[i] is not { } callback) continue;
            slots[i] = null;
            Add(callback);
        }
    }
}
