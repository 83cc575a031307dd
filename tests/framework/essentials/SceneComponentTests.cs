/*
 * Checks single components that stand in a scene: a cover, a stencil mask, an activity switch, hit
 * data, a walking animation and an animation played at start. Most tests put one component into a
 * "Thing" blueprint through Load, trigger it by an event, a property or passing time, and look at
 * the resulting object. The last test loads a whole figure, because mask, clip and event sender
 * have to work together there.
 */
namespace Norvane.Tests;

public class SceneComponentTests : GameTest
{
    /// <summary>
    /// This test assembly is passed along with that of Actor so that Walker can be found by name in
    /// the JSON. Other files are loaded in the same call, so the blueprint can refer to their
    /// assets.
    /// </summary>
    static SceneObject Load(string components, params ContentFile[] others)
    {
        Content.Load([ContentFile.FromText("Thing.json", $$"""{ "blueprint": { "components": [{{components}}] } }"""), .. others],
            typeof(Actor).Assembly, typeof(SceneComponentTests).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Thing")!);
    }

    [Fact]
    public void The_cover_is_removed_by_the_greet_event()
    {
        var cover = Load("""{ "type": "BluescreenFixCanvas", "greet": { "key": "Hello", "address": "Global" } }""",
            ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Hello"] }"""));
        // Ten frames without the event show that time alone does not remove the cover.
        game.Frames(10);
        Assert.True(cover.IsAlive());
        EventRegistry.Raise("Hello");
        game.Frames(1);
        Assert.False(cover.IsAlive());
        // The cover is gone by now, and raising the event again must not fail on a listener that
        // was left behind.
        EventRegistry.Raise("Hello");
    }

    [Fact]
    public void A_stencil_is_set_on_the_images_own_material()
    {
        var stencil = Load(""" "RectTransform", { "type": "UIInvertMasker", "material": "Paper" } """,
            ContentFile.FromText("stuff.json", """{ "list": "Material", "assets": ["Paper"] }""")).GetComponent<UIInvertMasker>()!;
        // The image has its stencil operation set to 2 while the shared Paper asset stays at 0, so
        // other users of Paper are not affected.
        Assert.Equal((2, 0), (stencil.Material.GetFloat("_StencilOp"), Assets.Find<Material>("Paper")!.GetFloat("_StencilOp")));
    }

    [Fact]
    public void SetActiveAtAwake_deactivates_the_object_when_it_is_created() =>
        Assert.False(Load("""{ "type": "SetActiveAtAwake", "isActive": false }""").ActiveSelf);

    [Fact]
    public void Every_hit_raises_an_event_but_an_incoming_attack_only_its_start()
    {
        var data = new PositionalHittableObjectData();
        var told = new List<string>();
        data.onHasIncomingAttackChanged += (_, _, now) => told.Add("incoming " + now);
        data.onLatestIncomingHitDataChanged += (_, _, now) => told.Add("aimed at " + now.Point.X);
        data.onLatestHitDataChanged += (_, old, now) => told.Add($"hit {old.Point.X} {now.Point.X}");
        // The second round repeats the same values. HasIncomingHit is already true and stays
        // silent, whereas both hit properties raise their events again even for an equal hit, as
        // "hit 3 3" shows.
        for (var i = 0; i < 2; i++)
        {
            data.HasIncomingHit = true;
            // A chained assignment runs from right to left: LatestHitData is set first, so "hit"
            // comes before "aimed at" in the expected list.
            data.LatestIncomingHit = data.LatestHitData = new() { Point = new(3, 0, 0) };
        }
        Assert.Equal(["incoming True", "hit 0 3", "aimed at 3", "hit 3 3", "aimed at 3"], told);
    }

    /// <summary>
    /// Hands its speed to the handler once per tick, so the test can change Speed and let frames
    /// pass.
    /// </summary>
    class Walker : Component
    {
        [Authored] public MovementAnimationHandler Legs = new();
        public float Speed;

