/*
 * Turns the state after a step into begin, stay and end calls on listener components. TellOfStep
 * runs the full path: both finders report pairs to See, which stamps them with the current sample
 * number, Sort ends pairs with an old stamp, and Tell calls the listeners. TellOfDestruction takes
 * a shorter path that only ends pairs. A live pair is in both _known, for lookup, and _inOrder,
 * for a stable order of events; EndWhere takes it out of both.
 */
namespace Engine;

/// <summary>
/// Tracks which colliders touch and which are inside a trigger. Contacts come from the solver. Triggers use a separate overlap test, so
/// that they work for all types of bodies. Both are checked after each step, and events are raised for the changes: first for pairs that
/// have ended, then for new ones, then for existing ones.
/// </summary>
static class Pairs
{
    /// <summary>
    /// A is the collider with the lower Order; Normal and RelativeVelocity are as seen from A.
    /// Instances are reused through _spare.
    /// </summary>
    sealed class Pair
    {
        public Collider A = null!, B = null!;
        public bool IsTrigger, IsNew;
        public int SeenIn;
        public Vector2 Point, Normal, RelativeVelocity;
    }

    /// <summary>
    /// The flag in the key keeps a contact and a trigger pair of the same two colliders apart.
    /// </summary>
    static readonly Dictionary<(int, int, bool), Pair> _known = [];
    static readonly List<Pair> _inOrder = [], _ended = [], _telling = [];
    static readonly Stack<Pair> _spare = new();
    static readonly List<Collider> _near = [];
    static int _sample;

    /// <summary>
    /// Drops the pairs silently, so listeners get no end events for them.
    /// </summary>
    public static void Clear()
    {
        _known.Clear();
        _inOrder.Clear();
        _ended.Clear();
        _telling.Clear();
    }

    public static void TellOfStep()
    {
        PhysicsWorld.Settle();
        _sample++;
        ReadContacts();
        FindInsideTriggers();
        Sort();
        // Lasts reads HasChanged, so the flags must survive until Sort is done. The list is
        // emptied before Tell, so that colliders added to it by listeners stay for the next step.
        foreach (var collider in PhysicsWorld.ChangedColliders) collider.HasChanged = false;
        PhysicsWorld.ChangedColliders.Clear();
        Tell();
    }

    /// <summary>Raises the exit events for colliders that are about to be destroyed, while they can still be accessed.</summary>
    public static void TellOfDestruction()
    {
        var condemned = Lifecycle.Condemned;
        if (condemned.Count == 0 || _inOrder.Count == 0) return;
        var going = Scratch<Collider>.Rent();
        // The count is read again each round, so entries added while listeners run are handled
        // too.
        for (var i = 0; i < condemned.Count; i++)
        {
            going.Clear();
            if (condemned[i].IsGone) continue;
            if (condemned[i] is SceneObject sceneObject) sceneObject.GetComponentsInChildren(going, includeInactive: true);
            else if (condemned[i] is Collider collider) going.Add(collider);
            if (going.Count == 0) continue;

            // The mark stays set, which keeps both finders from pairing these colliders again.
            foreach (var collider in going) collider.IsEnding = true;
            EndWhere(static pair => pair.A.IsEnding || pair.B.IsEnding);
            foreach (var pair in _ended) _telling.Add(pair);
            _ended.Clear();
            TellEnds();
        }
        Scratch<Collider>.Return(going);
    }

