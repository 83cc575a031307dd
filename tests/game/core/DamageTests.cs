/*
 * Checks that damage reaches units by three routes: a raised "DamageArea" event, a collision of
 * two bodies, and a trigger that a unit stays in. Fighter registers a global pool and builds the
 * unit, Place puts further actors beside it, and game.Seconds lets the simulation run between the
 * steps. Outcomes are read as health, where each hit takes 12 from 30, or counted through
 * onEffectAdded.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class DamageTests : Yard
{
    static readonly ContentFile[] effects =
        [GameFile("core/effects/Effect.json"), GameFile("core/effects/EffectKeys.json"), GameFile("core/effects/Damage.json"),
            GameFile("signals/Effects.json")];

    /// <summary>Creates a unit with 30 health that deals 12 damage to others.</summary>
    CoreActor Fighter(string states = "", string components = "")
    {
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        return Unit(states, $$"""
            "EffectApplyAbleManifest", { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 30, "max": 30 } },
            { "type": "DamagerManifest", "Damage": 12, "DamageBlueprint": "Damage" }, {{components}}
            """, others: effects);
    }

    static float Health(IActor unit) => unit.GetDataSet<INumericAttribute>().Current;
    static SceneObject Damage => Assets.Find<SceneObject>("Damage")!;

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_area_hurts_everybody_in_it_at_once_or_later(bool byCollider)
    {
        var unit = Fighter();
        // The control state is entered before the first raise, so that it is already listening
        // when "DamageArea" arrives.
        new SceneObject("Control").AddComponent<GlobalDamageControlState>().CheckoutEnter(unit);
        CoreActor near = Place(2), wide = Place(0, 2), far = Place(9), leaving = Place(-2);
        // A second collider makes this actor count twice in the area: 30 - 2 * 12 = 6 after the
        // first raise, and 0 after the second.
        wide.sceneObject.AddComponent<CircleCollider>();
        var area = new SceneObject("Area").AddComponent<CircleCollider>();
        (area.Radius, area.IsTrigger) = (3, true);

        // Both forms describe the same circle of radius 3 around the origin, once as a trigger
        // collider and once as centre and radius, so one set of expectations serves both cases.
        void Hurt(float delay) => EventRegistry<GlobalDamageArgs>.Raise("DamageArea", byCollider
            ? new(12, delay, Damage, unit, unit, area) : new(12, delay, Damage, unit, unit, Vector3.Zero, 3));

        Hurt(0);
        Assert.Equal([18, 18, 6, 30], new[] { unit, near, wide, far }.Select(Health));
        Hurt(0.3f);
        game.Seconds(0.2f);
        // Restarted while the delayed damage is pending, this actor drops out of it: it keeps the
        // 18 left by the first raise, while near falls to 6.
        leaving.StopIfNot();
        leaving.BeginIfNot();
        Assert.Equal(18, Health(near));
        game.Seconds(0.15f);
        Assert.Equal([6, 18, 0], new[] { near, leaving, wide }.Select(Health));
    }

    [Fact]
    public void The_second_collider_of_the_dead_is_not_hit()
    {
        var unit = Fighter();
        new SceneObject("Control").AddComponent<GlobalDamageControlState>().CheckoutEnter(unit);
        var victim = Place(1);
        victim.sceneObject.AddComponent<CircleCollider>();
        // The first hit of 50 exceeds the 30 health, so this handler stops the victim while the
        // area is still being worked through. The second collider then adds no effect, which
        // leaves hits at 1.
        victim.GetDataSet<INumericAttribute>().onMinimumReached += (_, _, _) => victim.StopIfNot();
        var hits = 0;
        victim.GetDataSet<EffectApplyAbleDataset>().onEffectAdded += _ => hits++;
        EventRegistry<GlobalDamageArgs>.Raise("DamageArea", new(50, 0, Damage, unit, unit, Vector3.Zero, 3));
        Assert.Equal((false, 1), (victim.IsRunning, hits));
    }

    [Fact]
    public void A_collision_damages_the_other_actor()
    {
        var unit = Fighter("""{ "type": "DamageOnCollisionState", "collisionCollector": "Collision2DFilter" }""",
            """ "Collision2DEnterCollector", { "type": "Collision2DFilter", "triggerCollector": "." } """);
        var other = Place(3);
        // A unit that has stopped collides with nothing.
        unit.StopIfNot();
        unit.GetComponent<Body>()!.Velocity = new(10, 0);
        game.Seconds(1);
        // Only the state of the running actor deals damage here, so the stopped unit loses 12 and
        // the other one nothing.
        Assert.Equal((18f, 30f), (Health(unit), Health(other)));
    }

    [Theory]
    [InlineData("SnapToTarget", 0, 0, 1)]
    [InlineData("SnapToTargetCollider", 0, 0, 1)]
    [InlineData("SnapToSource", 3, -1, 0)]
    [InlineData("SnapToClosestPoint", 0.5f, -1, 0)]
    public void An_actor_in_a_trigger_takes_damage_at_intervals_at_the_configured_position(string positioning, float x,
        float upX, float upY)
    {
        var target = Fighter(
            $$"""{ "type": "State_DamageOnTrigger", "triggerCollector": "Trigger2DFilter", "effectPositioning": "{{positioning}}" }""",
            """ "Trigger2DStayCollector", { "type": "Trigger2DFilter", "triggerCollector": "." } """);
        var spike = Place(3);
        var reach = spike.sceneObject.AddComponent<CircleCollider>();
        (reach.Radius, reach.IsTrigger) = (5, true);
        var hits = new List<(Vector3, Vector3)>();
        // The direction is rounded to whole numbers so that it can be compared exactly; the
        // position is compared as it is.
        target.GetDataSet<EffectApplyAbleDataset>().onEffectAdded += effect =>
            hits.Add((effect.transform.Position, Vector3.Round(effect.transform.Up)));

        game.Seconds(0.4f);
        // One hit falls within the first 0.4 seconds and a second one by 0.8, hence 18 and then 6.
        // Snapped to the target, the effect stays upright; snapped to the source at x = 3 or to
        // the closest point at 0.5, its up axis points from the spike to the target.
        Assert.Equal((18f, (new Vector3(x, 0, 0), new Vector3(upX, upY, 0))), (Health(target), Assert.Single(hits)));
        game.Seconds(0.4f);
        Assert.Equal(6, Health(target));
    }
}
