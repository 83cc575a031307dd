using System.Numerics;
using Engine;
using static Blastrix.FloatingText;

namespace Blastrix.Tests;

public class CombatTextTests : GameTest
{
    [Theory]
    [InlineData(AnimationType.Simple, 1)]
    [InlineData(AnimationType.Bounce, 1)]
    [InlineData(AnimationType.Wave, 1.5f)]
    [InlineData(AnimationType.Punch, 1)]
    [InlineData(AnimationType.Expand, 1)]
    [InlineData(AnimationType.Shrink, 1)]
    public void A_text_that_is_played_again_starts_over_and_ends_faded_at_its_goal(AnimationType type, float seconds)
    {
        Content.Load([ContentFile.FromText("Word.json", """
            { "blueprint": { "position": [2, 3], "components": [{ "type": "FloatingText", "tmp3D": "Text" }],
                "children": [{ "name": "Text", "components": ["WorldText"] }] } }
            """)], typeof(FloatingText).Assembly);
        var word = Objects.Clone(Assets.Find<SceneObject>("Word")!).GetComponent<FloatingText>()!;
        var text = word.GetComponentInChildren<WorldText>()!;
        word.Play("Miss", Direction.Left, type, 1, 4);
        game.Seconds(0.6f);

        word.Play("Blocked", Direction.Up, type, 1, 0.5f);
        game.Seconds(seconds - 0.1f);
        Assert.True(word.sceneObject.IsActive);
        game.Seconds(0.2f);
        Assert.False(word.sceneObject.IsActive);
        Assert.Equal(new Vector3(2, 3.5f, 0), text.transform.Position);
        Assert.Equal(0, text.Alpha);
    }
}
