/*
 * Plays named animations on a small object built from JSON and checks position, events and logged
 * errors. The constructor loads one shared clip and a Sign object whose two animations, Idle and
 * Show, both use it, and each test then advances the game clock and reads where Look has moved.
 * The clip raises Look from 0 to 10 in one second, so the height is ten times the clip time.
 */
namespace Norvane.Tests;

public class QuickAnimTests : GameTest
{
    readonly QuickAnimComponent animation;

    public QuickAnimTests()
    {
        Content.Load(
            [ContentFile.FromText("Rising.json",
                """{ "type": "AnimationClip", "tracks": { "Look.position.y": [[0, 0], [1, 10, "Linear"]] } }"""),
             ContentFile.FromText("Sign.json", """
                { "blueprint": { "components": [
                    { "type": "QuickAnimComponent", "anims": [
                        { "name": "Idle", "mode": "Loop", "source": "Rising" },
                        { "name": "Show", "speed": 0.5, "source": "Rising",
                          "bindings": [{ "path": "Look", "propName": "position.x", "curve": [[0, 0], [1, 4, "Linear"]] }],
                          "events": [{ "time": 0.5, "funtionName": "InvokeQuickAnimEvent", "stringParam": "Light" }] } ] },
                    { "type": "QuickAnimEngineEvent", "events": [
                        { "eventName": "Light", "onEvent": [{ "target": "Lamp", "call": "SetActive", "flag": true }] }] } ],
                  "children": [{ "name": "Look" }, { "name": "Lamp", "active": false }] } }
                """)], typeof(Actor).Assembly);
        animation = Objects.Clone(Assets.Find<SceneObject>("Sign")!).GetComponent<QuickAnimComponent>()!;
    }

    Vector3 Look => animation.transform.Find("Look")!.LocalPosition;

    [Fact]
    public void The_first_animation_plays_on_every_enable_in_its_mode()
    {
        game.Seconds(1.5f);
        // After 1.5 seconds the looping clip is halfway through its second pass, so the height is
        // 5.
        Assert.Equal(5, Look.Y, 0.4f);

        animation.SetClipMode("Idle", PlaybackMode.Once);
        // Changing the mode starts the clip again at once, before another frame has run.
        Assert.Equal(0, Look.Y);
        game.Seconds(1.5f);
        Assert.False(animation.IsPlaying);

        animation.sceneObject.SetActive(false);
        animation.sceneObject.SetActive(true);
        Assert.True(animation.IsPlaying);
        Assert.Equal("Idle", animation.CurrentlyPlayingClipName);
    }

    /// <summary>
    /// The speed 0.5 of Show times the multiplier 2 gives normal speed. After 0.6 seconds the added
    /// curve stands at 0.6 * 4 = 2.4 and the shared one at 6, and the event at 0.5 has switched on
    /// the Lamp.
    /// </summary>
    [Fact]
    public void An_animation_adds_its_own_curves_and_events_without_changing_the_shared_clip()
    {
        game.Frames(2);
        animation.SpeedMultiplier = 2;
        animation.sceneObject.PlayQuickAnim("Show");
        game.Seconds(0.6f);
        Assert.Equal(2.4f, Look.X, 0.2f);
        Assert.Equal(6, Look.Y, 0.4f);
        Assert.True(animation.transform.Find("Lamp")!.sceneObject.ActiveSelf);
        Assert.Empty(Assets.Find<AnimationClip>("Rising")!.Events);
        // Two calls give two different clips, so a caller can't reach the playing clip by
        // comparing or keeping one of them.
        Assert.NotSame(animation.GetAnimationClip("Show"), animation.GetAnimationClip("Show"));
    }

    [Fact]
    public void An_animation_that_cannot_be_played_is_logged_and_changes_nothing()
    {
        animation.Play("Dance");
        Assert.Equal("Idle", animation.CurrentlyPlayingClipName);
        animation.Stop("Idle");
        Assert.Equal(0, animation.CurrentlyPlayingClipSpeed);
        animation.enabled = false;
        animation.Play("Idle");
        Assert.False(animation.IsPlaying);
        // The errors are claimed after all the calls, since a failed call logs its message and
        // lets the test go on.
        ExpectError("Unable to find clip with name Dance");
        ExpectError("No animation is currently playing");
        ExpectError("cannot be played when component is not active");
    }
}
