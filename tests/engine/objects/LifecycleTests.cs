/*
 * Checks how scene objects, components and assets behave when they are created, cloned, destroyed,
 * ticked, reparented and searched. Each test opens a HeadlessHost, builds a small tree and moves
 * time on by calling Frames. Family supplies the two-level blueprint that several tests clone, and
 * its Witness components write their callbacks into the shared static trace. Tests that read the
 * trace clear it first and then compare its entries in order. The remaining component and asset
 * classes hold the kinds of field that a clone has to copy, redirect or leave out.
 */
using System.Runtime.CompilerServices;

namespace Engine.Tests;

public class LifecycleTests
{
    /// <summary>
    /// Static, so that nested components can reach it without a reference to the test. It outlives
    /// a single test, so a test must clear it before the part it examines; xUnit runs the tests of
    /// one class one after another, which keeps their entries apart.
    /// </summary>
    static readonly List<string> trace = [];

    class Witness : Component
    {
        protected internal override void WhenCreated() => trace.Add(name + " created");
        protected internal override void WhenEnabled() => trace.Add(name + " enabled");
        protected internal override void WhenStarted() => trace.Add(name + " started");
        protected internal override void WhenDisabled() => trace.Add(name + " disabled");
        protected internal override void WhenDestroyed() => trace.Add(name + " destroyed");
    }

    class Ticker : Component
    {
        public int Ticks, FixedTicks, LateTicks;
        protected internal override void WhenTicked() => Ticks++;
        protected internal override void WhenFixedTicked() => FixedTicks++;
        protected internal override void WhenLateTicked() => LateTicks++;
    }

    /// <summary>
    /// Holds references into its own tree, once directly and once through a list, next to a private
    /// authored field and a public run-time one. The authored value starts at 1 so that a copied 7
    /// can be told from a freshly initialised field.
    /// </summary>
    class Pointing : Component
    {
        public Witness? Inside;
        public List<Component> Many = [];
        [Authored] int _secret = 1;
        [RunTime] public int Live;
        public int Secret { get => _secret; set => _secret = value; }
    }

    /// <summary>
    /// Returns the parent; its child is reached through GetChild(0). Both carry a Witness, so one
    /// pass over the tree leaves two entries, the parent's before the child's.
    /// </summary>
    static SceneObject Family()
    {
        var parent = SceneObject.Unplaced("parent");
        var child = SceneObject.Unplaced("child");
        child.transform.SetParent(parent.transform, false);
        parent.AddComponent<Witness>();
        child.AddComponent<Witness>();
        parent.MakeBlueprint();
        return parent;
    }

    [Fact]
    public void A_clone_lives_from_created_to_destroyed_in_order()
    {
        using var game = new HeadlessHost();
        trace.Clear();
        var blueprint = Family();
        // Building and marking a blueprint runs no callbacks; they belong to its clones.
        Assert.Empty(trace);

        var clone = Objects.Clone(blueprint);
        // The whole tree is created before any of it is enabled. The suffix goes to the root's
        // name alone, so the child is still plain "child".
        Assert.Equal(["parent(Clone) created", "child created", "parent(Clone) enabled", "child enabled"], trace);

        trace.Clear();
        game.Frames();
        Assert.Equal(["parent(Clone) started", "child started"], trace);

        trace.Clear();
        Objects.Destroy(clone);
        // Destroy only requests the end. The object counts as alive until the next frame has run
        // the callbacks.
        Assert.True(clone.IsAlive());
        game.Frames();
        Assert.Equal(["parent(Clone) disabled", "child disabled", "parent(Clone) destroyed", "child destroyed"], trace);
        Assert.False(clone.IsAlive());
    }

    [Fact]
    public void A_reference_to_a_part_of_a_destroyed_tree_does_not_keep_the_rest_in_memory()
    {
        using var game = new HeadlessHost();
        var (kept, sibling) = DestroyFamily();
        game.Frames(); // for those that were waiting for their start
        GC.Collect();
        // This is WeakReference.IsAlive, which asks whether the garbage collector has reclaimed
        // the sibling, not whether the engine has destroyed it.
        Assert.False(sibling.IsAlive);
        Assert.Equal("kept", kept.name);

        // Not inlined, or its local variables would keep the siblings alive.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static (Witness Kept, WeakReference Sibling) DestroyFamily()
        {
            var parent = new SceneObject("parent");
            var (kept, sibling) = (new SceneObject("kept", parent.transform), new SceneObject("sibling", parent.transform));
            // The first witness leaves as a strong reference and the second as a weak one. If the
            // kept witness still led to its parent or sibling after destruction, the weak
            // reference would stay alive.
            var witnesses = (kept.AddComponent<Witness>(), new WeakReference(sibling.AddComponent<Witness>()));
            Objects.DestroyNow(parent);
            return witnesses;
        }
    }

