/*
 * Checks a panel that finds its clips by name in a QuickAnimComponent and is opened and closed by
 * events. Window writes its status hooks to the shared trace, where the "Way" and "Gone" states
 * write too, so one text shows the order of hooks and states. The single test walks through
 * opening, closing, interruption and stopping, and Told empties the trace between the steps.
 */
namespace Norvane.Tests;

public class NamedClipPanelTests : GameTest
{
    class Window : QAToggleableActor
    {
        protected override void OnOpening() => PanelTests.Trace.Add("opening");
        protected override void OnOpened() => PanelTests.Trace.Add("opened");
        protected override void OnClosing() => PanelTests.Trace.Add("closing");
        protected override void OnClosed() => PanelTests.Trace.Add("closed");
    }

    /// <summary>
    /// Reading also clears the trace, so each comparison covers what happened since the last call.
    /// Calling it without using the result discards entries.
    /// </summary>
    static string Told()
    {
        var text = string.Join(' ', PanelTests.Trace);
        PanelTests.Trace.Clear();
        return text;
    }

    [Fact]
    public void Clips_are_found_by_name_and_a_status_event_is_raised_before_its_state_begins()
    {
        PanelTests.Trace.Clear();
        Content.Load(
            [ContentFile.FromText("Clips.json", """{ "list": "AnimationClip", "assets": [{ "name": "Rising", "length": 0.5 }] }"""),
             ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Open", "Close"] }"""),
             ContentFile.FromText("Panel.json", """
                { "blueprint": { "components": [
                    { "type": "QuickAnimComponent", "playOnStart": false, "anims": [{ "name": "Opening", "source": "Rising" }] },
                    { "type": "Window", "openIfNot": "Open", "closeIfNot": "Close", "opening": "Way", "invisible": "Gone",
                      "toggleableData": { "openingMode": "Animation", "closingMode": "Animation", "quickAnimComponent": "." } } ],
                  "children": [{ "name": "Way", "components": ["Phase"] }, { "name": "Gone", "components": ["Phase"] }] } }
                """)], typeof(Actor).Assembly, typeof(NamedClipPanelTests).Assembly);
        var panel = Objects.Clone(Assets.Find<SceneObject>("Panel")!).GetComponent<Window>()!;
        panel.InitializeIfNot();
        panel.BeginIfNot();
        // Beginning reports the closed status right away, hook first and state second.
        Assert.Equal("closed +Gone", Told());
        Assert.False(panel.GetComponent<QuickAnimComponent>()!.enabled);

        EventRegistry.Raise(panel, "Open");
        // 0.4 of the clip's 0.5 seconds have passed, so "opened" must not appear yet; the next 0.2
        // complete it.
        game.Seconds(0.4f);
        Assert.Equal("opening +Way -Gone", Told());
        game.Seconds(0.2f);
        Assert.Equal("opened -Way", Told());

        // Without a closing clip, it closes immediately. If a clip is interrupted, its end event is not raised.
        EventRegistry.Raise(panel, "Close");
        Assert.Equal("closing closed +Gone", Told());
        EventRegistry.Raise(panel, "Open");
        EventRegistry.Raise(panel, "Close");
        Told();
        // Far more than the clip's length passes, so a leftover end event of the interrupted
        // opening would show up here.
        game.Seconds(1);
        Assert.Equal("", Told());

        // A stopped panel no longer reacts to its open event.
        panel.StopIfNot();
        Told();
        EventRegistry.Raise(panel, "Open");
        Assert.Equal("", Told());
    }
}
