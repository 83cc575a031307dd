/*
 * Checks the states with which a unit answers an event raised on it: camera shake, animator
 * trigger, flash and screen tint. Sensitive builds a unit whose child "Feedback" holds a
 * controller and its response states, and Answer enters that controller, after which raised events
 * reach the responses. They go on until the controller exits or the unit's object is switched off.
 */
using Engine;

namespace Blastrix.Tests;

public class EventResponseTests : Yard
{
    static readonly ContentFile signals = ContentFile.FromText("signals.json", """
        { "signals": [
            { "key": "Shaken", "argument": "CameraRigImpulseArgs", "neverRaised": true, "heard": { "CameraRigImpulseEventResponseStateController.genericEvent": "Context" } },
            { "key": "Touched", "neverRaised": true, "heard": { "CustomEventResponseStateController.event": "Context" } } ] }
        """);

    /// <summary>Creates a unit that responds to events with the given states.</summary>
    CoreActor Sensitive(string controller, string responses, string components = "", params ContentFile[] others) =>
        Unit("", components, $$"""{ "name": "Feedback", "components": ["{{controller}}", {{responses}}] }""", [signals, .. others]);

    /// <summary>
    /// Initialises the controller before entering it and returns it so that a test can exit it
    /// later. The lookup by CustomEventResponseStateController also has to find the camera rig
    /// variant used by the shake test.
    /// </summary>
    MonoStateComponent Answer(CoreActor unit)
    {
        var controller = unit.transform.Find("Feedback")!.GetComponent<CustomEventResponseStateController>()!;
        controller.Initialize(null);
        controller.CheckoutEnter(unit);
        return controller;
    }

    [Theory]
    [InlineData(0.3f, true)]
    [InlineData(0.05f, false)]
    public void An_event_shakes_the_camera_as_strongly_as_it_says_and_tells_the_animator(float shake, bool shakes)
    {
        var unit = Sensitive("CameraRigImpulseEventResponseStateController", """
            { "type": "CameraRigImpulseEventState", "cameraRigImpulse": "ImpulseSource" }, "ImpulseSource", { "type": "EmptyState", "finishOnEnter": true },
            { "type": "AnimatorResponseState", "animator": "Animator", "triggerName": "Tremble" }
            """, """ "Animator" """);
        var view = new SceneObject("Camera").AddComponent<Camera>();
        view.sceneObject.AddComponent<CameraRig>();
        new SceneObject("View").AddComponent<RigCamera>();
        // Gives the rig time to bring the camera to its resting place, so that a later difference
        // in position comes from the shake alone.
        game.Frames(2);
        var place = view.transform.Position;

        Answer(unit);
        EventRegistry<CameraRigImpulseArgs>.Raise(unit, "Shaken", new(shake));
        game.Frames(2);
        // An impulse of 0.05 is too weak to move the camera, but the animator trigger is set in
        // both cases.
        Assert.Equal((shakes, true), (view.transform.Position != place, unit.GetComponent<Animator>()!.GetBool("Tremble")));
    }

    [Fact]
    public void Responses_continue_until_the_controller_exits()
    {
        var unit = Sensitive("CustomEventResponseStateController",
            """{ "type": "EmptyState", "finishOnEnter": true }, { "type": "Ears" }""");
        var controller = Answer(unit);
        // Both states finish on entering, so the controller counts as finished here, and still it
        // must pass on the next two events.
        Assert.True(controller.IsFinished);
        EventRegistry.Raise(unit, "Touched");
        EventRegistry.Raise(unit, "Touched");
        controller.CheckoutExit();
        EventRegistry.Raise(unit, "Touched");
        // Of the three raises, the last came after the exit and is not heard.
        Assert.Equal(2, unit.GetComponentInChildren<Ears>()!.Heard);
    }

    /// <summary>
    /// Finishes at once but counts each notification, which separates being finished from no longer
    /// listening.
    /// </summary>
    class Ears : MonoStateComponent, IEventResponseState
    {
        public int Heard;

        protected override void OnEnter() => FinishIfNot();
        public void OnNotify() => Heard++;
    }

    [Fact]
    public void A_second_flash_begins_anew()
    {
        var unit = Sensitive("CustomEventResponseStateController", """{ "type": "PercentageEffectedResponseState", "duration": 1 }""",
            """ "PercentageEffectedObjectsManifest" """);
        var look = unit.GetDataSet<PercentageEffectedObjectsDataset>();
        Answer(unit);
        EventRegistry.Raise(unit, "Touched");
        game.Seconds(0.8f);
        Assert.Equal(0.8f, look.Percentage, 0.05f);
        // Restarts the flash at 0.8 of its one second. Continuing would have reached 1 half a
        // second later; starting over gives 0.5, and after 1.1 seconds the value rests at exactly
        // 1.
        EventRegistry.Raise(unit, "Touched");
        game.Seconds(0.5f);
        Assert.Equal(0.5f, look.Percentage, 0.05f);
        game.Seconds(0.6f);
        Assert.Equal(1, look.Percentage);
    }

    [Fact]
    public void A_tint_of_the_view_always_ends()
    {
        var unit = Sensitive("CustomEventResponseStateController",
            """{ "type": "PlayRenderFeatureState", "rendererData": "Passes", "duration": 1 }""", others: [
                ContentFile.FromText("Passes.json", """{ "type": "PassList", "passes": ["Tint"] }"""),
                ContentFile.FromText("Tint.json",
                    """{ "type": "MaterialRenderFeature", "isActive": false, "Material": "Red", "Enabled": true }"""),
                ContentFile.FromText("Red.json", """{ "type": "Material" }""")]);
        // The tint is an asset looked up by name and not a part of the unit, so it would stay on
        // after the unit is gone unless the state turned it off.
        var tint = Assets.Find<MaterialRenderFeature>("Tint")!;
        Answer(unit);
        EventRegistry.Raise(unit, "Touched");
        game.Seconds(0.5f);
        // Halfway through the duration of 1 the multiplier is 0.5; it is rounded to one decimal
        // because frames do not land exactly on that time.
        Assert.Equal((true, 0.5f), (tint.IsActive, MathF.Round(tint.CurrentSettings.Material!.GetFloat("_FinalMultiplier"), 1)));
        game.Seconds(0.6f);
        Assert.False(tint.IsActive);

        EventRegistry.Raise(unit, "Touched");
        game.Frames(2);
        Assert.True(tint.IsActive);
        // Interrupts the second tint early. No frame runs before the next assertion, so the state
        // has to clean up during the deactivation itself.
        unit.sceneObject.SetActive(false);
        Assert.False(tint.IsActive);
    }
}
