/*
 * Tests components that help to set up a scene: walls around a camera's view, snapshots, pooled
 * particle effects, a toggle shown by an animator, meshes and objects bound to bones, and root
 * motion passed on as an event. Each test hands JSON to Build, which loads it as the asset Thing
 * and returns a clone. The test then calls the component directly or lets the game run, and checks
 * the scene. Log entries and the tests' own event handlers write to one list, heard, in the order
 * they come.
 */
namespace Norvane.Tests;

public class SceneHelperTests : GameTest
{
    readonly List<string> heard = [];

    /// <summary>
    /// Entries of a kind other than LogKind.Log land in heard, so a test that compares the whole
    /// list also fails on a message it did not expect.
    /// </summary>
    public SceneHelperTests() => Log.Written += entry => { if (entry.Kind != LogKind.Log) heard.Add(entry.Message); };

    /// <summary>
    /// The other files are loaded in the same call, so the JSON can name assets among them. The
    /// asset itself stays available through Assets.Find, which the pool test relies on.
    /// </summary>
    static SceneObject Build(string json, params ContentFile[] others)
    {
        Content.Load([ContentFile.FromText("Thing.json", $$"""{ "blueprint": {{json}} }"""), .. others], typeof(Actor).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Thing")!);
    }

    [Fact]
    public void Walls_stand_around_what_a_camera_sees_and_go_along()
    {
        // Ten units above the plane, looking straight down, with z pointing up on the screen.
        var handler = Build("""
            { "position": [0, 12, 0], "rotation": [90, 0, 0], "components": [{ "type": "Camera", "isOrthographic": true, "halfHeight": 4 },
                { "type": "CameraHeightBoundHandler", "camera": ".", "height": 2, "parentedSelfMovement": true }] }
            """).GetComponent<CameraHeightBoundHandler>()!;
        var width = 8 * Screen.Aspect;
        var parent = Objects.FindAll<Body3D>().Single().transform;
        // The walls are 1.2 thick, so their centres lie 0.6 outside the view, at 4 + 0.6 = 4.6
        // above and below, and their inner faces touch its edges.
        foreach (var (name, place, length) in new[]
        {
            ("RightCollider", new Vector3(width / 2 + 0.6f, 2, 0), 8f), ("LeftCollider", new(-width / 2 - 0.6f, 2, 0), 8),
            ("TopCollider", new(0, 2, 4.6f), width), ("BottomCollider", new(0, 2, -4.6f), width),
        })
        {
            var wall = parent.Find(name)!;
            Assert.Equal(0, Vector3.Distance(place, wall.Position), 0.001f);
            // The colliders are a fifth longer than the side they guard: 8 gives 9.6. The length
            // is on local z even for the two walls that run along the world's x.
            Assert.Equal(0, Vector3.Distance(new(1.2f, 6, 1.2f * length), wall.GetComponent<BoxCollider3D>()!.Size), 0.001f);
        }
        Assert.Equal(new(0, 2, 0), handler.GetPointAtHeight(new(new(0, 10, 0), -Vector3.UnitY), 2));

        var target = new SceneObject("target").transform;
        handler.FollowTarget = target;
        target.Position = new(3, 0, 4);
        game.Frames();
        Assert.Equal(target.Position, parent.Position);
        // The walls belong to the handler: destroying just the component must take their colliders
        // away too.
        Objects.Destroy(handler);
        game.Frames();
        Assert.Empty(Objects.FindAll<Collider3D>());
    }

    [Fact]
    public void A_snapshot_shows_the_whole_object_and_leaves_nothing_behind()
    {
        var taker = Build("""
            { "components": [{ "type": "Camera", "enabled": false, "isOrthographic": true, "halfHeight": 5 }, { "type": "SnapshotTaker", "camera": ".", "snapshotPoint": "Stand" }],
              "children": [{ "name": "Stand", "position": [7, 0, 0] }] }
            """, ContentFile.FromText("Plate.json",
                """{ "blueprint": { "position": [3, 3, 3], "components": [{ "type": "MeshRenderer", "size": [2, 1] }] } }"""))
            .GetComponent<SnapshotTaker>()!;
        taker.TakeSnapshotSprite(Assets.Find<SceneObject>("Plate")!, Color.White, 40, 20, out var sprite, out var texture);
        Assert.Equal((texture, new Rect(0, 0, 40, 20), Vector2.Zero), (sprite.Texture, sprite.Rect, sprite.Pivot));
        var camera = taker.GetComponent<Camera>()!;
        // The camera has gone to the x and y of Stand; the plate's own position of (3, 3, 3) does
        // not show in it. The background's alpha is 0 although white was passed, and no texture is
        // left as the camera's target.
        Assert.Equal((new Vector3(7, 0, -3), 0, null), (camera.transform.Position, camera.Background.A, camera.Target));
        // No frame has run since the snapshot, so the plate has to be gone by the time the call
        // returns.
        Assert.Equal(0, taker.transform.Find("Stand")!.ChildCount);
    }

    /// <summary>
    /// The effect must find its pool member whether or not it is named. The empty case leaves a
    /// comma before the closing brace, which the loader accepts.
    /// </summary>
    [Theory]
    [InlineData("\"poolMember\": \".\"")]
    [InlineData("")]
    public void An_effect_returns_to_its_pool_when_its_particles_have_ended(string settings)
    {
        // Only the loading matters here: the clone is switched off, and the pool works from the
        // blueprint.
        Build($$"""
            { "components": ["GOPoolMember", { "type": "ParticleSystem", "duration": 0.1, "bursts": [{ "count": 3 }], "lifetime": 0.5, "whenStopped": "Destroy" },
                { "type": "NorqPooledParticle", {{settings}} }, "ParticleListener"] }
            """).SetActive(false);
        var pool = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        var blueprint = Assets.Find<SceneObject>("Thing")!;
        var burst = pool.Retrieve(blueprint)!;
        burst.GetComponent<ParticleListener>()!.onParticleStopped += listener => heard.Add("ended " + listener.Particle.ParticleCount);
        // The particles live for 0.5 seconds, so the effect is still active after 0.4 and has
        // ended after 0.7.
        game.Seconds(0.4f);
        Assert.True(burst.IsActive);
        game.Seconds(0.3f);
        Assert.False(burst.IsActive);
        // Getting the same object back shows that it was kept, although whenStopped says Destroy.
        // It then plays again, and the handler that was added once is still attached, hence the
        // second entry.
        Assert.Same(burst, pool.Retrieve(blueprint));
        game.Seconds(1);
        Assert.Equal(["ended 0", "ended 0"], heard);
    }

    [Fact]
    public void A_toggle_is_shown_by_an_animator()
    {
        var thing = Build("""
            { "components": [{ "type": "Toggle", "isOn": true }, { "type": "Animator", "graph": "Switch" }, { "type": "ToggleVisual", "toggle": ".", "toggleAnimator": "." }] }
            """, ContentFile.FromText("Switch.json", """
            { "type": "AnimatorGraph", "states": {
                "ToggleInactive": { "to": [{ "state": "ToggleActive", "when": ["DoActive"] }] },
                "ToggleActive": { "to": [{ "state": "ToggleInactive", "when": ["DoInactive"] }] } } }
            """));
        var (animator, toggle) = (thing.GetComponent<Animator>()!, thing.GetComponent<Toggle>()!);
        game.Frames(2);
        // The toggle has not changed yet, so its initial value must be shown too, not just later
        // changes.
        Assert.Equal("ToggleActive", animator.StateOf());
        toggle.IsOn = false;
        game.Frames(2);
        Assert.Equal("ToggleInactive", animator.StateOf());
        toggle.IsOn = true;
        game.Frames(2);
        Assert.Equal("ToggleActive", animator.StateOf());
    }

    [Fact]
    public void Parts_hang_on_the_bones_of_the_figure_they_are_put_on()
    {
        // Announces the error that the last binding logs, when no transform is called Hand any
        // more.
        ExpectError("key = Hand");
        var picture = new Texture(4, 4, "Glove");
        // The figure has a Hand but no Tail, while the glove in Model uses both as bones; the null
        // entries below come from that difference.
        var figure = Build("""
            { "components": ["StatelessActor", "Animator", { "type": "AnimatorMotion" }],
              "children": [
                { "name": "Hips", "children": [{ "name": "Hand" }] },
                { "name": "Wardrobe", "active": false, "components": [{ "type": "BoundSkinnedMesh", "skinnedMeshFBX": "Model" }, { "type": "SkinnedMeshBinder", "boundMesh": "Model", "skinnedMeshObject": "Part", "hipsTransform": "/Hips", "rigSceneObject": "/Hips" }],
                  "children": [{ "name": "Part", "components": ["SkinnedMeshRenderer"] }] },
                { "name": "Sword", "components": ["StatelessActor", "MeshRenderer", { "type": "BoneSlottedNonSkinnedMesh", "selfMain": ".", "transformKey": "Hand" }] }] }
            """, ContentFile.FromText("keys.json", """{ "list": "TransformKey", "assets": [{ "name": "Hand", "transformName": "Hand" }] }"""),
            ContentFile.FromText("Model.json", """
                { "blueprint": { "children": [
                    { "name": "Hips", "children": [{ "name": "Hand" }, { "name": "Tail" }] },
                    { "name": "Glove", "components": [{ "type": "SkinnedMeshRenderer", "rootBone": "../Hips", "bones": ["../Hips/Hand", "../Hips/Tail"] }] }] } }
                """));
        Transform hips = figure.transform.Find("Hips")!, hand = hips.Find("Hand")!;
        var part = figure.transform.Find("Wardrobe/Part")!.GetComponent<SkinnedMeshRenderer>()!;
        part.Sprite = new Sprite(picture);

        var bound = figure.transform.Find("Wardrobe")!.GetComponent<BoundSkinnedMesh>()!;
        bound.onBind += () => heard.Add("bound");
        bound.FindMeshes();
        bound.BindToAnimatorInHierarchy();
        Assert.Equal((hips, true), (part.RootBone, bound.sceneObject.IsActive));
        // A bone without a counterpart in the figure stays as null in its place, so the list keeps
        // its length and order.
        Assert.Equal([hand, null], part.Bones);

        bound.GetComponent<SkinnedMeshBinder>()!.BindFromBlueprint();
        Assert.Equal([hand, null], hips.GetComponentInChildren<SkinnedMeshRenderer>()!.Bones);

        var sword = figure.transform.Find("Sword")!.GetComponent<BoneSlottedNonSkinnedMesh>()!;
        // Moved away first, so that a local position of zero proves a reset.
        sword.transform.Position = new(5, 5, 5);
        sword.FindRenderersInChildren();
        Assert.Single(sword.Renderers);
        sword.BindToTransformInMainHierarchy();
        Assert.Equal((hand, Vector3.Zero), (sword.transform.Parent, sword.transform.LocalPosition));
        hand.name = "Claw";
        // The key looks for the name Hand, which is gone now. The sword is let go instead of
        // staying on its old parent.
        sword.BindToTransformInMainHierarchy();
        Assert.Null(sword.transform.Parent);
        Assert.Equal(["bound", "Could not for transform with key = Hand"], heard);
    }

    [Fact]
    public void The_root_motion_of_a_clip_is_forwarded_as_an_event()
    {
        var figure = Build("""{ "components": ["AnimationPlayer", "Animator", "AnimatorMotion"] }""",
            ContentFile.FromText("Step.json",
                """{ "type": "AnimationClip", "tracks": { "position": [[0, [0, 0]], [1, [3, 0], "Linear"]] } }"""));
        var motion = figure.GetComponent<AnimatorMotion>()!;
        motion.onAnimatorRebind += () => heard.Add("rebound");
        // The clip moves x by 3 in one second at an even pace, so the velocity is 3; rounding
        // hides small errors.
        motion.onAnimatorMove += moved => heard.Add($"{MathF.Round(moved.Velocity.X, 2)}");
        motion.Rebind();
        figure.GetComponent<AnimationPlayer>()!.Play(Assets.Find<AnimationClip>("Step")!);
        game.Frames(3);
        Assert.Equal("3", heard[^1]);
        Assert.Equal("rebound", heard[0]);
        // The motion is only reported: the figure itself stays where it was.
        Assert.Equal(Vector3.Zero, figure.transform.Position);
    }
}
