namespace Engine;

/// <summary>
/// The values that the clips of one player animate below its object. Finds each value once, blends all playing clips, and writes the
/// result. The layers are applied in order, each over the previous ones.
/// </summary>
sealed class ClipPose(SceneObject root)
{
    sealed class Slot(EngineObject owner, AnimatedMember member)
    {
        public readonly EngineObject Owner = owner;
        public readonly AnimatedMember Member = member;
        public bool IsMasked, IsMoved, WasMoved;

        // The value without any clip, the result, and which of its numbers were animated in this frame and in the last one.
        public Vector4 Rest, Value, Moved, LastMoved;
        // The numbers that are written every frame, even if no clip animates them.
        public Vector4 Held;
        public bool IsHeld;
        public object? RestWhole, Whole;

        // The blended value of the current layer so far, and its weight.
        public Vector4 Blended, Weight;
        public object? BlendedWhole;
        public float WholeWeight, BestWeight;
    }

    readonly List<Slot> _slots = [];
    readonly Dictionary<AnimationClip, Slot?[]> _bound = [];
    readonly List<IAnimated> _listeners = [];
    readonly Dictionary<(BodyMask, Slot), bool> _masked = [];
    BodyMask? _layerMask;

    /// <summary>Whether clips move and rotate the object itself. If not, another component does it, using their speed.</summary>
    public bool MovesRoot { get; set; } = true;

    /// <summary>Finds all values again after objects have been added or replaced.</summary>
    public void Rebind()
    {
        _bound.Clear();
        _masked.Clear();
        // Values that are found again keep their rest value.
        _slots.RemoveAll(static slot => slot.Owner.IsGone);
        foreach (var slot in _slots) (slot.IsHeld, slot.Held) = (false, default);
    }

    /// <summary>Stores the object's current look as the rest pose, from which clips are blended.</summary>
    public void Capture()
    {
        foreach (var slot in _slots) Capture(slot);
    }

    static void Capture(Slot slot)
    {
        if (slot.Owner.IsGone) return;
        if (slot.Member.Width > 0) slot.Rest = slot.Member.Read(slot.Owner);
        else slot.RestWhole = slot.Member.ReadWhole(slot.Owner);
    }

    public void Begin()
    {
        foreach (var slot in _slots)
        {
            (slot.Value, slot.Whole, slot.Moved) = (slot.Rest, slot.RestWhole, default);
            slot.IsMoved = false;
        }
    }

    public void BeginLayer(BodyMask? mask = null)
    {
        _layerMask = mask.OrNull();
        foreach (var slot in _slots)
        {
            (slot.Blended, slot.Weight, slot.BlendedWhole, slot.WholeWeight, slot.BestWeight) = (default, default, null, 0, 0);
            slot.IsMasked = IsMasked(slot);
        }
    }

    bool IsMasked(Slot slot)
    {
        if (_layerMask is null) return false;
        if (!_masked.TryGetValue((_layerMask, slot), out var isOutside))
            _masked[(_layerMask, slot)] = isOutside = !_layerMask.Contains(root.transform,
                (slot.Owner as Component)?.transform ?? ((SceneObject)slot.Owner).transform);
        return isOutside;
    }

    /// <summary>Adds the values of a clip at the given time to the layer.</summary>
    public void Add(AnimationClip clip, float time, float weight)
    {
        if (weight <= 0) return;
        var places = Bind(clip);
        var tracks = clip.Tracks;
        for (var i = 0; i < tracks.Length; i++)
        {
            if (places[i] is not { IsMasked: false } slot) continue;
            slot.IsMoved = true;
            if (slot.Member.Width == 0)
            {
                slot.WholeWeight += weight;
                if (weight < slot.BestWeight) continue;
                (slot.BestWeight, slot.BlendedWhole) = (weight, tracks[i].WholeAt(time));
                continue;
            }
            // A running average: each new clip counts by its share of the total weight so far.
            var added = tracks[i].Channels * weight;
            slot.Weight += added;
            slot.Blended = Numbers.Mix(slot.Blended, tracks[i].At(time), added / Vector4.Max(slot.Weight, new(1e-9f)), slot.Member.IsAngle);
        }
    }

