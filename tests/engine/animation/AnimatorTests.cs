namespace Engine.Tests;

public class AnimatorTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly SceneObject chest;
    readonly Animator animator;

    class Lid : Component
    {
        public int Clicks;
        void Click() => Clicks++;
    }

    public AnimatorTests()
    {
        Content.Load([
            File("Shut", """{ "type": "AnimationClip", "tracks": { "position.x": [[0, 0]] } }"""),
            File("Opening", """{ "type": "AnimationClip", "tracks": { "position.x": [[0, 0], [1, 4, "Linear"]] }, "events": [{ "time": 1, "call": "Click" }] }"""),
            File("Full", """{ "type": "AnimationClip", "tracks": { "position.y": [[0, 10]] } }"""),
            File("Empty", """{ "type": "AnimationClip", "tracks": { "position.y": [[0, 0]] } }"""),
            File("Chest", """
                { "type": "AnimatorGraph",
                  "states": {
                    "Shut": { "clip": "Shut", "to": [
                      { "state": "Opening", "when": ["Open", "!IsLocked"] },
                      { "state": "Bare", "when": ["Weight < 0"] }] },
                    "Opening": { "clip": "Opening", "to": [{ "state": "Shut", "after": 1, "when": ["Index = 2"], "fade": 0.5 }] },
                    "Bare": {} },
                  "over": [{ "states": { "Filling": { "by": "Fill", "mix": [{ "clip": "Empty", "at": 0 }, { "clip": "Full", "at": 1 }] } } }] }
                """),
            File("Box", """{ "blueprint": { "position": [7, 0], "components": ["Lid", { "type": "Animator", "graph": "Chest" }] } }"""),
        ], typeof(AnimatorTests).Assembly);
        game.Frames();
        chest = Objects.Clone(Assets.Find<SceneObject>("Box")!);
        animator = chest.GetComponent<Animator>()!;

        static ContentFile File(string name, string text) => ContentFile.FromText(name + ".json", text);
    }

    public void Dispose() => game.Dispose();

    (string, float) Seen => (animator.StateOf(), MathF.Round(chest.transform.LocalPosition.X, 2));

    [Fact]
    public void Parameters_lead_from_state_to_state_and_a_trigger_waits_until_it_is_taken()
    {
        Assert.Equal(("Shut", 0), Seen);
        animator.SetBool("IsLocked", true);
        animator.SetTrigger("Open");
        game.Seconds(1);
        Assert.Equal(("Shut", 0), Seen);

        animator.SetBool(Animator.IdOf("IsLocked"), false);
        game.Frames();
        Assert.Equal(("Opening", 0), Seen);
        Assert.False(animator.GetBool("Open"));
        game.Seconds(5);
        Assert.Equal(("Opening", 4), Seen);
        Assert.Equal(1, chest.GetComponent<Lid>()!.Clicks);

        animator.SetInt("Index", 2);
        game.Frames();
        game.Seconds(0.25f);
        Assert.Equal(("Shut", 2), Seen);

        animator.SetFloat("Fill", 0.5f);
        game.Frames();
        Assert.Equal(5, chest.transform.LocalPosition.Y);
    }

    [Fact]
    public void The_animator_writes_its_values_in_every_frame_until_it_is_disabled()
    {
        animator.SetFloat("Weight", -1);
        game.Frames(2);
        Assert.Equal(("Bare", 7), Seen);
        chest.transform.LocalPosition = new(3, 0, 0);
        game.Frames();
        Assert.Equal(("Bare", 7), Seen);

        animator.enabled = false;
        chest.transform.LocalPosition = new(3, 0, 0);
        game.Frames();
        Assert.Equal(("Bare", 3), Seen);
    }

    [Fact]
    public void A_reactivated_animator_starts_again_and_keeps_its_parameters()
    {
        animator.SetInt("Index", 1);
        animator.Play("Opening");
        game.Seconds(0.5f);
        Assert.Equal(("Opening", 2), Seen);
        chest.SetActive(false);
        chest.SetActive(true);
        Assert.Equal(("Shut", 0), Seen);
        Assert.Equal(1, animator.GetInt("Index"));

        chest.SetActive(false);
        animator.Play("Opening");
        chest.SetActive(true);
        game.Seconds(0.25f);
        Assert.Equal(("Opening", 1), Seen);
    }

    [Fact]
    public void A_player_on_the_same_object_plays_over_the_states()
    {
        var jump = new AnimationClip { name = "Jump" };
        jump.Add("position.x", AnimationCurve.Constant(0, 1, 8));
        var player = chest.AddComponent<AnimationPlayer>();
        player.Play(jump, 0.5f);
        game.Seconds(0.25f);
        Assert.Equal(4, chest.transform.LocalPosition.X, 0.1f);
        game.Seconds(0.5f);
        Assert.Equal(("Shut", 8), Seen);
        player.Stop();
        game.Frames();
        Assert.Equal(("Shut", 0), Seen);
    }
}
