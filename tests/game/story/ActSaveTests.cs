namespace Blastrix.Tests;

/// <summary>If one of these tests fails after a change of content, create the saves again: <c>./test --campaign --keep</c>.</summary>
public class ActSaveTests : GameStart
{
    [Theory]
    [InlineData(1, "RescueRobot")]
    [InlineData(2, "FindEnergyCell")]
    [InlineData(3, "RazivodStory")]
    [InlineData(4, "FindWings")]
    [InlineData(5, "FindRocket")]
    [InlineData(6, StoryRoute.LavaGate)]
    public void An_act_begins_where_the_one_before_has_ended(int act, string nextStop)
    {
        StartFromAct(act);

        var stops = StoryRoute.Prologue.Skip(1).Concat(StoryRoute.Stops).Where(stop => stop.Name != StoryRoute.Socket);
        Assert.Equal(nextStop, stops.First(stop => !stop.IsDone()).Name);
        Assert.Empty(SaveStore.Local.Losses);
    }
}
