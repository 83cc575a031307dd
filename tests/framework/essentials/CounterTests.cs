/*
 * Plays one scenario from a click to the pixels: the button raises an event, the boss switches to
 * a state that runs a pooled digger, and the digger drains the boss's health. A handler on the
 * health passes the new share to the Progressor, which moves an image fill and a number towards
 * it. MNF_Health puts the health on the boss, and Drill finds it through the actor that uses the
 * digger, so the chain depends on the digger being run by the boss.
 */
namespace Norvane.Tests;

/// <summary>Pools, attributes, bars and numbers together in a small scene.</summary>
public class CounterTests : Workshop
{
    class MNF_Health : MBDataSetManifest
    {
        /// <summary>
        /// The JSON calls this field "health", without the underscore.
        /// </summary>
        [Authored] DSInstaller<NumericAttributeDataSet> _health = new();
        public override void OnInstallManifestData(IActor? actor) => _health.InstallField(actor);
    }

    /// <summary>Reduces the boss's health while it is active.</summary>
    class Drill : MonoStateComponent
    {
        /// <summary>
        /// Takes ten with each update, from the user of the digger and not from the digger itself.
        /// </summary>
        protected override void OnEnter() =>
            RegisterUpdate(UpdateMode.Update, () => Actor.UserActor!.GetDataSet<NumericAttributeDataSet>().Current -= 10);
    }

    [Fact]
    public void A_press_on_a_button_sends_out_a_pooled_actor_whose_work_costs_health_that_a_bar_and_a_number_show()
    {
        // The parts are linked by names: button Dig raises Clicked, the switch maps it to the
        // child Send, and that state runs the blueprint Digger.
        var boss = Boss(
            """{ "type": "MultiEventBasedStateSwitch", "setup": [{ "Key": { "key": "Clicked", "address": "Context" }, "Value": "Send" }] }""",
            """
            , { "name": "Send", "components": [{ "type": "State_RunTransientActorListInSequence", "onBeforeStartActor": "Starting", "transientRunners": [{ "blueprint": "Digger", "runByActorUser": true }] }] },
            { "name": "Screen", "components": ["Canvas"], "children": [
                { "name": "Dig", "rect": [0, 0, 300, 120], "components": ["Image", "Button", { "type": "TarvosButtonEventSender", "button": ".", "eventToSend": { "key": "Clicked", "address": "Context" } }] },
                { "name": "Bar", "rect": [0, 400, 300, 60], "components": [
                    { "type": "Progressor", "duration": 0.25, "progressorTargets": ["./ImageProgressorTarget", "Number/TextMeshProgressorTarget"] }, "Image", "ImageProgressorTarget"],
                  "children": [{ "name": "Number", "rect": "Fill", "components": ["Label", { "type": "TextMeshProgressorTarget", "multiplier": 1234, "useNumberFormatter": true }] }] }] }
            """,
            """{ "type": "MNF_Health", "health": { "current": 40, "max": 40 } },""",
            ContentFile.FromText("Digger.json", """{ "blueprint": { "extends": "Short", "children": [{ "name": "Work", "components": [{ "type": "GOMultiState", "before": "Job" }, "Drill"] }] } }"""));
        var health = boss.GetDataSet<NumericAttributeDataSet>();
        var bar = boss.GetComponentInChildren<Progressor>()!;
        var fill = bar.GetComponent<Image>()!;
        var number = bar.GetComponentInChildren<Label>()!;
        List<string> told = [];
        // "empty" is missing from the expected list, so this also proves that the health stays
        // above its minimum.
        health.onMinimumReached += (_, _, _) => told.Add("empty");
        health.onCurrentChanged += (_, old, now) =>
        {
            told.Add($"{old}>{now}");
            bar.SetValue(health.CurrentPercentage, animated: true);
        };
        // Fills the bar at once, so that the later animation starts from 1. The label shows 1
        // times 1234, shortened to 1.23K.
        bar.SetValue(1, animated: false);
        boss.BeginIfNot();
        game.Frames(2);
        Assert.Equal("1.23K", number.Text);

        PlayScript.Parse("click Dig").Start();
        Assert.True(game.Until(() => trace.Count > 0, 1));
        // Fetched while the digger is running, because the test needs this instance again after
        // its work.
        var digger = boss.GetDataSet<ActorUserDataSet>().RunningList[0];
        Assert.True(digger.sceneObject.ActiveSelf);
        Assert.True(game.Until(() => !digger.IsRunning, 1));
        // The digger has ended and is switched off, but its object can still be read.
        Assert.Equal(("+Digger -Digger", false), (Traced(), digger.sceneObject.ActiveSelf));
        // Three updates fit into the digger's run, which takes the health from 40 to 10.
        Assert.Equal(["40>30", "30>20", "20>10"], told);

        // The health is already at 10 of 40, but the bar is still on its way from 1 to 0.25.
        Assert.InRange(fill.FillAmount, 0.26f, 0.99f);
        // Outlasts the bar's duration of 0.25 seconds. The number is then 0.25 times 1234, or
        // 308.5, shown as 308.
        game.Seconds(0.3f);
        Assert.Equal((0.25f, "308"), (fill.FillAmount, number.Text));
    }
}
