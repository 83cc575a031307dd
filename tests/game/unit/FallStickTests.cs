/*
 * Checks when a hard landing sticks the unit to the ground, and what frees it again. The
 * constructor loads a unit with the control state and three effects, begins it and collects the
 * requested explosions in cracks. Land then fakes a contact, and the tests read two signs:
 * movement is frozen while the unit sticks, and a crack is requested when it comes to rest.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class FallStickTests : UnitYard
{
    readonly List<ExplosionSignalArgs> cracks = [];
    readonly BasePhysicsStatsDataset motion;
    readonly IBlastrixMovementController movement;

    /// <summary>
    /// Loads a content file of the game itself, so the effects extend the real base effect and not
    /// a copy.
    /// </summary>
    static ContentFile GameFile(string path) => new(path, Path.Combine(Folders.Content, path));

    public FallStickTests()
    {
        // The area, from (50, 0) to (52, 2), is registered under the name that the state's
        // stickForbiddenArea refers to, before the unit is loaded.
        GlobalDataSets.SetDataSet("Station", new ListDataSet<Rect> { List = { new(50, 0, 2, 2) } });
        Load("""{ "type": "State_BlastrixFallStickControl", "stickForbiddenArea": "Station" },""",
            """
            "EffectApplyAbleManifest", "Collision2DEnterCollector",
            { "type": "MNF_BlastrixFallStick", "Collision2DController": ".", "EffectToSpawnOnStick": "HardLanding" }
            """, "", "",
            ContentFile.FromText("places.json", """{ "list": "GenericKey", "assets": ["Station"] }"""),
            GameFile("signals/Blasts.json"), GameFile("signals/Cameras.json"), GameFile("core/effects/Effect.json"),
            ContentFile.FromText("HardLanding.json", """{ "blueprint": { "extends": "Effect", "children": [{ "name": "Passed", "components": ["State_BlastrixStickEffect"] }] } }"""),
            ContentFile.FromText("Slide.json", """
                { "blueprint": { "extends": "Effect", "children": [{ "name": "Passed", "components": [{ "type": "State_BlastrixStickEffect", "stickMovementDistance": 2 }] }] } }
                """),
            ContentFile.FromText("Moment.json", """
                { "blueprint": { "extends": "Effect", "children": [
                    { "name": "Passed", "components": [{ "type": "State_BlastrixStickEffect", "longestStick": 0.4 }] }] } }
                """));
        // The two data sets are read from the unit, so it has to exist and run first.
        Begin();
        (motion, movement) = (unit.GetDataSet<BasePhysicsStatsDataset>(), unit.GetDataSet<IBlastrixMovementController>());
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, crack) => cracks.Add(crack));
    }

    /// <summary>
    /// Lands the unit at a given speed by reporting a contact with a new object. otherSpeed moves
    /// that object sideways.
    /// </summary>
    void Land(float speed, float otherSpeed = 0)
    {
        // The event is sufficient; the unit does not need to touch the ground.
        var ground = new SceneObject("Ground").AddComponent<CircleCollider>();
        ground.transform.Position = new(20, 0, 0);
        ground.sceneObject.AddComponent<Body>().Velocity = new(otherSpeed, 0);
        // The fall speed has to be in place before the contact is reported, as the impact is
        // judged from it and not from a real fall.
        motion.LatestVelocity = new(0, -speed, 0);
        IContactListener listener = unit.GetComponent<Collision2DEnterCollector>()!;
        listener.WhenContactBegan(new(unit.GetComponent<Collider>()!, ground, default, default, default));
    }

    [Theory]
    [InlineData("", 7, 0, false)]       // not quite hard enough
    [InlineData("", 7.5f, 0, true)]
    [InlineData("", 9, 3, false)]       // the object that it hits is moving too
    [InlineData("gun", 9, 0, false)]
    [InlineData("bomb", 9, 0, false)]
    [InlineData("blocked", 9, 0, false)]
    [InlineData("station", 9, 0, false)]
    [InlineData("quiet area", 9, 0, false)]
    public void A_hard_landing_sticks_the_unit(string hindrance, float speed, float otherSpeed, bool sticks)
    {
        // Each word sets up one thing that must prevent sticking at 9, a speed that is well above
        // the needed one. (51, 1) is the middle of the station's area.
        if (hindrance == "gun") unit.GetDataSet<DS_BlastrixFallStick>().DisablingMains.Add(this);
        else if (hindrance == "bomb") Drop("Blast", out _);
        else if (hindrance == "blocked") Data.ExplosionBlockers.Add(unit);
        else if (hindrance == "station") unit.transform.Position = new(51, 1, 0);
        else if (hindrance == "quiet area") new SceneObject("Area").AddComponent<UsableItemModificationArea>();
        Land(speed, otherSpeed);
        Assert.Equal(sticks, movement.IsMovementFrozen);
        // A landing that does not stick must not crack the ground either.
        Assert.Equal(sticks ? 1 : 0, cracks.Count);
    }

    [Fact]
    public void The_stuck_unit_stays_until_the_next_touch_has_ended()
    {
        Land(9);
        var (crack, input) = (Assert.Single(cracks), unit.GetDataSet<DS_InputDataset>());
        // The crack is an explosion request with damage 0.
        Assert.Equal((70, 2, 0), (crack.ExplosionShape, crack.ExplosionRadius, crack.Damage));
        game.Seconds(1);
        input.HasInput = true;
        game.Seconds(1);
        // A held touch does not free the unit by itself, however long it was stuck before. The
        // touch has to end.
        Assert.True(movement.IsMovementFrozen);
        input.HasInput = false;
        // The release is not immediate: the unit is still stuck one frame after the touch has
        // ended and free within three.
        game.Frames(1);
        Assert.True(movement.IsMovementFrozen);
        game.Frames(2);
        Assert.False(movement.IsMovementFrozen);
        Assert.Null(Objects.FindFirst<State_BlastrixStickEffect>());

        // With keys, firing does not release the unit.
        Land(9);
        input.HasInput = true;
        Drop("Blast", out _);
        // The input is still held, so this release follows the drop and not the end of a touch.
        game.Frames(3);
        Assert.False(movement.IsMovementFrozen);
        // Lets the bomb finish, because an active bomb would prevent the next landing from
        // sticking.
        game.Seconds(1);

        // Stopping the unit also releases it.
        Land(9);
        unit.StopIfNot();
        Assert.False(movement.IsMovementFrozen);
        Assert.Empty(errors);
    }

    /// <summary>
    /// The Moment effect has a longestStick of 0.4. With the input held since before the landing,
    /// the unit is stuck at 0.3 seconds and free at 0.5.
    /// </summary>
    [Fact]
    public void Held_keys_can_free_the_stuck_unit_after_a_moment()
    {
        unit.GetDataSet<DS_BlastrixFallStick>().EffectToSpawnOnStick = Assets.Find<SceneObject>("Moment")!;
        unit.GetDataSet<DS_InputDataset>().HasInput = true;
        Land(9);
        game.Seconds(0.3f);
        Assert.True(movement.IsMovementFrozen);
        game.Seconds(0.2f);
        Assert.False(movement.IsMovementFrozen);
        Assert.Null(Objects.FindFirst<State_BlastrixStickEffect>());
    }

    /// <summary>
    /// The slide covers 2 units at the landing speed. At 8 it takes 2 / 8 = 0.25 seconds. At 0.5
    /// the lower limit of 1 applies, so it takes 2 seconds and not 4.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 2)]    // at least one unit per second
    [InlineData(8, 0.25f)]
    public void The_unit_can_slide_before_it_sticks(float speed, float seconds)
    {
        unit.GetDataSet<DS_BlastrixFallStick>().EffectToSpawnOnStick = Assets.Find<SceneObject>("Slide")!;
        // Without this, the landing at 0.5 would be too soft to count.
        unit.GetDataSet<DS_BlastrixFallStick>().MinimumFallSpeed = 0;
        Land(speed);
        game.Seconds(seconds - 0.1f);
        // The crack must wait for the end of the slide. It is checked 0.1 seconds before and after
        // that moment, and its position shows the full 2 units downwards.
        Assert.Empty(cracks);
        game.Seconds(0.2f);
        Assert.Equal(-2, Assert.Single(cracks).Position.Y, 0.2f);
    }
}
