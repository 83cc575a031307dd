using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>A unit that can crawl, and rock on which it crawls.</summary>
public class MotionTests : GameTest
{
    readonly CoreActor unit;
    readonly Body body;
    readonly DS_InputDataset input;
    readonly IBlastrixMovementController movement;

    public MotionTests()
    {
        Content.Load([
            ContentFile.FromText("layers/Layers.json",
                """{ "ForeGround": { "number": 6 }, "Player": { "number": 7, "touches": ["ForeGround"] } }"""),
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["MoveSpeed", "Fuel"] }"""),
            ContentFile.FromText("Skin.json", """{ "type": "Surface", "Friction": 0.1 }"""),
            ContentFile.FromText("Unit.json", """
                { "blueprint": {
                    "layer": "Player",
                    "components": [
                      { "type": "CoreActor" }, "CoreManifest", "BasePhysicsManifest", "MNF_Input",
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "MoveSpeed", "current": 3 } },
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Fuel" } },
                      { "type": "ACS_BlastrixMovementController", "defaultMovementModule": "crawl" },
                      { "type": "Body", "drag": 1 }, { "type": "CircleCollider", "radius": 0.2, "surface": "Skin" } ],
                    "children": [
                      { "name": "crawl", "components": [{ "type": "CoreActor", "running": "Crawling" }, "CoreManifest", { "type": "MNF_BlastrixMovementModule_Default", "baseMovementRayAngle": 22 }],
                        "children": [{ "name": "Crawling", "components": [{ "type": "State_BlastrixMovementControl",
                          "movementSpeed": { "address": "ContextUser", "key": "MoveSpeed" }, "fuel": { "address": "ContextUser", "key": "Fuel" } }] }] }] } }
                """),
            ContentFile.FromText("Module.json", """
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", "MNF_BlastrixMovementModule"],
                    "children": [{ "name": "Run", "components": [{ "type": "State_TakeOverBlastrixMovement", "movement": { "address": "ContextUser" } }] }] } }
                """)], typeof(Actor).Assembly, typeof(BasePhysicsDataSet).Assembly);
        unit = Objects.Clone(Assets.Find<SceneObject>("Unit")!).GetComponent<CoreActor>()!;
        unit.InitializeIfNot();
        unit.BeginIfNot();
        body = unit.GetComponent<Body>()!;
        input = unit.GetDataSet<DS_InputDataset>();
        movement = unit.GetDataSet<IBlastrixMovementController>();
    }

    CoreActor Module(string name, MovementModulePriority priority)
    {
        var module = Objects.Clone(Assets.Find<SceneObject>("Module")!).GetComponent<CoreActor>()!;
        module.name = name;
        module.UserActor = unit;
        module.InitializeIfNot();
        module.GetDataSet<DS_BlastrixMovementModule>().ModulePriority = priority;
        return module;
    }

    static Transform Rock(float x, float y, float width, float height)
    {
        var rock = new SceneObject("Rock") { Layer = 6 };
        rock.transform.Position = new(x + width / 2, y + height / 2, 0);
        rock.AddComponent<BoxCollider>().Size = new(width, height);
        return rock.transform;
    }

    void Steer(float x, float strength = 1)
    {
        (input.InputDirection, input.Input) = (new(x, 0), strength);
        input.HasDirectionalInput = x != 0;
    }

    [Theory]
    // Plus requests control, minus releases it. The second text is what controls the unit after each step.
    [InlineData("+bomb -bomb",
                "bomb  crawl")]
    [InlineData("+bomb +rune -bomb -rune",
                "bomb  bomb  rune  crawl")]
    [InlineData("+rune +bomb +rune -rune -bomb", // requested twice, but still a single request
                "rune  bomb  bomb  bomb  crawl")]
    [InlineData("+rune +charm +rune -rune -charm", // the latest one with the same priority
                "rune  charm rune  charm crawl")]
    [InlineData("+bomb -rune +bomb -bomb -bomb",
                "bomb  bomb  bomb  crawl crawl")]
    [InlineData("+bomb stop begin -bomb", // the remaining request still counts, and the unit is not blocked
                "bomb  none bomb  crawl")]
    [InlineData("stop +rune begin -rune stop begin",
                "none rune  rune  crawl none crawl")]
    public void The_strongest_module_drives(string steps, string drivers)
    {
        CoreActor[] modules = [(CoreActor)movement.DefaultModule, Module("rune", MovementModulePriority.Rune),
            Module("charm", MovementModulePriority.Rune), Module("bomb", MovementModulePriority.Bomb)];
        var told = "crawl";
        movement.ActiveModuleChanged += (old, now) => told = now?.name ?? "none";
        foreach (var (step, driver) in Words(steps).Zip(Words(drivers)))
        {
            if (step == "stop") unit.StopIfNot();
            else if (step == "begin") unit.BeginIfNot();
            else
            {
                var module = modules.Single(module => module.name == step[1..]);
                var drove = movement.ActiveModule == module;
                Assert.Equal(step[0] == '+' ? driver == module.name : drove,
                    step[0] == '+' ? movement.TryRequestTakeControl(module) : movement.RequestReleaseControl(module));
            }
            Assert.Equal(driver, movement.ActiveModule?.name ?? "none");
            if (step != "stop") Assert.Equal(driver, told);
            Assert.All(modules,
                module => Assert.Equal(module == movement.ActiveModule, module.GetDataSet<DS_BlastrixMovementModule>().IsControlling));
        }

        static string[] Words(string text) => text.Split(' ', StringSplitOptions.RemoveEmptyEntries);
    }

    [Fact]
    public void Modules_may_answer_a_change_with_the_next_one()
    {
        var (bomb, storm, hook) = (Module("bomb", MovementModulePriority.Bomb), Module("storm", MovementModulePriority.Effect),
            Module("hook", MovementModulePriority.GameMode));
        var told = new List<string>();
        movement.ActiveModuleChanged += (old, now) => told.Add(now!.name);
        // The bomb gives up when it loses control of the unit, and calls the hook.
        bomb.GetDataSet<DS_BlastrixMovementModule>().onIsControllingChanged += (_, _, drives) =>
        {
            if (drives) return;
            movement.RequestReleaseControl(bomb);
            movement.TryRequestTakeControl(hook);
        };
        bomb.BeginIfNot();
        Assert.Equal(bomb, movement.ActiveModule);
        Assert.False(movement.TryRequestTakeControl(storm));
        Assert.Equal(["bomb", "hook"], told);
        Assert.False(storm.GetDataSet<DS_BlastrixMovementModule>().IsControlling);

        movement.RequestReleaseControl(hook);
        movement.RequestReleaseControl(storm);
        Assert.Equal(["bomb", "hook", "storm", "crawl"], told);
    }

    [Fact]
    public void A_frozen_unit_flies_on_when_the_last_one_lets_go()
    {
        body.Velocity = new(2, 1);
        body.AngularVelocity = 45;
        movement.RequestFreezeMovement("door", false);
        movement.RequestFreezeMovement("hook", false);
        var bomb = Module("bomb", MovementModulePriority.Bomb);
        bomb.BeginIfNot();
        Assert.Equal((true, true), (body.IsStatic, bomb.GetDataSet<DS_BlastrixMovementModule>().IsMovementFrozen));

        movement.RequestUnFreezeMovement("door");
        movement.RequestUnFreezeMovement("nobody");
        Assert.True(body.IsStatic);
        movement.RequestUnFreezeMovement("hook");
        Assert.Equal((new Vector2(2, 1), 45f, false),
            (body.Velocity, MathF.Round(body.AngularVelocity, 3), bomb.GetDataSet<DS_BlastrixMovementModule>().IsMovementFrozen));

        // A request to stop the unit overrides earlier ones that only freeze it.
        movement.RequestFreezeMovement("door", false);
        movement.RequestFreezeMovement("door", true);
        movement.RequestUnFreezeMovement("door");
        Assert.Equal((Vector2.Zero, 0f), (body.Velocity, body.AngularVelocity));
    }

    [Theory]
    [InlineData(1, 1, 24.75f, -12.37f)]       // nothing in reach: down and ahead
    [InlineData(-1, 0.5f, -12.37f, -12.37f)]
    [InlineData(1, 0.01f, 0, 0)]
    public void Steering_pushes_the_unit(float direction, float strength, float x, float y)
    {
        Steer(direction, strength);
        game.Frames(2, 0.02f);
        var crawl = movement.ActiveModuleData!;
        Assert.Equal(x, crawl.LastAppliedForce.X, 0.01f);
        Assert.Equal(y, crawl.LastAppliedForce.Y, 0.01f);

        // Without fuel it does not move, but the last push is still available.
        unit.GetDataSet<NumericAttributeDataSet>("Fuel").Current = 0;
        game.Frames(2, 0.02f);
        Assert.Equal(Vector2.Zero, crawl.AppliedVelocityDirection);
        Assert.Equal(x, crawl.LastAppliedForce.X, 0.01f);
    }

    [Fact]
    public void The_unit_climbs_walls_rounds_steps_and_crosses_ceilings()
    {
        Rock(-20, -1, 40, 1);
        Rock(3, 0, 3, 0.5f);   // a step
        Rock(9, 0, 1, 4);      // a wall to climb over
        Rock(15, 0, 1, 6);     // a wall under a roof
        Rock(11, 5, 4, 1);
        unit.transform.Position = new(0, 0.3f, 0);
        game.Seconds(0.5f);

        Steer(1);
        var highest = 0f;
        Assert.True(game.Until(() => { highest = Math.Max(highest, body.Position.Y); return body.Position.X > 10.5f; }, 6));
        // It must not fly off at the end of the wall.
        Assert.InRange(highest, 4.2f, 4.9f);

        Assert.True(game.Until(() => body.Position.Y > 4.7f, 4));
        game.Seconds(1);
        var corner = body.Position;
        for (var frame = 0; frame < 60; frame++)
        {
            game.Frames();
            Assert.Equal(0, Vector2.Distance(corner, body.Position), 0.005f);
        }

        Steer(-1);
        Assert.True(game.Until(() => body.Position.X < 11.3f, 3));
        Assert.Equal(4.8f, body.Position.Y, 0.02f);
    }

    [Fact]
    public void No_low_step_holds_the_unit_up()
    {
        Rock(-20, -1, 40, 1);
        var step = Rock(1, -1, 3, 1);
        foreach (var height in new[] { 0.1f, 0.15f, 0.2f, 0.25f, 0.3f, 0.4f })
            foreach (var share in new[] { 1, 0.7f })
            {
                Steer(0);
                step.Position = step.Position with { Y = height - 0.5f };
                (unit.transform.Position, body.Velocity) = (new(0.75f, 0.22f, 0), default);
                game.Seconds(0.3f);
                Steer(share);
                Assert.True(game.Until(() => body.Position.X > 1.5f, 3), $"A step of {height} holds a unit that steers {share}.");
            }
    }

    [Theory]
    [InlineData(0, true)]
    [InlineData(0.7f, true)]
    [InlineData(-0.7f, false)]
    public void The_unit_climbs_unless_it_is_steered_down(float y, bool climbs)
    {
        Rock(-20, -1, 40, 1);
        Rock(1, 0, 3, 3);
        unit.transform.Position = new(0.75f, 0.22f, 0);
        Steer(0.7f);
        input.InputDirection = new(0.7f, y);
        Assert.Equal(climbs, game.Until(() => body.Position.Y > 1, 2));
    }

    [Fact]
    public void Boosts_of_the_crawl_are_taken_back_in_any_order()
    {
        var crawl = movement.DefaultModule.GetDataSet<DS_BlastrixMovementModule_Default>();
        var told = new List<AttributeChange>();
        var (first, second) = (Boost(0.25f), Boost(0.5f));
        crawl.AddVerticalMovementSpeedModifier(first);
        crawl.AddVerticalMovementSpeedModifier(second);
        crawl.AddMovementRayAngleModifier(first);
        crawl.BaseVerticalMovementSpeedMultiplier = 1;
        Assert.Equal((1.75f, 22.25f), (crawl.VerticalMovementSpeedMultiplier, crawl.MovementRayAngle));
        crawl.RemoveVerticalMovementSpeedModifier(first);
        crawl.RemoveVerticalMovementSpeedModifier(first);
        crawl.ClearModifications();
        Assert.Equal((1f, 22f), (crawl.VerticalMovementSpeedMultiplier, crawl.MovementRayAngle));
        Assert.Equal([new(0.5f, 0.75f, 0, 0.75f), new(0.75f, 1.25f, 0, 1.25f), new(22, 22.25f, 0, 22.25f),
            new(1.75f, 1.5f, 0, 1.5f), new(1.5f, 1, 0, 1), new(22.25f, 22, 0, 22)], told);

        AttributeModificationArgs Boost(float amount) =>
            new(amount, unit, unit, unit, onModificationApplied: told.Add, onModificationRemoved: told.Add);
    }

    [Fact]
    public void An_effect_that_climbs_better_does_so_with_whoever_drives()
    {
        var crawl = movement.DefaultModule.GetDataSet<DS_BlastrixMovementModule_Default>();
        var effect = new SceneObject("Effect").AddComponent<StatelessActor>();
        effect.UserActor = unit;
        var climbing = effect.sceneObject.AddComponent<State_VerticalMovementFactorApplier>();
        climbing.CheckoutEnter(effect);
        Assert.Equal((0.8f, 22.3f), (crawl.VerticalMovementSpeedMultiplier, crawl.MovementRayAngle));
        var bomb = Module("bomb", MovementModulePriority.Bomb);
        bomb.BeginIfNot();
        Assert.Equal(0.5f, crawl.VerticalMovementSpeedMultiplier, 0.0001f);
        bomb.StopIfNot();
        Assert.Equal(0.8f, crawl.VerticalMovementSpeedMultiplier, 0.0001f);
        climbing.CheckoutExit();
        Assert.Equal(0.5f, crawl.VerticalMovementSpeedMultiplier, 0.0001f);
    }
}
