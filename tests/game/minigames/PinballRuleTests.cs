/*
 * Checks the parts of pinball separately: score texts, prize claims, the group of targets, the
 * light rings and the ball's trail. Where components need a blueprint, a test loads a tiny one
 * from JSON text, clones it and then drives it by direct calls or by frames of chosen length.
 * States are written as short strings, in which a name means on and a dash means off, so that a
 * whole sequence can be compared at once.
 */
using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>The prizes of a pinball visit, and the parts of a table on their own.</summary>
public class PinballRuleTests : Yard
{
    /// <summary>
    /// Prize.json names this type, which is why the test's own assembly is passed to Content.Load.
    /// It installs nothing, as an item needs only its key to be counted.
    /// </summary>
    class BallPrize : ItemKeyProviderDataSetContext
    {
        public override IDataSetInstaller[] GetInstallers() => [];
    }

    /// <summary>
    /// The suffix is chosen before rounding: 999,999 is below a million, so it is 999.999K and
    /// becomes 1000K, not 1M.
    /// </summary>
    [Theory]
    [InlineData(0, "0")]
    [InlineData(999, "999")]
    [InlineData(1_500, "1.5K")]
    [InlineData(-2_500, "-2.5K")]
    [InlineData(999_999, "1000K")]
    [InlineData(2.5e6, "2.5M")]
    [InlineData(4e12, "4T")]
    public void Scores_are_short(double score, string text) => Assert.Equal(text, DS_PinballGlobal.FormatScore(score));

    /// <summary>
    /// The prizes are 1, 10 and 100 items, so the sum tells which were paid: 111 is all three and
    /// 100 only the third. Indices count from 0, and -1 means that none is recorded.
    /// </summary>
    [Theory]
    [InlineData(-1, 900, 0, -1, 0)]         // below the first target, nothing is recorded
    [InlineData(-1, 12_000, 3, 2, 111)]     // one jump of the score pays all three
    [InlineData(1, 900, 2, 1, 0)]           // won on an earlier visit, so not paid again
    [InlineData(1, 12_000, 3, 2, 100)]
    public void Each_prize_is_paid_when_its_target_is_first_reached(int wonBefore, double score, int claimed, int recorded, int paid)
    {
        Content.Load([ContentFile.FromText("Kind.json", """{ "type": "GenericKey" }"""),
            ContentFile.FromText("Prize.json", """{ "type": "BallPrize", "keywords": [{ "Key": "Kind", "StringValue": "Thing" }] }""")],
            typeof(Actor).Assembly, GetType().Assembly);
        GlobalDataSets.SetDataSet(new InventoryData());
        GlobalDataSets.SetDataSet(new MainFlowDataSet { IsApplicationInjected = true });
        new SceneObject("Inventory").AddComponent<DefaultPlayerInventory>();
        var record = new DS_PinballPersistent { IsPersistent = true };
        GlobalDataSets.SetDataSet(record);
        // For -1 the cave gets no entry at all, as on a first visit.
        if (wonBefore >= 0) record.ClaimedPrizes["Cave"] = wonBefore;
        List<int> told = [];
        record.OnPrizeClaimed += (_, index) => told.Add(index);

        var item = Item("Prize");
        var visit = new DS_PinballGlobal { CurrentPinballId = "Cave", TotalScore = score };
        visit.Prizes = [new() { ScoreTarget = 1_000, Prize = new(item, 1) }, new() { ScoreTarget = 5_000, Prize = new(item, 10) },
            new() { ScoreTarget = 10_000, Prize = new(item, 100) }];
        visit.TryClaimPrizes();
        // The second call has the same score and must change nothing; if it paid again, the sum
        // would be 222 instead of 111.
        visit.TryClaimPrizes();
        Assert.Equal((claimed, recorded, paid),
            (visit.NextPrizeIndex, record.GetCollectedPrizeIndex("Cave"), item.GetCountInDefaultInventory()));
        // However many prizes one call pays, listeners are told once, with the highest index.
        // Nothing is told if the record hasn't grown.
        Assert.Equal(recorded > wonBefore ? [recorded] : [], told);
        Assert.Equal(recorded == 2, visit.HasCollectedAll());
    }

