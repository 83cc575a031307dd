/*
 * Runs a panel whose release button passes from one condition to the next, Fuel and then Dig,
 * where the last one starts the run. Each case is a list of steps that finish a condition, click,
 * block or stop, with a frame after each step. The end state is then written as a short text and
 * compared: whether the panel is open, which holders are running and whether the run was released.
 */
using Engine;

namespace Blastrix.Tests;

public class ReleaseButtonTests : Yard
{
    [Theory]
    [InlineData("", "open Fuel")]
    [InlineData("done", "open Dig")]
    [InlineData("done click", "open Dig released")]
    [InlineData("done click click", "open Dig released")]       // one click starts a single run
    [InlineData("done +a", "closed")]
    [InlineData("done +a +b -a", "closed")]
    [InlineData("done +a +b -a -b", "open Fuel")]               // all conditions are checked again
    [InlineData("done work", "closed")]
    [InlineData("done work rest", "open Fuel")]
    [InlineData("stop", "closed")]
    public void Each_condition_has_the_button_in_turn_until_the_last_one_starts_the_run(string steps, string expected)
    {
        // Each blocker stands for some other reason to hide the button. The letter after + or - in
        // a step picks one, so two can overlap and be removed separately.
        var blockers = new Dictionary<char, DS_ReleaseLogic> { ['a'] = new(), ['b'] = new() };
        var unit = Unit(
            components: """{ "type": "MNF_ReleaseLogic", "releaseButton": { "installGlobal": true } },""",
            children: """
                { "name": "Break", "components": ["State_BlockReleaseButtonWhileWorking"] },
                { "name": "Panel",
                  "components": [
                    { "type": "MNF_ReleaseButtons", "ReleaseButtonHolders": ["Fuel", "Dig"] },
                    { "type": "ToggleableActor", "running": "Working", "toggleableData": { "toggleObject": "Dig" } } ],
                  "children": [
                    { "name": "Working", "components": ["State_ReleaseButtonRunChild"] },
                    { "name": "Fuel", "components": ["CoreActor", "CoreManifest"] },
                    { "name": "Dig", "components": ["Button", { "type": "CoreActor", "running": "." }, "CoreManifest", { "type": "MNF_ButtonVariable", "value": "." },
                        { "type": "State_ReleaseButtonAbleToRelease", "releaseEvent": { "key": "Release", "address": "Global" } }] } ] }
                """,
            others: [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Release"] }""")]);
        var released = 0;
        EventRegistry.Register("Release", _ => released++);
        var panel = unit.GetComponentInChildren<ToggleableActor>()!;
        // This list is shared globally. The steps change it directly, while the work and rest
        // steps go through the state under "Break".
        var blocking = GlobalDataSets.GetDataSet<DS_ReleaseLogic>().Blocking;
        var rest = unit.GetComponentInChildren<State_BlockReleaseButtonWhileWorking>()!;
        CoreActor Holder(string name) => panel.transform.Find(name)!.GetComponent<CoreActor>()!;

        panel.InitializeIfNot();
        panel.BeginIfNot();
        // An empty text splits into one empty step. It matches no branch but still runs a frame,
        // so the first case also sees a settled panel.
        foreach (var step in steps.Split(' '))
        {
            if (step == "done") Holder("Fuel").StopIfNot();
            else if (step == "click") { if (Holder("Dig").GetComponent<Button>()! is { IsInteractable: true } button) button.Click(); }
            else if (step == "work") rest.CheckoutEnter(unit);
            else if (step == "rest") rest.CheckoutExit();
            else if (step == "stop") panel.StopIfNot();
            else if (step is ['+', var added]) blocking.Add(blockers[added]);
            else if (step is ['-', var removed]) blocking.Remove(blockers[removed]);
            game.Frames();
        }
        var isOpen = panel.GetDataSet<DS_IToggleable>().IsOpeningOrOpened && panel.IsRunning;
        // The names are tested in a fixed order, which keeps the text predictable. A plain
        // "closed" also demands that neither holder is running.
        var holding = string.Concat(new[] { "Fuel", "Dig" }.Where(name => Holder(name).IsRunning).Select(name => " " + name));
        Assert.Equal(expected, (isOpen ? "open" : "closed") + holding + (released > 0 ? " released" : ""));
        // The text only tells whether there was a release, so a second one would go unnoticed
        // without this check.
        Assert.InRange(released, 0, 1);
    }
}
