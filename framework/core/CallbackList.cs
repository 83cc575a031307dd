namespace Norvane;

/// <summary>
/// An ordered list of tick callbacks. Invoking iterates over a snapshot and guards each callback. The array is copied only if a callback
/// is removed during an invocation.
/// </summary>
public sealed class CallbackList
{
    readonly Dictionary<Action, int> _last = [];
    Action?[] _slots = new Action?[16];
    /// <summary>The array that the last such invocation has finished with, kept for the next copy.</summary>
    Action?[]? _spare;
    int[] _earlier = new int[16];
    int _count, _holes;
    bool _isInUse;

    public int Count => _count - _holes;

    public void Add(Action callback)
    {
        // An invocation in progress stops before the new slot.
        if (_count == _slots.Length) Grow();
        _earlier[_count] = _last.GetValueOrDefault(callback, -1);
        _last[callback] = _count;
        _slots[_count++] = callback;
    }

    /// <summary>Removes the last occurrence of the callback.</summary>
    public void Remove(Action callback)
    {
        if (!_last.TryGetValue(callback, out var place)) return;
        Detach();
        if (_earlier[place] >= 0) _last[callback] = _earlier[place];
        else _last.Remove(callback);
        _slots[place] = null;
        _holes++;
    }

    public void Invoke()
    {
        if (_holes * 2 > _count && !_isInUse) CloseGaps();
        var current = _slots;
        var end = _count;
        var wasInUse = _isInUse;
        _isInUse = true;
        for (var i = 0; i < end; i++)
        {
            if (current[i] is not { } callback) continue;
            try { callback(); }
            catch (Exception error) { Log.Exception(error, callback.Target as EngineObject); }
        }
        _isInUse = wasInUse && current == _slots;
        if (wasInUse || current == _slots) return;
        Array.Clear(current);
        _spare = current;
    }

    public void Clear()
    {
        _last.Clear();
        _slots = new Action?[16];
        _earlier = new int[16];
        _count = _holes = 0;
        _isInUse = false;
    }

    void Grow()
    {
        Array.Resize(ref _slots, _slots.Length * 2);
        Array.Resize(ref _earlier, _earlier.Length * 2);
        _isInUse = false;
    }

    // Copy on write: the invocation in progress keeps iterating over the old array.
    void Detach()
    {
        if (!_isInUse) return;
        var copy = _spare?.Length == _slots.Length ? _spare : new Action?[_slots.Length];
        Array.Copy(_slots, copy, _count);
        (_slots, _spare) = (copy, null);
        _isInUse = false;
    }

    void CloseGaps()
    {
        var end = _count;
        _last.Clear();
        _count = _holes = 0;
        for (var i = 0; i < end; i++)
        {
            if (_slots[i] is not { } callback) continue;
            _slots[i] = null;
            Add(callback);
        }
    }
}
