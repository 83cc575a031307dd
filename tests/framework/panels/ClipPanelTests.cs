/*
 * Checks panels whose visibility follows animation clips, and the states and finish event that go
 * with it. The constructor builds one panel from JSON, initializes and begins it, and keeps its
 * data set and canvas group for the tests. Most time-based checks go through After, which lets
 * game time pass and then reports status, alpha and input. States write their entering and leaving
 * to the trace in PanelTests, which is shared and must be cleared when earlier entries would
 * disturb a comparison.
 */
namespace Norvane.Tests;

/// <summary>Panels that are shown and hidden by clips.</summary>
public class ClipPanelTests : GameTest
{
    readonly CanvasGroup group;
    readonly ToggleableDataSet data;
    readonly ToggleableActor panel;

    /// <summary>
    /// The trace is emptied before the panel exists, since entries of earlier tests would otherwise
    /// stay in it. The panel must be initialized and begun before its data set is used.
    /// </summary>
    public ClipPanelTests()
    {
        PanelTests.Trace.Clear();
        PanelTests.ListenForErrors();
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Changed"] }"""),
             ContentFile.FromText("Clips.json",
                 """{ "list": "AnimationClip", "assets": [{ "name": "Rising", "length": 0.5 }, { "name": "Sinking", "length": 0.5 }] }"""),
             ContentFile.FromText("Panel.json", """
                { "blueprint": { "components": [
                    "Canvas", "CanvasGroup", "AnimationPlayer",
                    { "type": "ToggleableActor", "whenClosedFinish": true, "running": "Runs", "visible": "Seen", "toggleableData": {
                        "openingMode": "Animation", "closingMode": "Animation", "updateCanvasVisibility": true,
                        "openingClip": "Rising", "closingClip": "Sinking", "closingSpeed": 2 } },
                    { "type": "TarvosButtonSimpleToggleableController", "button": "Switch", "toggle": true } ],
                  "children": [
                    { "name": "Runs", "components": ["MultiStateComponent",
                      { "type": "ToggleableAdapter", "toggleableName": "Drawer", "opened": "Full", "openingAndOpened": "Out" },
                      { "type": "PanelVisibleBranchState", "onStatusChanged": "Changed", "visible": "Lit", "openingAndOpened": "Wide" }] },
                    { "name": "Lit", "components": ["Phase"] }, { "name": "Wide", "components": ["Phase"] },
                    { "name": "Seen", "components": ["Phase"] }, { "name": "Full", "components": ["Phase"] }, { "name": "Out", "components": ["Phase"] },
                    { "name": "Switch", "components": ["Button"] } ] } }
                """)], typeof(Actor).Assembly, typeof(ClipPanelTests).Assembly);
        panel = Objects.Clone(Assets.Find<SceneObject>("Panel")!).GetComponent<ToggleableActor>()!;
        panel.InitializeIfNot();
        panel.BeginIfNot();
        // Without a key this is the panel's own toggleable; the adapter's one on the child "Runs"
        // is reached by the key "Drawer".
        data = panel.GetDataSet<ToggleableDataSet>();
        group = panel.GetComponent<CanvasGroup>()!;
    }

    (ToggleableStatus Status, float Alpha, bool TakesPresses) After(float seconds)
    {
        // Time passes before anything is read. Alpha is rounded to one decimal because whole
        // frames need not end on the exact time.
        game.Seconds(seconds);
        return (data.Status, MathF.Round(group.Alpha, 1), group.BlocksInput);
    }

    [Fact]
    public void A_panel_fades_with_its_clips_and_accepts_presses_only_when_it_is_open()
    {
        Assert.Equal((ToggleableStatus.Closed, 0, false), After(0));
        var player = panel.GetComponent<AnimationPlayer>()!;
        // At rest in the closed state, neither the player nor its animator may stay enabled.
        Assert.False(player.enabled || player.Animator.enabled);

        panel.GetComponentInChildren<Button>()!.Click();
        // The clip lasts 0.5 seconds, so after 0.27 the alpha is about 0.54, which rounds to 0.5.
        Assert.Equal((ToggleableStatus.Opening, 0.5f, false), After(0.27f));
        // It reverses on the way, at twice the speed.
        data.CloseIfNot(default);
        data.OpenIfNot(default);
        Assert.Equal((ToggleableStatus.Opened, 1, true), After(0.55f));
        panel.GetComponentInChildren<Button>()!.Click();
        // At speed 2 closing takes 0.25 seconds. After 0.17 about 0.68 of it is done, leaving an
        // alpha of 0.32.
        Assert.Equal((ToggleableStatus.Closing, 0.3f, false), After(0.17f));

        string? end = null;
        panel.onActorFinished += args => end = args.EventID;
        Assert.Equal((ToggleableStatus.Closed, 0, false), After(0.2f));
        // Closing completely ends the actor because of whenClosedFinish. "Seen" is entered and
        // left once: the reversal on the way never made the panel invisible.
        Assert.Equal(("FinishedByClose", false, "+Seen -Seen"), (end, panel.IsRunning, string.Join(' ', PanelTests.Trace)));
    }

    [Fact]
    public void States_can_follow_the_panel_by_its_status_event()
    {
        var events = new ToggleableEventDataSet();
        // The event set is created in code, so its key is filled in through the field table.
        FieldTable.Find(typeof(EventField<ToggleArgs>), "key")!.Set(events.OnStatusChanged, Assets.Find<EventKey>("Changed")!);
        // Opening counts as both visible and openingAndOpened, so both states begin. Closing is
        // still visible, so "Lit" stays and just "Wide" ends.
        foreach (var (change, expected) in new (Action, string)[] { (() => data.OpenIfNot(default), "+Lit +Wide"),
            (() => data.CloseIfNot(default), "-Wide") })
        {
            change();
            // Clearing after the change removes what the panel's own states wrote, so the
            // comparison covers the effect of the event alone.
            PanelTests.Trace.Clear();
            events.OnStatusChanged.Raise(panel, new(panel, data));
            Assert.Equal(expected, string.Join(' ', PanelTests.Trace));
        }
    }

    /// <summary>
    /// In the second row entering asks to play and to stop at once, and stopping wins; leaving then
    /// starts the clip.
    /// </summary>
    [Theory]
    [InlineData(""" "playOnEnter": true, "stopOnExit": true """, true, false)]
    [InlineData(""" "playOnEnter": true, "stopOnEnter": true, "playOnExit": true """, false, true)]
    public void A_state_plays_a_clip_or_stops_it(string options, bool isPlaying, bool isPlayingAfterwards)
    {
        Content.Load([ContentFile.FromText("Shine.json", """{ "type": "AnimationClip", "length": 9 }"""),
            ContentFile.FromText("Star.json", $$"""
            { "blueprint": { "components": [
                { "type": "TweenClipPlayer", "clip": "Shine" }, { "type": "State_PlayTweenClipAnimator", "animatorPlayer": ".", {{options}} }] } }
            """)], typeof(Actor).Assembly);
        var star = Objects.Clone(Assets.Find<SceneObject>("Star")!);
        var (player, state) = (star.GetComponent<TweenClipPlayer>()!, star.GetComponent<State_PlayTweenClipAnimator>()!);
        state.CheckoutEnter(panel);
        Assert.Equal(isPlaying, player.IsPlaying);
        state.CheckoutExit();
        Assert.Equal(isPlayingAfterwards, player.IsPlaying);
    }

    [Fact]
    public void Code_can_set_the_visibility_directly()
    {
        // A closed panel ignores the value and stays at 0.
        data.UpdateVisibility(0.5f);
        Assert.Equal(0, data.Visibility);
        data.OpenIfNot(default);
        // While the panel is opening, 1.7 is limited to 1, and reaching 1 completes the opening
        // without any clip time.
        data.UpdateVisibility(1.7f);
        Assert.Equal((ToggleableStatus.Opened, 1), (data.Status, data.Visibility));
    }

    [Fact]
    public void An_actor_can_have_several_toggleables_by_key()
    {
        var drawer = panel.GetDataSet<ToggleableDataSet>("Drawer");
        Assert.NotSame(data, drawer);
        drawer.OpenIfNot(default);
        drawer.CloseIfNot(default);
        // The drawer has no animation, so both calls finish at once. It enters "Out" on opening
        // and "Full" when opened, and leaves both on closing.
        Assert.Equal("+Out +Full -Full -Out", string.Join(' ', PanelTests.Trace));
    }
}
