namespace Engine;

/// <summary>Selects the renderers that a camera sees, and sorts them in drawing order.</summary>
sealed class DrawList
{
    struct Entry
    {
        public ulong Key;
        public int Item;
    }

    readonly List<Renderer> _seen = [];
    Entry[] _entries = new Entry[256], _spare = new Entry[256];
    int _next;

    /// <summary>Collects the visible renderers on the camera's layers, in drawing order.</summary>
    public void Choose(Camera camera) => Choose(camera, new(camera.Layers));

    public void Choose(Camera camera, in DrawFilter filter)
    {
        _seen.Clear();
        _next = 0;
        var frustum = new Frustum(camera);
        var (eye, forward) = (camera.transform.Position, camera.transform.Forward);
        foreach (var renderer in Renderer.Visible)
        {
            if (renderer is null || !filter.Accepts(renderer)) continue;
            var toWorld = renderer.transform.DrawnToWorld;
            if (!frustum.Touches(renderer.BoundsIn(toWorld))) continue;

            if (_seen.Count == _entries.Length)
            {
                Array.Resize(ref _entries, _entries.Length * 2);
                _spare = new Entry[_entries.Length];
            }
            var distance = Vector3.Dot(toWorld.Translation - eye, forward);
            _entries[_seen.Count] = new() { Key = KeyOf(renderer, distance), Item = _seen.Count };
            _seen.Add(renderer);
        }
        Sort();
    }

    /// <summary>Draws all remaining renderers below the given sorting layer and order.</summary>
    public void Draw(Camera camera, Batcher to, int belowLayer = int.MaxValue, int belowOrder = int.MaxValue)
    {
        for (; _next < _seen.Count; _next++)
        {
            var renderer = _seen[_entries[_next].Item];
            if (belowLayer != int.MaxValue && renderer.SortingLayer >= belowLayer) return;
            if (belowOrder != int.MaxValue && renderer.SortingOrder >= belowOrder) return;
            try { renderer.Draw(to, renderer.transform.DrawnToWorld, camera); }
            catch (Exception error) { Log.Exception(error, renderer); }
        }
    }

    /// <summary>
    /// Sorts by layer, then by order, then from far to near. Distances are rounded so that tiny differences don't matter.
    /// </summary>
    static ulong KeyOf(Renderer renderer, float distance)
    {
        const float StepsPerUnit = 1024;
        var layer = (ulong)(Math.Clamp(renderer.SortingLayer, -128, 127) + 128);
        var order = (ulong)(Math.Clamp(renderer.SortingOrder, short.MinValue, short.MaxValue) - short.MinValue);
        var depth = (uint)(int.MaxValue - (long)Math.Clamp(MathF.Round(distance * StepsPerUnit), -1e9f, 1e9f));
        return layer << 48 | order << 32 | depth;
    }

    /// <summary>A stable radix sort, one byte at a time. Bytes that are the same in all keys are skipped.</summary>
    void Sort()
    {
        var count = _seen.Count;
        Span<int> starts = stackalloc int[257];
        for (var shift = 0; shift < 56; shift += 8)
        {
            starts.Clear();
            for (var i = 0; i < count; i++) starts[(int)(_entries[i].Key >> shift & 0xff) + 1]++;
            if (count == 0 || starts[(int)(_entries[0].Key >> shift & 0xff) + 1] == count) continue;

            for (var i = 1; i < 257; i++) starts[i] += starts[i - 1];
            for (var i = 0; i < count; i++) _spare[starts[(int)(_entries[i].Key >> shift & 0xff)]++] = _entries[i];
            (_entries, _spare) = (_spare, _entries);
        }
    }
}

/// <summary>Selects renderers by layer, by their material's queue and, unless the list is null, by their shader's tag.</summary>
public readonly record struct DrawFilter(LayerMask Layers, int QueueFrom = int.MinValue, int QueueTo = int.MaxValue,
    List<string>? ShaderTags = null)
{
    internal bool Accepts(Renderer renderer) =>
        Layers.Contains(renderer.sceneObject.Layer) && renderer.Queue >= QueueFrom && renderer.Queue <= QueueTo
        && (ShaderTags is null || ShaderTags.Contains(renderer.ShaderTag));
}