    [Fact]
    public void Objects_born_inactive_wait_for_their_first_activation()
    {
        using var game = new HeadlessHost();
        trace.Clear();
        var blueprint = Family();
        // The clone takes over the inactive flag, so it is born silent.
        blueprint.SetActive(false);
        var clone = Objects.Clone(blueprint);
        var gone = 0;
        clone.Gone += _ => gone++;
        Assert.Empty(trace);

        clone.SetActive(true);
        // Two objects with two callbacks each: created and enabled for parent and child.
        Assert.Equal(4, trace.Count);

        var never = Objects.Clone(blueprint);
        never.Gone += _ => gone++;
        trace.Clear();
        Objects.DestroyNow(never);
        Assert.Empty(trace);
        // The first clone is still alive, so the single count comes from the second: Gone is
        // raised even for an object whose components were never created and therefore stay silent.
        Assert.Equal(1, gone);
    }

    [Fact]
    public void A_clone_copies_authored_fields_and_leads_references_inside_the_tree_to_the_copies()
    {
        using var game = new HeadlessHost();
        var blueprint = Family();
        var pointing = blueprint.AddComponent<Pointing>();
        pointing.Inside = blueprint.transform.GetChild(0).GetComponent<Witness>();
        // The list contains the component that owns it, so copying has to cope with a cycle and
        // still lead this entry to the copy.
        pointing.Many = [pointing.Inside!, pointing];
        pointing.Secret = 7;
        pointing.Live = 5;

        // Cloning a component copies its whole tree and returns the matching component of the
        // copy.
        var copy = Objects.Clone(pointing);
        Assert.Same(copy.transform.GetChild(0).GetComponent<Witness>(), copy.Inside);
        Assert.Equal([copy.Inside!, copy], copy.Many);
        // The authored 7 is carried over, while the run-time 5 is left behind and the copy starts
        // from 0.
        Assert.Equal((7, 0), (copy.Secret, copy.Live));
    }

    /// <summary>
    /// A struct that mixes a list to be duplicated, a reference to be redirected and a run-time
    /// field to be skipped, so those rules are also tested inside values.
    /// </summary>
    struct Pouch
    {
        public List<int> Coins;
        public Component? Owner;
        [RunTime] public int Opened;
    }

    class Gear { public int Weight; }
    /// <summary>
    /// Stored in a field of type Gear, so the copier must go by the type of the object and not by
    /// that of the field, or Hidden would be lost.
    /// </summary>
    class Helmet : Gear { public Pouch Hidden; }

    class Belt : List<int>;

    class Packed : Component
    {
        public Gear? Worn;
        /// <summary>
        /// The copy's own initialiser also yields 8 and 9. Copying must replace these and not
        /// append to them, or the list would hold four numbers.
        /// </summary>
        public Belt Belt = [8, 9];
        public Dictionary<string, Pouch> Pouches = [];
        /// <summary>
        /// Starts at 4 while the test sets the source to null, which shows that null is copied over
        /// an initial value.
        /// </summary>
        public int? Limit = 4;
    }

    [Fact]
    public void A_clone_is_the_same_before_and_after_its_copiers_are_compiled()
    {
        using var game = new HeadlessHost();
        var packed = Family().AddComponent<Packed>();
        // The pouch is stored twice, in the helmet and in the dictionary. Both values share one
        // Coins list, and its copies must be separate from that list.
        var pouch = new Pouch { Coins = [1, 2], Owner = packed, Opened = 3 };
        (packed.Worn, packed.Pouches["left"], packed.Limit) = (new Helmet { Weight = 5, Hidden = pouch }, pouch, null);

        // Runs one round more than CopyCount.Enough. Waiting for the copiers at the end of a round
        // settles their compilation before the next clone, so the same assertions meet both ways
        // of copying.
        for (var round = 0; round <= CopyCount.Enough; round++)
        {
            var copy = Objects.Clone(packed);
            var helmet = Assert.IsType<Helmet>(copy.Worn);
            Assert.Equal(5, helmet.Weight);
            Assert.Null(copy.Limit);
            Assert.Equal([8, 9], copy.Belt);
            Assert.NotSame(packed.Belt, copy.Belt);
            Assert.All([helmet.Hidden, copy.Pouches["left"]], copied =>
            {
                Assert.Equal([1, 2], copied.Coins);
                Assert.NotSame(pouch.Coins, copied.Coins);
                Assert.Same(copy, copied.Owner);
                Assert.Equal(0, copied.Opened);
            });
            Cloner.WaitForCopiers();
        }
    }

