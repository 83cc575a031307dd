/*
 * Checks two ways to notice objects in space: OverlapSphereDetection, which searches a sphere
 * while it runs, and TriggerDetector, which reacts to trigger contacts and can have the visitor
 * notified as well. Build clones a blueprint with the component under test, Ball places objects
 * near or far, and handlers write "+" for entering and "-" for leaving. Heard returns and clears
 * these notes, so order and repetition are part of what is checked.
 */
namespace Norvane.Tests;

public class DetectionTests : GameTest
{
    readonly List<string> heard = [];

    string Heard()
    {
        var all = string.Join(' ', heard);
        heard.Clear();
        return all;
    }

    static T Build<T>(string json) where T : Component
    {
        Content.Load([ContentFile.FromText("Thing.json", $$"""{ "blueprint": {{json}} }""")], typeof(Actor).Assembly,
            typeof(DetectionTests).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Thing")!).GetComponent<T>()!;
    }

    /// <summary>
    /// Single objects are noted by name and their masters in capitals, so "a" gives "+a +A". Empty
    /// settings leave a comma before the closing brace, which the loader has to accept.
    /// </summary>
    OverlapSphereDetection Eye(string settings = "")
    {
        var eye = Build<OverlapSphereDetection>(
            $$"""{ "components": [{ "type": "OverlapSphereDetection", "layer": "Everything", "radius": 2, {{settings}} }] }""");
        eye.onSingleEnter += args => heard.Add("+" + args.OtherSceneObject.name);
        eye.onMasterEnter += args => heard.Add("+" + args.Master.name.ToUpperInvariant());
        eye.onSingleExit += args => heard.Add("-" + args.OtherSceneObject.name);
        eye.onMasterExit += args => heard.Add("-" + args.Master.name.ToUpperInvariant());
        // The handlers are in place before the detection begins, so the first finds are noted too.
        eye.BeginIfNot();
        return eye;
    }

    static SceneObject Ball(string name, float x, Transform? parent = null)
    {
        var ball = new SceneObject(name, parent);
        // Placed before the collider is added, so that it does not appear at the origin first.
        ball.transform.Position = new(x, 0, 0);
        ball.AddComponent<SphereCollider3D>();
        return ball;
    }

    [Fact]
    public void Each_object_is_reported_separately_when_it_enters_and_leaves()
    {
        var eye = Eye();
        SceneObject a = Ball("a", 0), b = Ball("b", 9);
        game.Frames(3);
        Assert.Equal("+a +A", Heard());
        // The balls swap places, 9 being far outside the radius of 2. Departures are reported
        // before arrivals.
        b.transform.Position = default;
        a.transform.Position = new(9, 0, 0);
        game.Frames(3);
        Assert.Equal("-a -A +b +B", Heard());

        // Ignoring an object that is already inside counts as leaving.
        eye.IgnoredSceneObjects.Add(b);
        game.Frames(3);
        Assert.Equal("-b -B", Heard());
        eye.IgnoredSceneObjects.Clear();
        game.Frames(1);
        // A destroyed object must still be reported as gone, with its name.
        Objects.Destroy(b);
        game.Frames(3);
        Assert.Equal("+b +B -b -B", Heard());
        a.transform.Position = default;
        game.Frames(1);
        // Stopping reports an exit for what is still inside and empties the list of confirmed
        // objects.
        eye.StopIfNot();
        Assert.Equal(("+a +A -a -A", 0), (Heard(), eye.ConfirmedSingularDetected.Count));
    }

    [Fact]
    public void Colliders_of_one_master_belong_together()
    {
        Eye("\"useMultiple\": true, \"detectMain\": true, \"detectOnlyMain\": true");
        var giant = new SceneObject("giant");
        giant.AddComponent<StatelessActor>();
        SceneObject hand = Ball("hand", 0, giant.transform), foot = Ball("foot", 1, giant.transform);
        // The pointers make the giant the master of both balls. The stone has no actor and is left
        // out under these settings, although it is in range.
        hand.AddComponent<ColliderOwnerPointer>();
        foot.AddComponent<ColliderOwnerPointer>();
        Ball("stone", 0);
        game.Frames(3);
        // The giant enters with the first of its colliders and leaves after the last, so moving
        // the hand away is not enough.
        Assert.Equal("+hand +GIANT +foot", Heard());
        hand.transform.Position = new(9, 0, 0);
        game.Frames(3);
        Assert.Equal("-hand", Heard());
        foot.transform.Position = new(9, 0, 0);
        game.Frames(3);
        Assert.Equal("-foot -GIANT", Heard());
    }

    [Fact]
    public void Detection_can_run_at_intervals()
    {
        Eye("\"waitPerUpdate\": 0.5");
        Ball("a", 0);
        // The first search waits for the interval too: nothing after 0.4 seconds, a find by 0.6.
        game.Seconds(0.4f);
        Assert.Equal("", Heard());
        game.Seconds(0.2f);
        Assert.Equal("+a +A", Heard());
    }

    /// <summary>
    /// Without settings just the plain events come. useArgEvent adds the ones with arguments after
    /// them, and turning useDefault off leaves those alone.
    /// </summary>
    [Theory]
    [InlineData("", "+hand -hand")]
    [InlineData("\"useArgEvent\": true", "+hand +hand:giant -hand -hand:giant")]
    [InlineData("\"useArgEvent\": true, \"useDefault\": false", "+hand:giant -hand:giant")]
    public void Detectors_pass_on_what_touches_them(string settings, string expected)
    {
        var gate = Build<TriggerDetector>(
            $$"""{ "components": [{ "type": "SphereCollider3D", "isTrigger": true }, { "type": "TriggerDetector", {{settings}} }] }""");
        gate.onTriggerEnter += other => heard.Add("+" + other.name);
        gate.onTriggerExit += other => heard.Add("-" + other.name);
        // Entering reads the actor and leaving reads its object, and both must lead from the hand
        // to the giant.
        gate.onArgTriggerEnter += args => heard.Add($"+{args.OtherCollider.name}:{args.CollidedMain?.name}");
        gate.onArgTriggerExit += args => heard.Add($"-{args.OtherCollider.name}:{args.CollidedSceneObject?.name}");
        var giant = new SceneObject("giant");
        giant.AddComponent<StatelessActor>();
        giant.AddComponent<Body3D>();
        var hand = Ball("hand", 0, giant.transform);
        hand.AddComponent<ColliderOwnerPointer>();

        game.Frames(6);
        giant.transform.Position = new(9, 0, 0);
        game.Frames(6);
        Assert.Equal(expected, Heard());

        // The hand is outside when it is put on the list, so its return must bring neither an
        // entry nor an exit.
        gate.IgnoredColliders.Add(hand.GetComponent<Collider3D>()!);
        giant.transform.Position = default;
        game.Frames(6);
        Assert.Equal("", Heard());
    }

    [Theory]
    [InlineData("Explorer", "+cave -cave")]
    [InlineData("Stone", "")]
    public void The_object_that_enters_a_trigger_is_notified_too(string tag, string expected)
    {
        var cave = Build<TriggerDetector>("""
            { "components": [{ "type": "SphereCollider3D", "isTrigger": true }, "Body3D", "TriggerDetector", { "type": "TriggerDetectorInverseNotifier", "allowedTagList": ["Explorer"] }] }
            """);
        // The visitor's handlers write the name of the trigger they entered, so the clone needs a
        // known one.
        cave.name = "cave";
        var guest = Ball("guest", 9);
        // The tag decides whether the notifier tells the guest: Explorer is on the allowed list,
        // Stone is not.
        guest.Tag = tag;
        var sense = guest.AddComponent<TriggerDetectorInverse>();
        sense.onTriggerEnter += other => heard.Add("+" + other.name);
        sense.onTriggerExit += other => heard.Add("-" + other.name);
        game.Frames(3);
        guest.transform.Position = default;
        game.Frames(6);
        guest.transform.Position = new(9, 0, 0);
        game.Frames(6);
        Assert.Equal(expected, Heard());
    }
}
