/*
 * Keeps a list of the enabled 3D colliders, answers overlap and ray queries against it, and raises
 * begin, stay and end events for touching pairs. Colliders enter and leave the list as they are
 * enabled and disabled, and their shapes are computed from their transforms on demand, so movement
 * needs no notification. Queries become a RoundedBox or a ray of unit direction, tested against
 * each collider that the filter admits. The step handler compares the current pairs with the
 * remembered ones and tells listeners on both colliders' objects and their bodies' objects. A
 * second handler ends the pairs of condemned objects before destruction.
 */
namespace Engine;

/// <summary>The result of a 3D raycast. The collider is null if nothing was hit.</summary>
public readonly record struct CastHit3D(Collider3D? Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    [MemberNotNullWhen(true, nameof(Collider))]
    public bool IsHit => Collider is not null;

    public static implicit operator bool(in CastHit3D hit) => hit.IsHit;
}

/// <summary>For components that respond to 3D triggers, on the object of either collider or its body.</summary>
public interface ITriggerListener3D
{
    void WhenTriggerEntered(Collider3D other) { }
    void WhenTriggerStayed(Collider3D other) { }
    void WhenTriggerExited(Collider3D other) { }
}

/// <summary>For components that respond when two 3D colliders touch and neither is a trigger.</summary>
public interface IContactListener3D
{
    void WhenContactBegan(Contact3D contact) { }
    void WhenContactStayed(Contact3D contact) { }
    void WhenContactEnded(Contact3D contact) { }
}

/// <summary>A 3D contact, as seen by one of the two colliders.</summary>
public readonly record struct Contact3D(Collider3D Own, Collider3D Other)
{
    public Body3D? Body => Other.Body;
    /// <summary>The object of the other collider's body, or that of the collider if it has no body.</summary>
    public SceneObject SceneObject => Other.Body.OrNull()?.sceneObject ?? Other.sceneObject;
}

/// <summary>Queries and events for 3D colliders. There are only a few of them in the game, so each query tests all of them.</summary>
public static class Physics3D
{
    /// <summary>
    /// Sorted by when they were enabled, which can differ from Order.
    /// </summary>
    static readonly List<Collider3D> _present = [];
    static readonly HashSet<(int, int)> _ignored = [];
    /// <summary>
    /// The pairs as of the last step, with the lower Order first. The value is whether the pair was
    /// told as a trigger.
    /// </summary>
    static readonly Dictionary<(Collider3D A, Collider3D B), bool> _touching = [];
    static readonly List<(Collider3D A, Collider3D B, bool IsTrigger)> _ended = [], _lasting = [], _begun = [];
    static readonly List<(RoundedBox Solid, Body3D? Body)> _solids = [];
    /// <summary>
    /// Equal distances are decided by Order, so the result doesn't depend on which collider was
    /// enabled first. Both hits must have a collider.
    /// </summary>
    static readonly Comparison<CastHit3D> _byDistance = (a, b) =>
        a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Collider!.Order.CompareTo(b.Collider!.Order);

    /// <summary>
    /// Runs before the first use of the class, so enabling the first collider is enough to register
    /// the event handlers.
    /// </summary>
    static Physics3D()
    {
        Statics.OnReset(() =>
        {
            _present.Clear();
            _ignored.Clear();
            _touching.Clear();
        });
        Loop.Add(Phase.StepEvents, TellOfStep);
        Loop.Add(Phase.BeforeDestruction, TellOfDestruction);
    }

    public static int OverlapSphere(Vector3 center, float radius, QueryFilter filter, Collider3D[] buffer) =>
        Overlap(new(center, Quaternion.Identity, default, radius), filter, buffer);

    /// <summary>
    /// A box without a radius is empty if any side is 0, and then finds nothing.
    /// </summary>
    public static int OverlapBox(Vector3 center, Vector3 halfSize, Quaternion rotation, QueryFilter filter, Collider3D[] buffer) =>
        Overlap(new(center, rotation, halfSize, 0), filter, buffer);

    /// <summary>Tests a capsule between the centres of its two ends.</summary>
    public static int OverlapCapsule(Vector3 from, Vector3 to, float radius, QueryFilter filter, Collider3D[] buffer)
    {
        // The radius comes on top of this: from y = 0 to y = 4 with radius 1, half is 2 and the
        // capsule spans y = -1 to 5. If both points are equal there is no axis to turn to, and the
        // shape is a sphere.
        var half = Vector3.Distance(from, to) / 2;
        var rotation = half > 0 ? Rotations.FromTo(Vector3.UnitY, to - from, Quaternion.Identity) : Quaternion.Identity;
        return Overlap(new((from + to) / 2, rotation, new(0, half, 0), radius), filter, buffer);
    }

    /// <summary>Returns the first hit.</summary>
    public static CastHit3D Raycast(Vector3 origin, Vector3 direction, float length, QueryFilter filter)
    {
        var best = default(CastHit3D);
        if (!Prepare(ref direction)) return best;
        foreach (var collider in _present)
            if (Hits(collider, origin, direction, length, filter, out var hit) && (!best.IsHit || _byDistance(hit, best) < 0)) best = hit;
        return best;
    }