        protected override void WhenTicked() => Legs.UpdateAnimation(Speed);
    }

    [Fact]
    public void The_gait_adapts_to_the_speed_gradually()
    {
        var walker = Load("""
            "AnimationPlayer",
            { "type": "Walker", "Legs": { "animPlayerComponent": ".", "moveLocomotion": { "clips": [{ "clip": "Stand", "at": 0 }, { "clip": "Run", "at": 1 }] },
              "locomotionParameterHandlingRange": [0, 4], "locomotionParameterRange": [0, 1], "animationSpeedHandlingRange": [2, 2], "animationSpeedRange": [0.5, 3] } }
            """, ContentFile.FromText("Clips.json", """{ "list": "AnimationClip", "assets": [{ "name": "Stand", "length": 1, "mode": "Loop" }, { "name": "Run", "length": 1, "mode": "Loop" }] }"""))
            .GetComponent<Walker>()!;
        // 8 lies beyond the handled range of 0 to 4, so the parameter is held at 1 and does not
        // become 2. The range for the animation speed, 2 to 2, has no width; the lower value 0.5
        // is expected, not the result of a division by zero.
        walker.Speed = 8;
        game.Seconds(2);
        var legs = (MixerState<float>)walker.GetComponent<AnimationPlayer>()!.Layer(0).Current!;
        Assert.Equal(1, legs.Parameter, 0.001f);
        Assert.Equal(0.5f, legs.Speed, 0.001f);

        walker.Speed = 0;
        game.Frames(1);
        // One frame after the stop the parameter has moved just a little from 1 towards 0, which
        // shows the smoothing. A direct assignment would give 0 here.
        Assert.InRange(legs.Parameter, 0.8f, 0.9f);
        game.Seconds(2);
        Assert.Equal(0, legs.Parameter, 0.001f);
    }

    [Fact]
    public void An_animation_begins_with_its_scene_for_a_part_of_the_body_and_raises_its_events()
    {
        // The clip moves both Arm and Leg to a height of 1, but the mask lists Arm alone, so Leg
        // shows whether the mask works. With a fade of 0 the pose counts fully from the start.
        Content.Load(
            [ContentFile.FromText("Wave.json", """
                { "type": "AnimationClip", "mode": "Loop", "tracks": { "Arm.position": [[0, [0, 1]], [1, [0, 1]]], "Leg.position": [[0, [0, 1]], [1, [0, 1]]] },
                  "events": [{ "time": 0.25, "call": "SendTarvosEvent" }] }
                """),
             ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Waved"] }"""),
             ContentFile.FromText("Arms.json", """{ "type": "BodyMask", "parts": ["Arm"] }"""),
             ContentFile.FromText("Waving.json",
                 """{ "type": "AnimPlayerPlayDataSetup", "transition": { "type": "ClipTransition", "clip": "Wave", "fade": 0 } }"""),
             ContentFile.FromText("Figure.json", """
                { "blueprint": {
                    "components": ["CoreActor", "AnimationPlayer", { "type": "MonoTarvosEventSender", "eventToSend": { "key": "Waved", "address": "Context" } },
                      { "type": "PlayAnimationAtStart", "animPlayer": ".", "layer": 1, "avatarMask": "Arms", "setup": "Waving" }],
                    "children": [{ "name": "Arm" }, { "name": "Leg" }] } }
                """)], typeof(Actor).Assembly);
        var (figure, waves) = (Objects.Clone(Assets.Find<SceneObject>("Figure")!).transform, 0);
        var actor = figure.GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        // The sender uses the address "Context", so the event is expected on this actor and is
        // registered there, not globally.
        EventRegistry.Register(actor, "Waved", _ => waves++);
        // Half a second passes the clip's event at 0.25 once and ends before the loop of one
        // second comes round, hence a single wave.
        game.Seconds(0.5f);
        Assert.Equal((1, 0, 1), (figure.GetChild(0).LocalPosition.Y, figure.GetChild(1).LocalPosition.Y, waves));
    }
}
