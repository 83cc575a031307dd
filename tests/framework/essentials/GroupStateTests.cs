/*
 * Checks states that depend on tags or variables, and the targets that show a progress value.
 * GroupStateTests gets its actors from Boss, changes them step by step and reads either the global
 * group or the trace that Sign writes on entering and leaving. ProgressTargetTests needs no actor:
 * Make clones a small bar, SetValue is called on the target directly, and the picture, anchors,
 * slider or label is read at once.
 */
namespace Norvane.Tests;

public class GroupStateTests : Workshop
{
    /// <summary>
    /// The nested class reaches trace without an instance, so the list is static and shared with
    /// the tests that read and clear it.
    /// </summary>
    class Sign : MonoStateComponent
    {
        protected override void OnEnter() => trace.Add("+" + name);
        protected override void OnExit() => trace.Add("-" + name);
    }

    // The workshop's event keys are normal keys.
    [Theory]
    [InlineData("", "begin", true)]
    [InlineData("", "begin stop", false)]
    [InlineData("\"removeFromGroupOnExit\": false,", "begin stop begin", true)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\"] },", "begin", false)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\", \"Ended\"] },", "begin +Starting", false)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\", \"Ended\"] },", "begin +Starting +Ended", true)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\", \"Ended\"] },", "begin +Starting +Ended -Starting", false)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\"] },", "+Starting begin -Starting +Starting", true)]
    [InlineData("\"mustExistTags\": { \"keys\": [\"Starting\"] },", "+Starting begin stop", false)]
    public void An_actor_is_in_a_group_as_long_as_it_has_the_tags(string fields, string steps, bool isMember)
    {
        // fields is pasted before the group key and must be empty or end with a comma. "Ended"
        // serves both as the group and, in some cases, as a required tag.
        var boss = Boss($$"""{ "type": "State_AddToGroupIfTags", {{fields}} "groupKey": "Ended" }""");
        // With "begin +Starting +Ended -Starting" the actor joins when the second tag arrives and
        // drops out when one of the two goes.
        foreach (var step in steps.Split(' '))
            if (step == "begin") boss.BeginIfNot();
            else if (step == "stop") boss.StopIfNot();
            else if (step[0] == '+') boss.AddTag(step[1..]);
            else boss.RemoveTag(step[1..]);
        // The pattern matches a list with exactly one entry. After "begin stop begin" with removal
        // turned off, a second entry for the same actor would fail too.
        Assert.Equal(isMember, ActorUtility.GetGlobalList("Ended") is [_]);
    }

    [Fact]
    public void Branches_follow_a_tag_and_an_actor_that_may_be_missing()
    {
        // Starts with a comma because it is added to a list of children.
        const string marks = """, { "name": "A", "components": ["Sign"] }, { "name": "B", "components": ["Sign"] }""";
        var boss = Boss("""{ "type": "ActorTagBranchState", "tagCheck": { "tag": "Starting" }, "hasTag": "A", "noTag": "B" }""", marks);
        // The tag is missing at first, so B is entered. Adding it leaves B before A is entered,
        // and stopping the boss leaves A.
        boss.BeginIfNot();
        boss.AddTag("Starting");
        game.Frames(2);
        boss.StopIfNot();
        Assert.Equal("+B -B +A -A", string.Join(' ', trace));
        trace.Clear();

        // The manifest in the last argument gives this boss the variable that the branch watches.
        boss = Boss("""{ "type": "ActorVariableIsNullBranchState", "notNull": "A", "null": "B" }""", marks, "\"IActorManifest\",");
        boss.BeginIfNot();
        boss.GetVariable<IActor?>().Value = boss;
        game.Frames(2);
        boss.GetVariable<IActor?>().Value = null;
        game.Frames(2);
        // The variable starts out null, which gives B. This boss is not stopped, so the trace ends
        // inside B.
        Assert.Equal("+B -B +A -A +B", string.Join(' ', trace));
    }
}

public class ProgressTargetTests : GameTest
{
    static T Make<T>(string component) where T : Component
    {
        Content.Load(
            [ContentFile.FromText("Bar.json", $$"""{ "blueprint": { "rect": [0, 0, 100, 20], "components": [{{component}}] } }""")],
            typeof(ProgressorTarget).Assembly);
        var bar = Objects.Clone(Assets.Find<SceneObject>("Bar")!);
        return bar.GetComponent<T>()!;
    }

    /// <summary>
    /// The fill runs from 0.1 to 1, so 0.4 gives 0.1 + 0.4 * 0.9 = 0.46. Alpha rises between 0.2
    /// and 0.6, where 0.4 is halfway, and stays at 0 below and at 1 above. A value of 1.5 counts as
    /// 1.
    /// </summary>
    [Theory]
    [InlineData(0.1f, 0.19f, 0)]
    [InlineData(0.4f, 0.46f, 0.5f)]
    [InlineData(0.6f, 0.64f, 1)]
    [InlineData(1.5f, 1, 1)]
    public void A_picture_is_filled_and_comes_into_sight(float value, float fill, float alpha)
    {
        var target = Make<ImageProgressorTarget>(
            """ "Image", { "type": "ImageProgressorTarget", "fillRange": [0.1, 1], "controlAlpha": true, "alphaStartEndRange": [0.2, 0.6] } """);
        target.SetValue(value);
        Assert.Equal(fill, target.image!.FillAmount, 1e-5f);
        Assert.Equal(alpha, target.image.Alpha, 1e-5f);
    }

    /// <summary>
    /// The right anchor follows the value up to 1. The mapped left anchor runs backwards from 1 to
    /// 0.2, so 0.5 gives 0.6.
    /// </summary>
    [Theory]
    [InlineData("", 0.5f, 0, 0.5f)]
    [InlineData("", 1.5f, 0, 1)]
    [InlineData("\"minXAnchor\": 1, \"minXAnchorMap\": [1, 0.2],", 0.5f, 0.6f, 0.5f)]
    public void A_bar_grows_in_its_parent(string fields, float value, float from, float to)
    {
        var target =
            Make<RectTransformProgressorTarget>($$"""{ "type": "RectTransformProgressorTarget", {{fields}} "controlMaxYAnchor": false }""");
        target.SetValue(value);
        var rect = (RectTransform)target.transform;
        Assert.Equal(from, rect.AnchorMin.X, 1e-5f);
        Assert.Equal(to, rect.AnchorMax.X, 1e-5f);
    }

    [Fact]
    public void A_slider_only_follows_while_it_is_visible()
    {
        var target = Make<SliderProgressorTarget>(""" "Slider", "SliderProgressorTarget" """);
        target.SetValue(0.25f);
        target.sceneObject.SetActive(false);
        // The value set while the object is inactive is dropped, so the slider keeps 0.25.
        target.SetValue(0.75f);
        Assert.Equal(0.25f, target.slider!.Value);
    }

    /// <summary>
    /// 0.125 times 100 is 12.5, written as 12 between prefix and suffix. The formatter shortens
    /// 1234567 to 1.23M, and with setText off the label stays empty.
    /// </summary>
    [Theory]
    [InlineData("\"multiplier\": 100, \"prefix\": \"x\", \"suffix\": \"%\"", 0.125f, "x12%")]
    [InlineData("\"useNumberFormatter\": true", 1234567, "1.23M")]
    [InlineData("\"setText\": false", 7, "")]
    public void A_number_is_written_whole_or_short(string fields, float value, string text)
    {
        var target = Make<TextMeshProgressorTarget>($$""" "Label", { "type": "TextMeshProgressorTarget", {{fields}} } """);
        target.SetValue(value);
        Assert.Equal(text, target.textLabel!.Text);
    }
}