    static void ReadContacts()
    {
        var first = PhysicsWorld.FirstContact;
        // The list is circular and its head is only a marker, so the loop starts behind it and
        // stops on returning to it.
        for (var contact = first.Next; contact != first; contact = contact.Next)
        {
            if (!contact.IsTouching || !contact.Enabled) continue;
            if (contact.FixtureA.Tag is not Collider a || contact.FixtureB.Tag is not Collider b || a.IsEnding || b.IsEnding) continue;
            var pair = See(a, b, isTrigger: false, out var isFirst);
            // Two colliders can have several contacts in one step; the first one supplies the
            // values.
            if (!isFirst) continue;
            contact.GetWorldManifold(out var normal, out var points);
            pair.Point = points[0].ToEngine();
            // The solver's normal points from a to b. If a has Order 7 and b has Order 3, See made
            // b the pair's A, so the normal is reversed.
            pair.Normal = pair.A == a ? normal.ToEngine() : -normal.ToEngine();
            pair.RelativeVelocity = VelocityBefore(pair.B) - VelocityBefore(pair.A);
        }
    }

    static Vector2 VelocityBefore(Collider collider) => collider.Body.OrNull()?.VelocityBefore ?? default;

    /// <summary>Only checks colliders that have moved or changed.</summary>
    static void FindInsideTriggers()
    {
        foreach (var collider in PhysicsWorld.ChangedColliders)
        {
            if (!collider.IsPresent || !collider.JoinsPairs || collider.IsEnding) continue;
            _near.Clear();
            PhysicsWorld.Triggers.Find(collider.Box, _near);
            // A solid collider searches only the triggers, because a trigger pair needs at least
            // one trigger.
            if (collider.IsTrigger) PhysicsWorld.Solids.Find(collider.Box, _near);
            // New pairs join _inOrder as they are found, so sorting here keeps the order of events
            // independent of the tree.
            if (_near.Count > 1) _near.Sort(Collider.ByOrder);
            foreach (var other in _near)
                if (other != collider && CanPair(collider, other) && collider.Meets(other)) See(collider, other, isTrigger: true, out _);
        }
    }

    static bool CanPair(Collider a, Collider b)
    {
        if (!b.JoinsPairs || b.IsEnding) return false;
        var bodyA = a.Body;
        var bodyB = b.Body;
        // This rules out colliders of the same body, and also two that both have no body, since
        // null equals null.
        return bodyA != bodyB;
    }

    /// <summary>
    /// Finds or creates the pair, whichever way round the colliders are given. isFirst is true once
    /// per sample, so a trigger pair found from both sides is still one pair.
    /// </summary>
    static Pair See(Collider a, Collider b, bool isTrigger, out bool isFirst)
    {
        if (b.Order < a.Order) (a, b) = (b, a);
        var key = (a.Order, b.Order, isTrigger);
        if (!_known.TryGetValue(key, out var pair))
        {
            if (!_spare.TryPop(out pair)) pair = new();
            (pair.A, pair.B, pair.IsTrigger, pair.IsNew) = (a, b, isTrigger, true);
            _known.Add(key, pair);
            _inOrder.Add(pair);
            isFirst = true;
        }
        else isFirst = pair.SeenIn != _sample;
        pair.SeenIn = _sample;
        return pair;
    }

    /// <summary>
    /// In sample 12, a pair last seen in 11 ends unless Lasts keeps it.
    /// </summary>
    static void Sort() => EndWhere(static pair => pair.SeenIn != _sample && !Lasts(pair));

    /// <summary>Returns whether a pair still exists although it was not found.</summary>
    static bool Lasts(Pair pair)
    {
        var (a, b) = (pair.A, pair.B);
        if (!a.IsPresent || !b.IsPresent || !a.JoinsPairs || !b.JoinsPairs) return false;
        // Unchanged colliders were not searched, so not being found means nothing for them. If one
        // has changed, the search would have found the pair again.
        if (pair.IsTrigger) return !a.HasChanged && !b.HasChanged && (a.IsTrigger || b.IsTrigger);
        // The solver has no contacts between two bodies that are not dynamic.
        return !a.IsTrigger && !b.IsTrigger && !IsDynamic(a) && !IsDynamic(b) && a.Touches(b);
    }

    static bool IsDynamic(Collider collider) => collider.Body is { Type: BodyType.Dynamic };

