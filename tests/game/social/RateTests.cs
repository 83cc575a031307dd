using Engine;

namespace Blastrix.Tests;

public class RateTests : GameStart
{
    static DS_RateUSGlobalPersistent Asked => DS_RateUSGlobalPersistent.GlobalSingle;
    static IProgressionDataSet Progression => GlobalDataSets.GetDataSet<IProgressionDataSet>();
    static bool IsShown(string name) => OnScreen.FindShowing(name).Any();

    void StartRun(int playedSeconds)
    {
        Start();
        Play("state Release\nnolevels\nown RemoveAds 1"); // no interstitials between the runs
        GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration = playedSeconds;
    }

    void Dig() => Play("push Dig\nstate Release\nwait 1");

    /// <summary>Returns whether the question is asked on the way home. If so, answers it with no.</summary>
    bool IsAskedOnTheWayHome()
    {
        Play("push GoHome");
        game.Until(() => IsShown("RatePanel/Yes") || BrixGameStateProvider.PlayerInBase, 20);
        var isAsked = IsShown("RatePanel/Yes");
        Play(isAsked ? "push NoThanks\nstate Base\nwait 1" : "state Base\nwait 1");
        return isAsked;
    }

    [Fact]
    public void The_question_comes_three_times_at_most()
    {
        StartRun(playedSeconds: 500);
        Assert.False(IsAskedOnTheWayHome());
        GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration = 600;
        foreach (var (runsLater, isDue) in new[] { (0, true), (5, false), (6, true), (6, false), (7, true), (30, false) })
        {
            Dig();
            if (runsLater > 0) Progression.CurrentLevelIndex = Asked.LastRateUsShownAttempt + runsLater;
            Assert.True(isDue == IsAskedOnTheWayHome(), $"{runsLater} runs later");
        }
        Assert.False(Asked.RateClicked);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_review_is_kept_and_ends_the_questions(bool byKeys)
    {
        StartRun(playedSeconds: 700);
        Play("push GoHome\nuntil RatePanel/Yes\nwait 0.5");
        Play(byKeys ? "tap Enter" : "push RatePanel/Yes");
        Play("until ReviewPanel/Send\nwait 0.5");
        Play(byKeys ? "tap Digit4" : "push ReviewPanel/Stars/Four");
        Play("push ReviewPanel/Line\ntype  Mind the crabs \ntap Enter\nwait 0.3");
        if (IsShown("ReviewPanel/Send")) Play(byKeys ? "tap Enter" : "push ReviewPanel/Send");
        Play("state Base\nwait 1");
        var review = Assert.Single(ReviewBook.Load().Reviews);
        Assert.Equal((4, "Mind the crabs", true), (review.Stars, review.Text, Asked.RateClicked));
        Dig();
        Progression.CurrentLevelIndex += 50;
        Assert.False(IsAskedOnTheWayHome());
    }

    [Fact]
    public void A_review_that_is_closed_does_not_keep_the_player_from_home()
    {
        StartRun(playedSeconds: 700);
        Play("push GoHome\npush RatePanel/Yes\npush ReviewPanel/Close\nstate Base");
        Assert.Empty(ReviewBook.Load().Reviews);
        Assert.False(Asked.RateClicked);
    }

    [Fact]
    public void Players_of_an_older_save_are_not_asked_after_their_first_run()
    {
        StartFromAct(2);
        Play("wait 3\nmap FirstMap\nstate Release\nwait 1"); // skips the announcements at the base
        Assert.False(IsAskedOnTheWayHome());
    }
}
