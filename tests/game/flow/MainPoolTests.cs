/*
 * Checks that the pools hold a spare object for each effect of a blast, and for Damage, before the
 * first blast, and that this blast then shows each of the effects.
 */
using Engine;

namespace Blastrix.Tests;

public class MainPoolTests : GameStart
{
    [Fact]
    public void The_effects_of_the_first_blast_are_loaded_in_advance()
    {
        Start();
        Until("GameModeStarted");
        string[] looks = ["BombBlast", "BlastPieces", "BlastSmoke", "BlastDust"];
        foreach (var name in looks.Append("Damage"))
            Assert.True(GlobalDataSets.GetDataSet<IGOPool>().ContainsPoolAndHasAvailableObject(Assets.Find<SceneObject>(name)!), name);

        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        game.Seconds(1);
        PlayScript.Parse("tap Space").Start();
        // Each look is struck off when it is first seen active, so the effects needn't be visible
        // in the same frame.
        var hidden = looks.ToHashSet();
        Assert.True(game.Until(() =>
        {
            foreach (var effect in Objects.FindAll<GOPoolMember>())
                if (effect.sceneObject.IsActive) hidden.RemoveWhere(look => effect.name.StartsWith(look, StringComparison.Ordinal));
            return hidden.Count == 0;
        }, 3), string.Join(' ', hidden));
    }
}
