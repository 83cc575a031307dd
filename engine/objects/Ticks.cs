namespace Engine;

/// <summary>A component's index in each of the three tick lists; −1 if it is not in the list.</summary>
struct TickSlots
{
    public static readonly TickSlots None = new() { Tick = -1, Fixed = -1, Late = -1 };
    public int Tick, Fixed, Late;
}

/// <summary>The active components with ticks, in the order in which they were enabled.</summary>
static class Ticks
{
    static readonly TickList tick = new(), fixedTick = new(), late = new();

    static Ticks() => Statics.OnReset(() =>
    {
        tick.Clear();
        fixedTick.Clear();
        late.Clear();
    });

    public static void Add(Component component)
    {
        if ((component.callbacks & Callbacks.Ticked) != 0) component.slots.Tick = tick.Add(component);
        if ((component.callbacks & Callbacks.FixedTicked) != 0) component.slots.Fixed = fixedTick.Add(component);
        if ((component.callbacks & Callbacks.LateTicked) != 0) component.slots.Late = late.Add(component);
    }

    public static void Remove(Component component)
    {
        tick.Remove(component.slots.Tick, component);
        fixedTick.Remove(component.slots.Fixed, component);
        late.Remove(component.slots.Late, component);
        component.slots = TickSlots.None;
    }

    public static void RunTicks()
    {
        var count = tick.Begin();
        for (var i = 0; i < count; i++)
            if (tick[i] is { IsStarted: true } component)
                try { component.WhenTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        tick.End(static (component, slot) => component.slots.Tick = slot);
    }

    public static void RunFixedTicks()
    {
        var count = fixedTick.Begin();
        for (var i = 0; i < count; i++)
            if (fixedTick[i] is { IsStarted: true } component)
                try { component.WhenFixedTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        fixedTick.End(static (component, slot) => component.slots.Fixed = slot);
    }

    public static void RunLateTicks()
    {
        var count = late.Begin();
        for (var i = 0; i < count; i++)
            if (late[i] is { IsStarted: true } component)
                try { component.WhenLateTicked(); }
                catch (Exception error) { Log.Exception(error, component); }
        late.End(static (component, slot) => component.slots.Late = slot);
    }

    sealed class TickList
    {
        readonly List<Component?> items = [];
        int holes, depth;

        public Component? this[int index] => items[index];

        public int Add(Component component)
        {
            items.Add(component);
            return items.Count - 1;
        }

        public void Remove(int slot, Component component)
        {
            if (slot < 0 || slot >= items.Count || items[slot] != component) return;
            items[slot] = null;
            holes++;
        }

        public int Begin()
        {
            depth++;
            return items.Count;
        }

        /// <summary>Removes the gaps when a quarter of the list is empty.</summary>
        public void End(Action<Component, int> moved)
        {
            if (--depth > 0 || holes * 4 <= items.Count) return;
            var next = 0;
            for (var i = 0; i < items.Count; i++)
                if (items[i] is { } item)
                {
                    moved(item, next);
                    items[next++] = item;
                }
            items.RemoveRange(next, items.Count - next);
            holes = 0;
        }

        public void Clear()
        {
            items.Clear();
            holes = 0;
        }
    }
}
