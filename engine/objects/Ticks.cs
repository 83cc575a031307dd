/*
 * Runs three kinds of tick callbacks on components, each from its own list. Add appends a
 * component to the lists that its callback flags ask for and stores the indices in its slots, with
 * which Remove blanks the entries without a search. Blanking instead of shifting keeps indices
 * valid while a run loops over the list. When a run ends, the gaps may be closed, and the
 * components that stay get their new indices.
 */
namespace Engine;

/// <summary>A component's index in each of the three tick lists; −1 if it is not in the list.</summary>
struct TickSlots
{
    /// <summary>
    /// Needed because a default value would hold 0, which is a real index.
    /// </summary>
    public static readonly TickSlots None = new() { Tick = -1, Fixed = -1, Late = -1 };
    public int Tick, Fixed, Late;
}

/// <summary>The active components with ticks, in the order in which they were enabled.</summary>
static class Ticks
{
    static readonly TickList _tick = new(), _fixedTick = new(), _late = new();

    static Ticks() => Statics.OnReset(() =>
    {
        _tick.Clear();
        _fixedTick.Clear();
        _late.Clear();
    });

    public static void Add(Component component)
    {
        if ((component.callbacks & Callbacks.Ticked) != 0) component.slots.Tick = _tick.Add(component);
        if ((component.callbacks & Callbacks.FixedTicked) != 0) component.slots.Fixed = _fixedTick.Add(component);
        if ((component.callbacks & Callbacks.LateTicked) != 0) component.slots.Late = _late.Add(component);
    }

    public static void Remove(Component component)
    {
        _tick.Remove(component.slots.Tick, component);
        _fixedTick.Remove(component.slots.Fixed, component);
        _late.Remove(component.slots.Late, component);
        component.slots = TickSlots.None;
    }

    public static void RunTicks()
    {
        // The count is taken before the loop, so a component added by a callback first ticks in
        // the next run. One removed by a callback reads as null and is skipped.
        var count = _tick.Begin();
        for (var i = 0; i < count; i++)
            if (_tick[i] is { IsStarted: true } component)
                try { component.WhenTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        _tick.End(static (component, slot) => component.slots.Tick = slot);
    }

    public static void RunFixedTicks()
    {
        var count = _fixedTick.Begin();
        for (var i = 0; i < count; i++)
            if (_fixedTick[i] is { IsStarted: true } component)
                try { component.WhenFixedTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        _fixedTick.End(static (component, slot) => component.slots.Fixed = slot);
    }

    public static void RunLateTicks()
    {
        var count = _late.Begin();
        for (var i = 0; i < count; i++)
            if (_late[i] is { IsStarted: true } component)
                try { component.WhenLateTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        _late.End(static (component, slot) => component.slots.Late = slot);
    }

    sealed class TickList
    {
        readonly List<Component?> _items = [];
        int _holes, _depth;

        public Component? this[int index] => _items[index];

        public int Add(Component component)
        {
            _items.Add(component);
            return _items.Count - 1;
        }

        public void Remove(int slot, Component component)
        {
            // Clear leaves the slots in components untouched, so an old slot may lie past the end
            // or point to another component.
            if (slot < 0 || slot >= _items.Count || _items[slot] != component) return;
            _items[slot] = null;
            _holes++;
        }

        public int Begin()
        {
            _depth++;
            return _items.Count;
        }

        /// <summary>Removes the gaps when a quarter of the list is empty.</summary>
        public void End(Action<Component, int> moved)
        {
            // Only the outermost run may compact, as an outer loop still uses its indices. With 8
            // entries, 2 holes stay (8 <= 8), but 3 are closed (12 > 8).
            if (--_depth > 0 || _holes * 4 <= _items.Count) return;
            var next = 0;
            for (var i = 0; i < _items.Count; i++)
                if (_items[i] is { } item)
                {
                    // Order is kept: [A, null, B] becomes [A, B], and B's slot changes from 2 to
                    // 1.
                    moved(item, next);
                    _items[next++] = item;
                }
            _items.RemoveRange(next, _items.Count - next);
            _holes = 0;
        }

        public void Clear()
        {
            _items.Clear();
            _holes = 0;
        }
    }
}
