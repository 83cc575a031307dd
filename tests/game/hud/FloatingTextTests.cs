using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class FloatingTextTests : Yard
{
    const string Blueprint = """
        { "blueprint": { "components": ["GOPoolMember", "WorldText", { "type": "FloatingScoreText", "floatingCurve": [[0, 0, 2, 2], [1, 2, 2, 2]], "floatingDuration": 1, "fadeOutDuration": 0.5{{more}} }] } }
        """;

    FloatingScoreText Take(string more = "")
    {
        Content.Load([ContentFile.FromText("Text.json", Blueprint.Replace("{{more}}", more))], typeof(Actor).Assembly,
            typeof(FloatingScoreText).Assembly);
        pool = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        return Again();
    }

    PMDefaultHandledSceneObjectPool pool = null!;

    FloatingScoreText Again() => pool.Retrieve(Assets.Find<SceneObject>("Text")!)!.GetComponent<FloatingScoreText>()!;

    [Fact]
    public void Floating_text_rises_fades_and_can_be_reused()
    {
        var text = Take();
        for (var use = 0; use < 2; use++)
        {
            text.SetTextAndPlay(new(3, 1, 0), "+15");
            var look = text.GetComponent<WorldText>()!;
            game.Seconds(0.5f);
            Assert.Equal((3f, 1f, "+15"), (text.transform.Position.X, look.Alpha, look.Text));
            Assert.Equal(2, text.transform.Position.Y, 0.05f);
            game.Seconds(0.25f);
            Assert.Equal(0.5f, look.Alpha, 0.06f);
            game.Seconds(0.4f);
            Assert.False(text.sceneObject.ActiveSelf);
            Assert.Same(text, Again());

            // After an interruption, the pooled text works normally.
            text.SetTextAndPlay(default, "-");
            text.GetComponent<GOPoolMember>()!.ReturnToPool();
            Again();
        }
    }

    [Theory]
    [InlineData(10, 2)]
    [InlineData(0.5f, 0.5f)]   // and no further
    [InlineData(0, 0)]
    public void Floating_text_can_drift_towards_a_position(float distance, float drift)
    {
        var text = Take();
        text.SetTextAndPlay(default, new Vector3(-distance, 0, 0), "7");
        game.Seconds(0.98f);
        Assert.Equal(-drift, text.transform.Position.X, 0.08f);
        Assert.Equal(2, text.transform.Position.Y, 0.08f);
    }

    [Fact]
    public void Floating_text_can_grow_and_change_colour_instead_of_fading()
    {
        var text =
            Take(""", "extraAnimations": true, "scaleInDuration": 0.2, "colorDuration": 1.5, "colorGradient": ["#ff0000", "#0000ff"] """);
        text.SetTextAndPlay(default, "9");
        game.Seconds(0.1f);
        Assert.Equal(0.5f, text.transform.LocalScale.X, 0.1f);
        game.Seconds(1.3f);
        Assert.Equal((1f, true), (text.GetComponent<WorldText>()!.Alpha, text.GetComponent<WorldText>()!.Color.B > 0.8f));
        game.Seconds(0.2f);
        Assert.False(text.sceneObject.ActiveSelf);
    }
}