    /// <summary>Blends the finished layer over the previous ones.</summary>
    public void EndLayer(float weight = 1)
    {
        foreach (var slot in _slots)
        {
            if (slot.Member.Width == 0)
            {
                if (slot.WholeWeight * weight >= 0.5f) slot.Whole = slot.BlendedWhole;
                continue;
            }
            if (slot.Weight == Vector4.Zero) continue;
            slot.Moved = Vector4.Max(slot.Moved, slot.Weight);
            slot.Value = Numbers.Mix(slot.Value, slot.Blended, Vector4.Min(slot.Weight, Vector4.One) * weight, slot.Member.IsAngle);
        }
    }

    /// <summary>Writes the animated values. Values that are no longer animated can be returned to rest.</summary>
    public void Write(bool returnsToRest)
    {
        for (var i = 0; i < _slots.Count; i++)
        {
            var slot = _slots[i];
            var isDue = slot.IsMoved || slot.IsHeld || returnsToRest && slot.WasMoved;
            var moved = returnsToRest ? Vector4.Max(Vector4.Max(slot.Moved, slot.LastMoved), slot.Held) : slot.Moved;
            (slot.WasMoved, slot.LastMoved) = (slot.IsMoved, slot.Moved);
            if (!isDue || slot.Owner.IsGone) continue;
            try { Write(slot, moved); }
            catch (Exception error) { Log.Exception(error, slot.Owner); }
        }
        for (var i = 0; i < _listeners.Count; i++)
            try { if (_listeners[i].IsAlive()) _listeners[i].WhenAnimated(); }
            catch (Exception error) { Log.Exception(error, _listeners[i] as EngineObject); }
    }

    static void Write(Slot slot, Vector4 moved)
    {
        var width = slot.Member.Width;
        if (width == 0)
        {
            slot.Member.WriteWhole(slot.Owner, slot.Whole);
            return;
        }
        // Keep the current value of numbers that no clip animates, because code may change them.
        var value = slot.Value;
        if (moved.X == 0 || width > 1 && moved.Y == 0 || width > 2 && moved.Z == 0 || width > 3 && moved.W == 0)
        {
            var now = slot.Member.Read(slot.Owner);
            if (moved.X == 0) value.X = now.X;
            if (moved.Y == 0) value.Y = now.Y;
            if (moved.Z == 0) value.Z = now.Z;
            if (moved.W == 0) value.W = now.W;
        }
        slot.Member.Write(slot.Owner, value);
    }

    /// <summary>Finds the values that the clip animates, if that has not been done yet.</summary>
    public void Prepare(AnimationClip clip) => Bind(clip);

    /// <summary>Makes sure that all values of the clip are written every frame, whether it plays or not.</summary>
    public void Hold(AnimationClip clip)
    {
        var places = Bind(clip);
        for (var i = 0; i < places.Length; i++)
            if (places[i] is { } slot) (slot.IsHeld, slot.Held) = (true, Vector4.Max(slot.Held, clip.Tracks[i].Channels));
    }

    Slot?[] Bind(AnimationClip clip) => _bound.TryGetValue(clip, out var places) ? places : BindNew(clip);

    Slot?[] BindNew(AnimationClip clip) => _bound[clip] = [.. clip.Tracks.Select(track => Find(track, clip))];

    Slot? Find(ClipTrack track, AnimationClip clip)
    {
        if (track.IsOwnMotion && !MovesRoot) return null;
        if (track.FindOwner(root) is not { } owner)
        {
            Log.Warning($"The clip {clip.name} moves {track.Name}, which {root.name} does not have.", root);
            return null;
        }
        if (_slots.Find(slot => slot.Owner == owner && slot.Member == track.Member) is { } known) return known;

        var added = new Slot(owner, track.Member);
        Capture(added);
        (added.Value, added.Whole, added.IsMasked) = (added.Rest, added.RestWhole, IsMasked(added));
        _slots.Add(added);
        if (owner is IAnimated listener && !_listeners.Contains(listener)) _listeners.Add(listener);
        return added;
    }
}