    /// <summary>
    /// Closes the gaps in place and keeps the order: if q is over, p, q, r becomes p, r and the
    /// last slot is cut off. The key is rebuilt from A and B, so this must run before TellEnds
    /// clears them.
    /// </summary>
    static void EndWhere(Predicate<Pair> isOver)
    {
        var next = 0;
        for (var i = 0; i < _inOrder.Count; i++)
        {
            var pair = _inOrder[i];
            if (isOver(pair))
            {
                _known.Remove((pair.A.Order, pair.B.Order, pair.IsTrigger));
                _ended.Add(pair);
            }
            else _inOrder[next++] = pair;
        }
        _inOrder.RemoveRange(next, _inOrder.Count - next);
    }

    static void Tell()
    {
        _telling.AddRange(_ended);
        _ended.Clear();
        TellEnds();

        _telling.AddRange(_inOrder);
        foreach (var pair in _telling)
            if (pair.IsNew) Tell(pair, Moment.Begin);
        foreach (var pair in _telling)
            if (!pair.IsNew) Tell(pair, Moment.Stay);
        // Resetting this before the second loop would give a new pair its stay event in the same
        // step.
        foreach (var pair in _telling) pair.IsNew = false;
        _telling.Clear();
    }

    static void TellEnds()
    {
        foreach (var pair in _telling) Tell(pair, Moment.End);
        // Spare pairs must not keep colliders in memory, so the references are cleared once all
        // listeners were told.
        foreach (var pair in _telling)
        {
            (pair.A, pair.B) = (null!, null!);
            _spare.Push(pair);
        }
        _telling.Clear();
    }

    enum Moment { Begin, Stay, End }

    static void Tell(Pair pair, Moment moment)
    {
        Tell(pair, moment, pair.A, pair.B, pair.Normal, pair.RelativeVelocity);
        Tell(pair, moment, pair.B, pair.A, -pair.Normal, -pair.RelativeVelocity);
    }

    static void Tell(Pair pair, Moment moment, Collider own, Collider other, Vector2 normal, Vector2 velocity)
    {
        // A destroyed receiver gets nothing. A destroyed other collider only suppresses begin and
        // stay, so that the end still arrives.
        if (own.IsGone || moment != Moment.End && other.IsGone) return;
        var wanted = pair.IsTrigger ? Callbacks.Triggers : Callbacks.Contacts;
        Tell(own.sceneObject, wanted, pair, moment, own, other, normal, velocity);
        // The comparison avoids telling an object twice when it holds both the collider and its
        // body.
        if (own.Body?.sceneObject is { } above && above != own.sceneObject) Tell(above, wanted, pair, moment, own, other, normal, velocity);
    }

    static void Tell(SceneObject receiver, Callbacks wanted, Pair pair, Moment moment, Collider own, Collider other, Vector2 normal,
        Vector2 velocity)
    {
        var components = receiver.ComponentList;
        // Indexing instead of foreach lets a listener add or remove components without breaking
        // the loop.
        for (var i = 0; i < components.Count; i++)
        {
            var component = components[i];
            // The casts below depend on these flags matching the interfaces that the component
            // implements.
            if ((component.callbacks & wanted) == 0 || component.IsGone) continue;
            try
            {
                if (pair.IsTrigger) Call((ITriggerListener)component, moment, other);
                else Call((IContactListener)component, moment, new Contact(own, other, pair.Point, normal, velocity));
            }
            catch (Exception error) { Log.Exception(error, component); }
        }
    }

    static void Call(ITriggerListener listener, Moment moment, Collider other)
    {
        if (moment == Moment.Begin) listener.WhenTriggerEntered(other);
        else if (moment == Moment.Stay) listener.WhenTriggerStayed(other);
        else listener.WhenTriggerExited(other);
    }

    static void Call(IContactListener listener, Moment moment, in Contact contact)
    {
        if (moment == Moment.Begin) listener.WhenContactBegan(contact);
        else if (moment == Moment.Stay) listener.WhenContactStayed(contact);
        else listener.WhenContactEnded(contact);
    }
}