    /// <summary>Returns all hits, sorted by distance.</summary>
    public static int Raycast(Vector3 origin, Vector3 direction, float length, QueryFilter filter, CastHit3D[] buffer)
    {
        if (!Prepare(ref direction)) return 0;
        var hits = Scratch<CastHit3D>.Rent();
        foreach (var collider in _present)
            if (Hits(collider, origin, direction, length, filter, out var hit)) hits.Add(hit);
        hits.Sort(_byDistance);
        // Sorting came first, so a short buffer loses the farthest hits: with room for two, hits
        // at 5, 1 and 3 give 1 and 3.
        var count = Math.Min(hits.Count, buffer.Length);
        hits.CopyTo(0, buffer, 0, count);
        Scratch<CastHit3D>.Return(hits);
        return count;
    }

    /// <summary>
    /// Casts many rays from one point, and writes the first hit of each to the same index. Directions must have a length of 1.
    /// </summary>
    public static void Raycast(Vector3 origin, ReadOnlySpan<Vector3> directions, float length, QueryFilter filter, Span<CastHit3D> hits)
    {
        var near = Scratch<(Collider3D Collider, RoundedBox Solid)>.Rent();
        // A sphere around everything the rays can reach. Colliders outside it are dropped once
        // instead of for each ray, and the shapes of the others are computed only once.
        var reach = new RoundedBox(origin, Quaternion.Identity, default, length);
        foreach (var collider in _present)
            if (Admits(filter, collider) && collider.Solid is var solid && solid.Overlaps(reach)) near.Add((collider, solid));
        for (var i = 0; i < directions.Length; i++)
        {
            hits[i] = default;
            foreach (var (collider, solid) in near)
                if (Hits(collider, solid, origin, directions[i], length, out var hit) && (!hits[i].IsHit || _byDistance(hit, hits[i]) < 0))
                    hits[i] = hit;
        }
        Scratch<(Collider3D, RoundedBox)>.Return(near);
    }

    /// <summary>Disables or enables events between two colliders.</summary>
    public static void IgnorePair(Collider3D a, Collider3D b, bool ignore = true)
    {
        // Only events heed this; queries still find both colliders. If the pair is touching, the
        // next step raises its end events.
        if (ignore) _ignored.Add(KeyOf(a, b));
        else _ignored.Remove(KeyOf(a, b));
    }

    internal static void Enter(Collider3D collider) => _present.Add(collider);
    /// <summary>
    /// Pairs of this collider stay in _touching, so that the next step finds them missing and ends
    /// them.
    /// </summary>
    internal static void Leave(Collider3D collider) => _present.Remove(collider);

    static (int, int) KeyOf(Collider3D a, Collider3D b) => a.Order < b.Order ? (a.Order, b.Order) : (b.Order, a.Order);

    /// <summary>
    /// Layers has one bit per layer: 0b1010 admits layers 1 and 3.
    /// </summary>
    static bool Admits(QueryFilter filter, Collider3D collider) =>
        (filter.Layers & 1 << collider.sceneObject.Layer) != 0 && (filter.WithTriggers || !collider.IsTrigger);

    static int Overlap(in RoundedBox shape, QueryFilter filter, Collider3D[] buffer)
    {
        var count = 0;
        foreach (var collider in _present)
        {
            // A result as large as the buffer can mean that more colliders overlap. Which ones are
            // kept depends on the order of enabling, not on distance.
            if (count == buffer.Length) break;
            if (Admits(filter, collider) && collider.Solid.Overlaps(shape)) buffer[count++] = collider;
        }
        return count;
    }

    static bool Prepare(ref Vector3 direction)
    {
        var length = direction.Length();
        // Written as a negation so that NaN is rejected along with zero.
        if (!(length > 0)) return false;
        direction /= length;
        return true;
    }

    static bool Hits(Collider3D collider, Vector3 origin, Vector3 direction, float length, QueryFilter filter, out CastHit3D hit)
    {
        hit = default;
        return Admits(filter, collider) && Hits(collider, collider.Solid, origin, direction, length, out hit);
    }

    static bool Hits(Collider3D collider, in RoundedBox solid, Vector3 origin, Vector3 direction, float length, out CastHit3D hit)
    {
        hit = default;
        if (!solid.Stops(origin, direction, length, out var way)) return false;
        var point = origin + direction * way;
        // From a point just outside, the direction to the nearest surface point is the inverse normal.
        var outside = point - direction * 0.001f;
        var normal = outside - solid.Nearest(outside);
        // If the ray starts inside, way is 0 and there is no surface to take a normal from, so the
        // hit faces back along the ray. Otherwise, a ray along +x from x = -5 to a unit sphere at
        // the origin stops at -1, steps back to -1.001, and gets the normal (-1, 0, 0).
        hit = new(collider, point, way > 0 && normal.LengthSquared() > 0 ? Vector3.Normalize(normal) : -direction, way);
        return true;
    }

