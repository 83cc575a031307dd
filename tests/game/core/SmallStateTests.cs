using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class SmallStateTests : Yard
{
    [Theory]
    [InlineData(0, "Run")]
    [InlineData(1, "Look Run")]
    [InlineData(5, "Look A B Run")]
    public void A_thing_moves_among_its_siblings_and_back(int index, string order)
    {
        var unit = Unit($$"""
            { "type": "SetSiblingIndexState", "transform": "Run", "siblingIndex": {{index}}, "resetDefaultOnExit": true },
            { "type": "SetLocalPositionState", "setTransform": "Look", "localPosition": [1, 2, 0], "resetOnExit": true }
            """, children: """{ "name": "A" }, { "name": "B" }""");
        var look = unit.transform.Find("Look")!;
        unit.transform.Position = new(9, 9, 0);
        Assert.StartsWith(order, Order());
        Assert.Equal(new(1, 2, 0), look.LocalPosition);
        unit.StopIfNot();
        Assert.Equal("Run Look A B", Order());
        Assert.Equal(Vector3.Zero, look.LocalPosition);

        string Order() => string.Join(' ', unit.transform.Children.ToArray().Select(child => child.name));
    }

    [Fact]
    public void A_switch_leads_to_one_of_two_states_and_is_off_afterwards()
    {
        var unit = Unit("""{ "type": "BoolDatasetSM", "trueState": "On", "falseState": "Off" }""", """{ "type": "BrixBoolManifest", "boolVar": { "value": true } }""",
            """{ "name": "On", "components": ["EmptyState"] }, { "name": "Off", "components": ["EmptyState"] }""");
        var isOn = unit.GetDataSet<IVar<bool>>();
        Assert.Equal((true, false), Running());
        isOn.Value = false;
        Assert.Equal((false, true), Running());
        isOn.Value = true;
        unit.StopIfNot();
        Assert.Equal((false, false, false), (isOn.Value, Running().Item1, Running().Item2));

        (bool, bool) Running() => (Runs("On"), Runs("Off"));
        bool Runs(string name) => unit.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning;
    }

    [Fact]
    public void An_actor_stops_a_frame_after_what_it_waited_for()
    {
        var unit = Unit("""{ "type": "EmptyState", "finishOnEnter": true }, { "type": "StopActorOnStateFinishedState", "state": "Run/EmptyState#2" }""");
        Assert.True(unit.IsRunning);
        game.Frames(2);
        Assert.False(unit.IsRunning);
    }
}
