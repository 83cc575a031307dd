/*
 * Sends ExplosionRequest events to the game's explosion control and checks what it cuts, hurts and
 * reports, and in which frame. The constructor loads two small blueprints, clones the control and
 * places the unit that requests the blasts. Tests add targets with Place, raise requests with
 * Blast and then run frames, because the control spreads its work over them. Results are read from
 * the targets' health, the callback of the request and the static list heard, which the Ear states
 * fill.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The game's own explosion control with simple targets.</summary>
public class ExplosionControlTests : GameTest
{
    /// <summary>
    /// Static because the Ear states are created from the blueprints and have no reference to the
    /// test. The constructor clears it, so no entry of an earlier test remains.
    /// </summary>
    static readonly List<(string Name, int Frame)> heard = [];

    readonly IActor unit;

    /// <summary>Records the explosions without doing anything.</summary>
    class Ear : ExplosionListenState
    {
        protected override void OnExplosion(Norvane.EventArgs eventArgs, ExplosionSignalArgs explosion) =>
            heard.Add((Actor.name, Clock.Frame));
    }

    public ExplosionControlTests()
    {
        heard.Clear();
        // Both blueprints carry two colliders, so a blast can meet the same object twice. Tests
        // that need a single meeting switch the second collider off.
        GameContent.Load(
            ContentFile.FromText("BlastTestCell.json", """
                { "blueprint": { "layer": "ForeGround",
                    "components": [{ "type": "CoreActor", "running": "Ear" }, "CoreManifest", { "type": "DestructibleManifest", "CollidersParent": "Extent" }],
                    "children": [
                      { "name": "Extent", "layer": "ForeGround", "components": ["BoxCollider", { "type": "BoxCollider", "isTrigger": true }] },
                      { "name": "Ear", "components": ["Ear"] }] } }
                """),
            ContentFile.FromText("BlastTestTarget.json", """
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "Ear" }, "CoreManifest", "EffectApplyAbleManifest", "CircleCollider", "CircleCollider",
                      { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 100, "max": 100 } }],
                    "children": [{ "name": "Ear", "components": ["Ear"] }] } }
                """));
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        Objects.Clone(Assets.Find<SceneObject>("ExplosionControl")!);
        // Stands at x 0, in the centre of most blasts, and must stay unhurt as the one who
        // requests them.
        unit = Place("BlastTestTarget", "Unit", 0, BrixLayersHelper.KnownLayers.Player);
        game.Frames(3);
    }

    static CoreActor Place(string blueprint, string name, float x, BrixLayersHelper.KnownLayers layer =
        BrixLayersHelper.KnownLayers.ForeGround)
    {
        // Name and layer are set before the actor is initialized and begun, so it starts with its
        // final values. Both steps are called here, so a test need not run a frame first.
        var actor = Objects.Clone(Assets.Find<SceneObject>(blueprint)!, new(x, 0, 0), Quaternion.Identity).GetComponent<CoreActor>()!;
        (actor.name, actor.sceneObject.Layer) = (name, (int)layer);
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    static void Blast(ExplosionSignalArgs blast) => EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", blast);

    /// <summary>
    /// Radius 2, damage 30 and no camera shake. Tests vary single values by "with".
    /// </summary>
    ExplosionSignalArgs At(float x, Action<ExplosionCalculatedArgs>? then = null) =>
        new(new(x, 0, 0), 2, 0, Color.White, 0, then, 0, requestingActor: unit, damageBlueprint: Assets.Find<SceneObject>("Damage"),
            damage: 30);

    static float HealthOf(IActor actor) => actor.GetDataSet<INumericAttribute>().Current;

    // Inactive ground gets time to be activated, and each cut its own frame. The more explosions are waiting, the less time there is.
    [Theory]
    [InlineData(1, false, false, 2, 5)]
    [InlineData(1, false, true, 0, 1)]
    [InlineData(2, false, false, 1, 3)]
    [InlineData(3, false, false, 1, 2)]
    [InlineData(5, false, true, 0, 0)]
    [InlineData(6, false, false, 0, 0)]
    [InlineData(1, true, false, 0, 0)]
    public void Cuts_keep_the_pace_of_the_queue(int blasts, bool isUrgent, bool isAwake, int firstCut, int secondCut)
    {
        foreach (var cell in new[] { Place("BlastTestCell", "A", -1), Place("BlastTestCell", "B", 1) })
            cell.GetDataSet<DS_Destructible>().IsActive = isAwake;
        // A request is worked on in the next frame at the earliest, so the offsets in the rows
        // count from there. For one blast and inactive ground, A is cut in start + 2 and B in
        // start + 5.
        var start = Clock.Frame + 1;
        // Only the blast at x 0 reaches the cells. The others, 100 units apart, just fill the
        // queue and so shorten the waits. An urgent blast does not wait even if it is alone and
        // the ground is inactive.
        for (var i = 0; i < blasts; i++) Blast(At(i * 100) with { IsUrgent = isUrgent });
        game.Frames(10);
        Assert.Equal([("A", start + firstCut), ("B", start + secondCut)], heard);
    }

    [Fact]
    public void Each_cell_in_reach_is_cut_once_unless_it_is_forbidden_or_stopped()
    {
        // The rectangle begins at x 0.9, so it takes in the cell at 1 but not the one at -1.
        GlobalDataSets.SetDataSet(new ListDataSet<Rect> { List = { new(0.9f, -1, 1, 2) } });
        Place("BlastTestCell", "A", -1);
        Place("BlastTestCell", "Forbidden", 1);
        // Lies in the centre of the blast, so only its being stopped can keep it from being cut.
        Place("BlastTestCell", "Stopped", 0).StopIfNot();
        Place("BlastTestCell", "Far", 4);
        var reported = "";
        Blast(At(0, result => reported = string.Join(' ', result.CutForegrounds.Select(cell => cell.name))));
        game.Frames(10);
        Assert.Equal(["A"], heard.Select(entry => entry.Name));
        Assert.Equal("A", reported);
    }

    [Theory]
    [InlineData(30, false, 70, 99)]
    [InlineData(0, false, 100, 99)]
    [InlineData(30, true, 100, 100)]
    public void Enemies_are_hurt_and_ore_loses_a_point(float damage, bool cutsOnly, float enemyAfter, float oreAfter)
    {
        // Loses 30 of 100 and ends at 70. The rival shares the layer of the unit and is hurt all
        // the same, since only the requester itself is spared.
        var enemy = Place("BlastTestTarget", "Enemy", 1, BrixLayersHelper.KnownLayers.Enemy);
        var rival = Place("BlastTestTarget", "Rival", -1, BrixLayersHelper.KnownLayers.Player);
        // Within the radius, but not close enough.
        var distant = Place("BlastTestTarget", "Distant", 1.7f, BrixLayersHelper.KnownLayers.Enemy);
        var chest = Place("BlastTestTarget", "Chest", 0, BrixLayersHelper.KnownLayers.PlayerInteractable);
        var ore = Place("BlastTestTarget", "Ore", 0, BrixLayersHelper.KnownLayers.Resource);
        // With one collider left, the ore is met once and ends at 99. It loses that point even if
        // the blast has no damage, but not if the blast only deforms terrain.
        ore.GetComponents<Collider>()[1].enabled = false;
        Blast(At(0) with { Damage = damage, DeformTerrainOnly = cutsOnly });
        game.Frames(10);
        Assert.Equal((100f, enemyAfter, enemyAfter, 100f, oreAfter),
            (HealthOf(unit), HealthOf(enemy), HealthOf(rival), HealthOf(distant), HealthOf(ore)));
        // The chest is the only target here whose Ear is told of the explosion. Enemies and ore
        // just lose health.
        Assert.Equal(cutsOnly ? [] : ["Chest"], heard.Select(entry => entry.Name));
    }

    [Fact]
    public void A_wide_blast_leaves_no_ore_hanging_in_its_hole()
    {
        var ore = Place("BlastTestTarget", "Ore", 2.2f, BrixLayersHelper.KnownLayers.Resource);
        // The centre of the ore at 2.2 is inside this radius too, but too near its edge to break.
        // Radius 3 has to reach it.
        Blast(At(0) with { ExplosionRadius = 2.4f });
        game.Frames(10);
        Assert.Equal(100, HealthOf(ore));
        Blast(At(0) with { ExplosionRadius = 3 });
        game.Frames(10);
        Assert.True(HealthOf(ore) < 100);
    }

    [Fact]
    public void A_blast_leaves_out_nobody_in_a_crowd_and_no_piece_in_rich_ground()
    {
        var crowd = Enumerable.Range(0, 30).Select(_ => Place("BlastTestTarget", "Enemy", 0, BrixLayersHelper.KnownLayers.Enemy)).ToArray();
        var ores = Enumerable.Range(0, 200)
            .Select(_ => Place("BlastTestTarget", "Ore", 0, BrixLayersHelper.KnownLayers.Resource)).ToArray();
        Blast(At(0));
        // 200 pieces with two colliders take 400 frames, which leaves 50 to spare.
        game.Frames(450); // one collider per frame, and each piece has two
        Assert.All(ores, ore => Assert.True(HealthOf(ore) < 100));
        // Each enemy has two colliders as well, but must be hurt only once: 100 - 30 = 70.
        Assert.All(crowd, enemy => Assert.Equal(70, HealthOf(enemy)));
    }

    [Fact]
    public void A_blast_in_hard_rock_still_hurts_what_the_bomb_touches()
    {
        var crate = Place("BlastTestTarget", "Crate", 1, BrixLayersHelper.KnownLayers.ExplosionEffected);
        var touched = Place("BlastTestTarget", "Door", 0.9f, BrixLayersHelper.KnownLayers.ExplosionEffected);
        // Both targets have their centres beyond 0.6, so damage reaches farther than such a small
        // radius. The limit lies between the door at 0.9 and the crate at 1.
        Blast(At(0) with { ExplosionRadius = 0.6f });
        game.Frames(10);
        Assert.Equal((100f, 70f), (HealthOf(crate), HealthOf(touched)));
    }

    [Fact]
    public void The_flags_tell_how_long_the_work_goes_on()
    {
        var (cuts, breaks) = (DataSetRegistry<IVar<bool>>.GetGlobalData("IsCuttingGround"),
            DataSetRegistry<IVar<bool>>.GetGlobalData("IsBreakingResources"));
        Place("BlastTestCell", "A", 0);
        // Two pieces with one active collider each keep the breaking short enough to follow frame
        // by frame.
        for (var i = 0; i < 2; i++)
            Place("BlastTestTarget", "Ore", 0, BrixLayersHelper.KnownLayers.Resource).GetComponents<Collider>()[1].enabled = false;
        Blast(At(0));
        var frames = "";
        for (var i = 0; i < 9; i++)
        {
            game.Frames();
            // One character per frame: c while ground is cut, b while resources break, + for both
            // and a dot for neither. The expected text has four frames of cutting and four of
            // breaking, which share the fourth frame.
            frames += (cuts.Value, breaks.Value) switch { (true, false) => 'c', (true, true) => '+', (false, true) => 'b', _ => '.' };
        }
        Assert.Equal("ccc+bbb..", frames);
    }

    [Fact]
    public void A_failing_listener_does_not_stop_the_explosion_queue()
    {
        ExpectError("crumbled");
        ExpectError("deaf");
        // The handlers throw on each cell's own signal. Both cells must still be heard for both
        // blasts.
        foreach (var name in new[] { "A", "B" })
            EventRegistry<ExplosionSignalArgs>.Register(Place("BlastTestCell", name, 0), "LocalExplosion",
                (_, _) => throw new InvalidOperationException("crumbled"));
        // This callback fails as well, and the blast queued behind it must still be carried out.
        Blast(At(0, _ => throw new InvalidOperationException("deaf")));
        Blast(At(0));
        game.Frames(20);
        Assert.Equal(["A", "B", "A", "B"], heard.Select(entry => entry.Name));
    }
}