    static void TellOfStep()
    {
        // Without colliders there may still be remembered pairs that have to end.
        if (_present.Count == 0 && _touching.Count == 0) return;
        _solids.Clear();
        // Uses the same indexes as _present, which holds because listeners are only called after
        // the pairs have been collected.
        foreach (var collider in _present) _solids.Add((collider.Solid, collider.Body));

        for (var i = 0; i < _present.Count; i++)
            for (var j = i + 1; j < _present.Count; j++)
            {
                // Also skips two colliders that both have no body, since null equals null. At
                // least one of a pair needs a body.
                if (_solids[i].Body == _solids[j].Body || !_solids[i].Solid.Overlaps(_solids[j].Solid)) continue;
                var (a, b) = (_present[i], _present[j]);
                // Matches the order of the keys in _touching and _ignored.
                if (a.Order > b.Order) (a, b) = (b, a);
                if (_ignored.Contains((a.Order, b.Order))) continue;
                var isTrigger = a.IsTrigger || b.IsTrigger;
                // If the trigger flag changed while touching, the pair counts as begun, and the
                // loop below ends its old kind. Listeners then get a contact end followed by a
                // trigger enter, or the reverse.
                if (_touching.TryGetValue((a, b), out var was) && was == isTrigger) _lasting.Add((a, b, isTrigger));
                else _begun.Add((a, b, isTrigger));
            }
        foreach (var (pair, isTrigger) in _touching)
            if (!_lasting.Contains((pair.A, pair.B, isTrigger))) _ended.Add((pair.A, pair.B, isTrigger));

        // Must come before adding the begun pairs: a pair that changed its kind is in both lists,
        // and would otherwise be forgotten and begin again in the next step.
        foreach (var (a, b, _) in _ended) _touching.Remove((a, b));
        foreach (var (a, b, isTrigger) in _begun) _touching[(a, b)] = isTrigger;
        Tell(_ended, Moment.End);
        Tell(_begun, Moment.Begin);
        Tell(_lasting, Moment.Stay);
    }

    /// <summary>Raises the exit events for objects that are about to be destroyed, while they can still be accessed.</summary>
    static void TellOfDestruction()
    {
        if (_touching.Count == 0) return;
        foreach (var condemned in Lifecycle.Condemned)
            foreach (var (pair, isTrigger) in _touching)
                if (Holds(condemned, pair.A) || Holds(condemned, pair.B)) _ended.Add((pair.A, pair.B, isTrigger));
        if (_ended.Count == 0) return;
        // Forgotten here so that the next step doesn't end them a second time.
        foreach (var (a, b, _) in _ended) _touching.Remove((a, b));
        Tell(_ended, Moment.End);

        // A condemned component matches only if it is the collider itself; a condemned object
        // matches through the hierarchy, as long as its transform can still be used.
        static bool Holds(EngineObject condemned, Collider3D collider) =>
            condemned == collider || condemned is SceneObject { IsGone: false } root && collider.transform.IsChildOf(root.transform);
    }

    enum Moment { Begin, Stay, End }

    static void Tell(List<(Collider3D A, Collider3D B, bool IsTrigger)> pairs, Moment moment)
    {
        for (var i = 0; i < pairs.Count; i++)
        {
            var (a, b, isTrigger) = pairs[i];
            Tell(a, b, isTrigger, moment);
            Tell(b, a, isTrigger, moment);
        }
        // The callers add to these shared lists without clearing them first, so they must be left
        // empty.
        pairs.Clear();
    }

    static void Tell(Collider3D own, Collider3D other, bool isTrigger, Moment moment)
    {
        // An earlier listener may have destroyed either one. Only end events may pass on a
        // collider that is gone, because the other side still has to learn that the touch is over.
        if (own.IsGone || moment != Moment.End && other.IsGone) return;
        Tell(own.sceneObject, own, other, isTrigger, moment);
        // A body on the collider's own object has already been told by the line above.
        if (own.Body?.sceneObject is { } above && above != own.sceneObject) Tell(above, own, other, isTrigger, moment);
    }

    static void Tell(SceneObject receiver, Collider3D own, Collider3D other, bool isTrigger, Moment moment)
    {
        var components = receiver.ComponentList;
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            // Caught for each component, so that a failing listener doesn't keep the rest from
            // being told.
            try
            {
                if (isTrigger && component is ITriggerListener3D listener)
                {
                    if (moment == Moment.Begin) listener.WhenTriggerEntered(other);
                    else if (moment == Moment.Stay) listener.WhenTriggerStayed(other);
                    else listener.WhenTriggerExited(other);
                }
                else if (!isTrigger && component is IContactListener3D toucher)
                {
                    if (moment == Moment.Begin) toucher.WhenContactBegan(new(own, other));
                    else if (moment == Moment.Stay) toucher.WhenContactStayed(new(own, other));
                    else toucher.WhenContactEnded(new(own, other));
                }
            }
            catch (Exception error) { Log.Exception(error, component); }
        }
    }
}