    [Fact]
    public void A_second_hit_switches_a_target_back_and_all_are_reset_when_none_is_left()
    {
        Content.Load([
            ContentFile.FromText("Target.json", """
                { "blueprint": {
                    "components": ["BoxCollider", { "type": "PinballYellowBlockBouncer", "toggleObject": "Star", "light": "Lamp" }],
                    "children": [{ "name": "Star" }, { "name": "Lamp", "components": ["PinballLight"] }] } }
                """),
            ContentFile.FromText("Targets.json", """
                { "blueprint": {
                    "components": [{ "type": "PinballYellowBlockGroup", "blocks": ["1", "2"] }],
                    "children": [{ "name": "1", "blueprint": "Target" }, { "name": "2", "blueprint": "Target", "position": [9, 0] }] } }
                """)], typeof(Actor).Assembly, typeof(PinballLight).Assembly);
        GlobalDataSets.SetDataSet(new DS_PinballGlobal());
        var targets = Objects.Clone(Assets.Find<SceneObject>("Targets")!).GetComponentsInChildren<PinballYellowBlockBouncer>();
        var ball = new SceneObject("Ball");
        ball.AddComponent<Body>();
        var collider = ball.AddComponent<CircleCollider>();

        // Both targets start switched on. Hitting the first gives "-2", hitting it again "12",
        // then the second "1-". The last hit would leave none on, so the group switches both on
        // again. Select is lazy, so each text is taken right after its own hit.
        Assert.Equal("-2 12 1- 12", string.Join(' ', new[] { 0, 0, 1, 0 }.Select(Hit)));

        // Calls the contact listener directly with a made-up contact, so no ball has to fly and no
        // physics step is needed.
        string Hit(int index)
        {
            ((IContactListener)targets[index]).WhenContactBegan(
                new(targets[index].GetComponent<BoxCollider>()!, collider, default, Vector2.UnitY, default));
            return string.Concat(targets.Select(target => target.IsToggleActive ? target.name : "-"));
        }
    }

    [Fact]
    public void A_ring_turns_swings_and_flashes_and_its_followers_do_the_same()
    {
        Content.Load([
            ContentFile.FromText("Lamp.json", """{ "blueprint": { "components": ["PinballLight"] } }"""),
            ContentFile.FromText("Ring.json", """
                { "blueprint": {
                    "components": [{ "type": "PinballCircularLightGroup", "lights": ["./*"], "stepInterval": 1, "rotatingWindowSize": 2, "flashInterval": 1, "flashCount": 2 }],
                    "children": [{ "blueprint": "Lamp", "name": "1" }, { "blueprint": "Lamp", "name": "2" }, { "blueprint": "Lamp", "name": "3" }] } }
                """),
            ContentFile.FromText("Rings.json", """
                { "blueprint": { "children": [
                    { "name": "Follower", "blueprint": "Ring" },
                    { "name": "Leader", "blueprint": "Ring", "set": { "PinballCircularLightGroup.syncFollowers": ["Follower"] } } ] } }
                """)], typeof(Actor).Assembly, typeof(PinballLight).Assembly);
        var rings = Objects.Clone(Assets.Find<SceneObject>("Rings")!).GetComponentsInChildren<PinballCircularLightGroup>();
        // These three frames of 1 ms put the samples, which are as far apart as the ring's steps,
        // slightly after a step instead of right on it.
        game.Frames(3, 0.001f);

        List<string> shown = [];
        for (var second = 0; second < 16; second++)
        {
            var (follower, leader) = (Lamps(rings[0]), Lamps(rings[1]));
            // Follower is the first child, hence rings[0]. The two are compared for the first 14
            // samples; the last two check only the leader.
            if (second is not 14 and not 15) Assert.Equal(leader, follower);
            shown.Add(leader);
            game.Frames(10, 0.1f);
        }
        // A window of two lamps goes round twice, one lamp a second, and wraps from 3 to 1. After
        // two dark seconds a single lamp swings 1, 2, 3, 2, and after two more the flashing
        // begins.
        Assert.Equal("12- -23 1-3 12- -23 1-3 --- --- 1-- -2- --3 -2- --- ---", string.Join(' ', shown[..14]));
        Assert.Equal(["123", "---"], shown[14..]);

        static string Lamps(PinballCircularLightGroup ring) =>
            string.Concat(ring.GetComponentsInChildren<PinballLight>().Select(lamp => lamp.IsOn ? lamp.name : "-"));
    }

    /// <summary>
    /// Three points have two segments, and 6 is two ends plus two points for each segment. Two
    /// points have no corner, so smoothing leaves them alone; without iterations the points are
    /// drawn as they are.
    /// </summary>
    [Theory]
    [InlineData(1, 3, 6)]  // a corner is cut twice, and both ends stay
    [InlineData(1, 2, 2)]
    [InlineData(0, 3, 3)]
    public void A_trail_smooths_its_corners_and_shrinks_when_it_stops(int iterations, int points, int drawn)
    {
        var sceneObject = new SceneObject("Trail");
        var line = sceneObject.AddComponent<LineRenderer>();
        var trail = sceneObject.AddComponent<SmoothLineTrailController>();
        (trail.updateType, trail.iterations, trail.trailLifetime) = (SmoothLineTrailController.UpdateType.Manual, iterations, 0.5f);
        trail.UpdateTrail();
        // The first update already draws two points and each further one adds a point, so the
        // count starts at 2.
        for (var i = 2; i < points; i++)
        {
            sceneObject.transform.Position += Vector3.UnitX;
            trail.UpdateTrail();
        }
        Assert.Equal(drawn, line.PointCount);

        (trail.emitting, trail.updateType) = (false, SmoothLineTrailController.UpdateType.Update);
        // One second is twice the lifetime of the trail, and in Update mode the frames shorten it
        // without further calls.
        game.Seconds(1);
        Assert.Equal(0, line.PointCount);
    }
}
