using Engine;

namespace Blastrix.Tests;

public class ObtainedLookTests : UnitPanelGame
{
    [Fact]
    public void Rewards_pop_in_in_turn_cards_count_up_and_bomb_currency_reads_as_bombs()
    {
        GoToBase();
        Play("give C4PlanterCard 15\nown C4PlanterLevel 1\nreward C4PlanterCard:10,DefaultBombCharge:250,Coin:5\npush OpenBox");
        var summary = ActorUtility.GetOrCreateActorGroupList("ObtainedSummary");
        Assert.True(game.Until(() => summary.Count == 3 && summary[0].transform.LocalScale.X > 0));
        Assert.Equal(0, summary[2].transform.LocalScale.X);

        var owned = summary[0].transform.Find("Look/Progress/Owned")!.GetComponent<Label>()!;
        Assert.StartsWith("15/", owned.Text);
        game.Seconds(1.4f);
        Assert.InRange(int.Parse(owned.Text.Split('/')[0]), 18, 22);
        game.Seconds(1);
        Assert.StartsWith("25/", owned.Text);
        Assert.Equal($"x{GameContent.DefaultBombsPerRun * 250 / 100}",
            summary[1].transform.Find("Look/Count")!.GetComponent<Label>()!.Text);
        Assert.All(summary.MainList, card => Assert.Equal(1, card.transform.LocalScale.X));

        // A single item in the same panel.
        Play("reward Coin:5\npush Collect\npush OpenBox\nwait 2");
        Assert.Equal(1, Assert.Single(summary.MainList).transform.LocalScale.X);
    }
}
