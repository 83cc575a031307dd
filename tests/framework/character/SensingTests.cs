namespace Norvane.Tests;

/// <summary>Actors that notice what comes near them in space.</summary>
public class SensingTests : Workshop
{
    class Presence : MonoStateComponent
    {
        protected override void OnEnter() => trace.Add("+" + name);
        protected override void OnExit() => trace.Add("-" + name);
    }

    class Hostiles : TemplateDataListManifest<ListDataSet<IActor>>;

    static readonly ContentFile keys =
        ContentFile.FromText("tags.json", """{ "list": "GenericKey", "assets": ["Far", "Mid", "Close", "Near", "Quests", "Hostiles"] }""");

    static string Ranges(params (string Name, float Radius)[] ranges) => string.Concat(ranges.Select(range => $$"""
        , { "name": "{{range.Name}}", "components": ["TriggerDetector", { "type": "Body3D", "isKinematic": true },
            { "type": "SphereCollider3D", "isTrigger": true, "radius": {{range.Radius}} }] }
        """));

    string Go(IActor actor, float x)
    {
        actor.transform.Position = new(x, 0, 0);
        game.Seconds(0.1f);
        return Traced();
    }

    [Fact]
    public void A_level_piece_runs_a_state_for_each_range_it_is_in()
    {
        var boss = Boss(""" "TarvosSimpleLevelStreamerRunnerState" """, Ranges(("FarRange", 9), ("MidRange", 6), ("CloseRange", 3)), """
            { "type": "TarvosSimpleLevelStreamerManifest", "farRangeDetector": "FarRange", "midRangeDetector": "MidRange", "closeRangeDetector": "CloseRange" },
            """, keys, ContentFile.FromText("Piece.json", """
            { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run", "beginOnEnabled": true },
                { "type": "TarvosSimpleLevelStreamableManifest", "insideFarRangeTag": "Far", "insideMidRangeTag": "Mid", "insideCloseRangeTag": "Close" },
                { "type": "SphereCollider3D", "radius": 0.1 }, { "type": "SphereCollider3D", "radius": 0.1, "center": [2, 0, 0] }],
              "children": [
                { "name": "Run", "components": [{ "type": "TarvosSimpleLevelStreamableAdditiveState", "farRange": "Walls", "midRange": "Chest" }] },
                { "name": "Walls", "components": ["SensingTests.Presence"] }, { "name": "Chest", "components": ["SensingTests.Presence"] }] } }
            """));
        var piece = Objects.Clone(Blueprint("Piece")).GetComponent<CoreActor>()!;
        piece.InitializeIfNot();
        boss.BeginIfNot();
        Assert.Equal("", Go(boss, -20));
        Assert.Equal("+Walls", Go(boss, -8));
        Assert.Equal("+Chest", Go(boss, -5));
        Assert.Equal("", Go(boss, 1));
        // One of its two colliders is still inside.
        Assert.Equal("", Go(boss, 7.5f));
        Assert.Equal("-Chest", Go(boss, 9));
        Assert.Equal("-Walls", Go(boss, 20));

        // It can already be inside when the streamer starts again.
        Go(boss, 0);
        boss.StopIfNot();
        boss.BeginIfNot();
        Traced();
        Assert.Equal("-Chest -Walls", string.Join(' ', Go(boss, 20).Split(' ').Order()));
    }

    [Fact]
    public void Near_actors_are_listed_by_their_colliders_tag()
    {
        var boss = Boss("""{ "type": "TarvosProximityDetectionState", "proximityDataKey": "Near" }""", Ranges(("Ear", 2)), """
            { "type": "NearActors", "attributeList": [{ "InstallType": "Key", "Key": "Near", "DataSet": { "acceptedTags": ["Loud"], "triggerDetector": "Ear" } }] },
            """, keys);
        var near = boss.GetDataSet<TarvosProximityDetectionDataSet>("Near");
        Visitor("mouse", "");
        var cat = Visitor("cat", "Loud");
        boss.BeginIfNot();
        Go(boss, 0);
        Assert.Equal([cat], near.DetectedMainList);
        Go(boss, 9);
        Assert.Empty(near.DetectedMainList);
    }

    class NearActors : TemplateDataListManifest<TarvosProximityDetectionDataSet>;

    [Fact]
    public void A_guard_does_its_most_important_job()
    {
        var isWelcome = true;
        var boss = Boss("""
            { "type": "GOMultiState" },
            { "type": "QuillonAIJobDetection", "detector": "Eye", "questGOTag": "Quest", "detectedQuests": { "key": "Quests" }, "detectedHostiles": { "key": "Hostiles" },
              "canDetectQuest": "Hire", "canDetectHostile": "Clicked" },
            { "type": "QuillonAIJobFSM", "hasHostileCheck": { "tag": "Hostiles" }, "hasQuestCheck": { "tag": "Quests" }, "idle": "Idle", "hostile": "Fight", "quest": "Help" }
            """, Ranges(("Eye", 2)) + """
            , { "name": "Idle", "components": ["SensingTests.Presence"] }, { "name": "Fight", "components": ["SensingTests.Presence"] }, { "name": "Help", "components": ["SensingTests.Presence"] }
            """, """
            { "type": "Hostiles", "attributeList": [{ "InstallType": "Key", "Key": "Quests" }, { "InstallType": "Key", "Key": "Hostiles" }] },
            """, keys);
        var (quests, hostiles) = (boss.GetDataSet<ListDataSet<IActor>>("Quests"), boss.GetDataSet<ListDataSet<IActor>>("Hostiles"));
        ReturnEventRegistry<IActor, bool>.Register(boss, "Clicked", _ => isWelcome);
        var thief = Visitor("thief", "");
        Visitor("king", "Quest");   // nobody answers for quest givers
        boss.BeginIfNot();
        Go(boss, 0);
        Assert.Equal((0, thief), (quests.Count, hostiles.List.Single()));

        // It leaves the list, even if the answer has changed.
        isWelcome = false;
        Go(boss, 9);
        Assert.Equal(0, hostiles.Count);

        boss.AddTag("Hostiles");
        Assert.Equal("-Idle +Fight", Go(boss, 9));
        boss.AddTag("Quests");
        Assert.Equal("-Fight +Help", Go(boss, 9));
        boss.RemoveTag("Quests");
        boss.RemoveTag("Hostiles");
        Assert.Equal("-Help +Idle", Go(boss, 9));
    }

    static IActor Visitor(string name, string tag)
    {
        var visitor = new SceneObject(name) { Tag = tag };
        visitor.AddComponent<SphereCollider3D>();
        return visitor.AddComponent<StatelessActor>();
    }
}