    [Fact]
    public void Ticks_begin_with_the_first_whole_frame()
    {
        using var game = new HeadlessHost();
        var ticker = new SceneObject("ticker").AddComponent<Ticker>();
        game.Frames(3, 0.02f);
        // Three frames bring three ticks but two fixed ticks, because the first frame does not yet
        // contain a step.
        Assert.Equal((3, 2, 3), (ticker.Ticks, ticker.FixedTicks, ticker.LateTicks));

        ticker.enabled = false;
        game.Frames();
        Assert.Equal(3, ticker.Ticks);

        ticker.enabled = true;
        // With time standing still, ticks go on from 3 to 5 while fixed ticks stay at 2.
        Clock.Scale = 0;
        game.Frames(2);
        Assert.Equal((5, 2), (ticker.Ticks, ticker.FixedTicks));
    }

    /// <summary>
    /// The scales cover a plain parent, a mirrored one and an uneven one. Together with the
    /// parent's quarter turn they make the child's local pose differ from its world pose, which
    /// must not change.
    /// </summary>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(-1, 1)]
    [InlineData(2, 0.5)]
    public void Reparenting_keeps_the_world_pose(float x, float y)
    {
        using var game = new HeadlessHost();
        var parent = new SceneObject("parent").transform;
        parent.Position = new(3, 4, 0);
        parent.Angle = 90;
        parent.LocalScale = new(x, y, 1);
        var child = new SceneObject("child").transform;
        child.Position = new(1, 2, 3);
        child.Angle = 30;
        child.SetParent(parent);
        Assert.Equal(0, (child.Position - new Vector3(1, 2, 3)).Length(), 4);
        Assert.Equal(30, child.Angle, 3);
        Assert.Equal(1, child.WorldScale.X, 4);

        // A scale of zero cannot be inverted, so no pose is demanded here, only finite numbers.
        // One NaN or infinity in either vector would spoil the sum.
        parent.LocalScale = Vector3.Zero;
        child.SetParent(null);
        Assert.True(float.IsFinite(child.LocalPosition.Length() + child.LocalScale.Length()));
    }

    [Fact]
    public void Components_are_found_around_an_object_without_a_trace_in_memory()
    {
        using var game = new HeadlessHost();
        var parent = new SceneObject("parent") { Tag = "home" };
        var hidden = new SceneObject("hidden", parent.transform);
        var child = new SceneObject("child", parent.transform);
        foreach (var one in new[] { parent, hidden, child }) one.AddComponent<Witness>();
        hidden.SetActive(false);
        var found = new List<Witness>();
        string Names(Action search)
        {
            found.Clear();
            search();
            return string.Join(' ', found.Select(witness => witness.name));
        }

        Assert.Equal("parent child", Names(() => parent.GetComponentsInChildren(found)));
        Assert.Equal("parent hidden child", Names(() => parent.GetComponentsInChildren(found, includeInactive: true)));
        // The search upwards starts at the object itself, so the order is the reverse of the one
        // downwards.
        Assert.Equal("child parent", Names(() => child.GetComponentsInParent(found)));
        Assert.Equal("parent child", string.Join(' ', Objects.FindAll<Witness>().Select(witness => witness.name)));
        Assert.Equal((parent, null), (Objects.FindByTag("home"), Objects.FindByTag("away")));
        // The search begins at an inactive object, so even its own witness is passed over.
        Assert.Null(hidden.GetComponentInChildren<Witness>());

        // A blueprint is not in a scene, so only its own flags count.
        var blueprint = Family();
        Assert.True(blueprint.transform.GetChild(0).sceneObject.IsActive);
        blueprint.SetActive(false);
        Assert.False(blueprint.transform.GetChild(0).sceneObject.IsActive);

        // Room in advance, so that growth of the result list cannot count as garbage of the
        // search.
        found.Capacity = 16;
        void Search()
        {
            found.Clear();
            _ = (child.GetComponent<Witness>(), child.TryGetComponent<Ticker>(out _), child.GetComponentInParent<Ticker>(),
                parent.GetComponentInChildren<Ticker>(), child.RecallComponent<Witness>());
            parent.GetComponentsInChildren(found);
        }
        // One run before measuring keeps the costs of a first call out of the count.
        Search();
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 100; i++) Search();
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    class Recipe : DataAsset
    {
        public List<int> Steps = [];
        [RunTime] public int Cooked;
        public event Action? Done;
        /// <summary>
        /// Only the declaring class can look into an event, so this tells the test whether a
        /// handler came along with the copy.
        /// </summary>
        public bool IsHeard => Done is not null;
    }

    [Fact]
    public void A_cloned_asset_copies_only_authored_values()
    {
        using var game = new HeadlessHost();
        var recipe = DataAsset.Make<Recipe>("soup");
        (recipe.Steps, recipe.Cooked) = ([1, 2], 5);
        recipe.Done += () => { };
        var copy = Objects.Clone(recipe);
        copy.Steps.Add(3);
        Assert.False(copy.Equals(recipe) || copy.IsHeard);
        // Adding 3 to the copy leaves the source with two steps, so the list was duplicated and
        // not shared.
        Assert.Equal((2, 0, "soup(Clone)"), (recipe.Steps.Count, copy.Cooked, copy.name));
    }
}
