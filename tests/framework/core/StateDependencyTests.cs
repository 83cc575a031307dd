/*
 * Checks how a state fills its data getters from the actor it enters on, and what becomes of
 * actions and callbacks handed to it before, during and after its exit. Truck builds an actor with
 * a Tank and, on request, a keyed float; each test drives a Towing or Scripted state by hand.
 * CheckoutInstant enters and exits in one call, while CheckoutEnter leaves the state running until
 * CheckoutExit.
 */
namespace Norvane.Tests;

/// <summary>Getters that a state resolves automatically, and actions that run when it exits.</summary>
public class StateDependencyTests : GameTest
{
    class Tank : DataSet<Tank>;
    class Trailer : DataSet<Trailer>;

    class Driving : MonoStateComponent
    {
        /// <summary>
        /// Already filled when OnGetData runs, so Required can be read there.
        /// </summary>
        [Authored, Resolved] DSGetter<Tank> _tank = new();
        [RunTime] public Tank? Seen;

        protected override void OnGetData() => Seen = _tank.Required;
    }

    class Towing : Driving
    {
        [Resolved]
        public DSVarGetter<float> Speed =
            new(DataSetInstallType.Key, DataSetAddressType.Context) { DictionaryKey = DataAsset.Make<GenericKey>("Pace") };
        [Resolved(Optional = true)] public DSGetter<Trailer> Trailer = new();
        /// <summary>
        /// Has no Resolved attribute, so it stays empty even though the actor carries a Tank.
        /// </summary>
        public DSGetter<Tank> Spare = new();
    }

    class Scripted : MonoStateComponent
    {
        /// <summary>
        /// Hides the base method with a public one, so that a test can call it from outside.
        /// </summary>
        public new void UntilExit(Action undo) => base.UntilExit(undo);
        public new void RegisterUpdate(UpdateMode mode, Action callback) => base.RegisterUpdate(mode, callback);
    }

    static IActor Truck(float? speed)
    {
        IActor truck = new SceneObject("Truck(Clone)").AddComponent<StatelessActor>();
        truck.SetDataSet(new Tank());
        if (speed is { } value) truck.SetDataSet<IVar<float>>(new FloatVar { Value = value }, "Pace");
        return truck;
    }

    [Fact]
    public void Marked_getters_follow_the_actor_of_each_entry()
    {
        var state = new SceneObject("Run").AddComponent<Towing>();
        // One state serves two actors in turn: the second entry must find the second truck's Tank
        // and 2, not what the first one found.
        foreach (var speed in new[] { 1f, 2f })
        {
            var truck = Truck(speed);
            state.CheckoutInstant(truck);
            Assert.Same(truck.GetDataSet<Tank>(), state.Seen);
            Assert.Equal(speed, state.Speed.Value);
            Assert.False(state.Trailer.HasData);
            Assert.False(state.Spare.HasData);
        }
    }

    [Fact]
    public void Missing_data_is_reported_with_blueprint_component_field_and_key()
    {
        var truck = Truck(speed: null);
        var state = new SceneObject("Run").AddComponent<Towing>();
        state.transform.SetParent(truck.transform);

        // Speed is not optional, so the entry itself throws; Spare, which is not marked, throws
        // only when Required is read.
        Assert.StartsWith("Truck/Run: Towing.Speed has no IVar<Single> with key \"Pace\"",
            Assert.Throws<InvalidOperationException>(() => state.CheckoutEnter(truck)).Message);
        Assert.StartsWith("Truck/Run: Towing.Spare has no Tank",
            Assert.Throws<InvalidOperationException>(() => state.Spare.Required).Message);

        var gauge = truck.sceneObject.AddComponent<Gauge>();   // not a state
        Assert.StartsWith("Truck: Gauge.Tank has no Tank", Assert.Throws<InvalidOperationException>(() => gauge.Tank.Required).Message);
    }

    class Gauge : Component
    {
        public DSGetter<Tank> Tank = new();
    }

    [Fact]
    public void Exit_actions_run_once_in_reverse_order_and_at_once_after_the_exit()
    {
        var (state, truck, trace) = (new SceneObject("Run").AddComponent<Scripted>(), Truck(1), "");
        state.CheckoutEnter(truck);
        state.UntilExit(() => trace += "a");
        state.UntilExit(() => trace += "b");
        Assert.Equal("", trace);

        state.CheckoutExit();
        // The exit is over, so c runs at once. It used up b and a, so the next entry and exit add
        // nothing.
        state.UntilExit(() => trace += "c");
        state.CheckoutInstant(truck);
        Assert.Equal("bac", trace);
    }

    [Fact]
    public void A_state_that_has_exited_gets_no_callbacks()
    {
        var (state, truck, calls, wrapper) = (new SceneObject("Run").AddComponent<Scripted>(), Truck(1), 0, new NorvaneActionWrapper());
        state.CheckoutInstant(truck);
        // CheckoutInstant has already exited the state, so both registrations must come to
        // nothing.
        state.RegisterUpdate(UpdateMode.Update, () => calls++);
        state.RegisterToAction(wrapper, () => calls++);
        game.Frames(2);
        wrapper.Invoke();
        Assert.Equal(0, calls);
    }

    [Fact]
    public void An_entry_made_during_the_exit_keeps_its_own_exit_actions()
    {
        var (state, truck, undone) = (new SceneObject("Run").AddComponent<Scripted>(), Truck(1), false);
        state.CheckoutEnter(truck);
        // This action enters the state again while the first exit is still under way. The inner
        // action belongs to that new entry and must wait for the second CheckoutExit.
        state.UntilExit(() =>
        {
            state.CheckoutEnter(truck);
            state.UntilExit(() => undone = true);
        });

        state.CheckoutExit();
        Assert.False(undone);
        state.CheckoutExit();
        Assert.True(undone);
    }
}
