using Engine;

namespace Blastrix.Tests;

public class RateTests : GameStart
{
    static DS_RateUSGlobalPersistent Asked => DS_RateUSGlobalPersistent.GlobalSingle;
    static IProgressionDataSet Progression => GlobalDataSets.GetDataSet<IProgressionDataSet>();
    static ICoreApplicationPersistentDataSet Application => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
    static bool IsShown(string name) => OnScreen.FindShowing(name).Any();

    void StartRun(int playedSeconds)
    {
        Start();
        Play("state Release\nnolevels\nown RemoveAds 1"); // no interstitials between the runs
        Application.ApplicationPlayDuration = playedSeconds;
    }

    void Dig() => Play("push Dig\nstate Release\nwait 1");

    /// <summary>Goes home and returns whether the question is asked on the way. If so, answers it with no.</summary>
    bool IsAskedOnTheWayHome()
    {
        Play("push GoHome");
        game.Until(() => IsShown("RatePanel/Yes") || BrixGameStateProvider.PlayerInBase, 20);
        var isAsked = !BrixGameStateProvider.PlayerInBase;
        Play((isAsked ? "push NoThanks\n" : "") + "state Base\nwait 2");
        Assert.False(IsShown("RatePanel/Yes"));
        return isAsked;
    }

    [Fact]
    public void The_question_comes_three_times_at_most()
    {
        StartRun(playedSeconds: 500);
        Assert.False(IsAskedOnTheWayHome());
        Application.ApplicationPlayDuration = 600;
        foreach (var (runsLater, isDue) in new[] { (0, true), (5, false), (6, true), (6, false), (7, true), (30, false) })
        {
            Dig();
            if (runsLater > 0) Progression.CurrentLevelIndex = Asked.LastRateUsShownAttempt + runsLater;
            Assert.True(isDue == IsAskedOnTheWayHome(), $"{runsLater} runs later");
        }
        Assert.False(Asked.RateClicked);
    }

    [Theory]
    [InlineData(100, 0)] // three short runs
    [InlineData(300, 3)] // the third run ends before the first ten minutes
    [InlineData(700, 1)] // the first run took longer than that
    public void A_new_player_is_asked_after_the_third_run_at_the_earliest_or_after_ten_minutes(int playedSeconds, int askedAfterRun)
    {
        StartRun(playedSeconds);
        Application.IsAskedForReview = false; // games without tutorials count as those of experienced players
        for (var run = 1; run <= 4; run++)
        {
            Assert.Equal(run == askedAfterRun, IsAskedOnTheWayHome());
            Application.ApplicationPlayDuration += 60;
            Dig();
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_review_is_kept_and_ends_the_questions(bool byKeys)
    {
        StartRun(playedSeconds: 700);
        Play("push GoHome\nuntil RatePanel/Yes\nwait 0.5");
        Play(byKeys ? "tap Y" : "push RatePanel/Yes");
        Play("until ReviewPanel/Send\nwait 0.5");
        Play(byKeys ? "tap Digit4" : "push ReviewPanel/Stars/Four");
        Play((byKeys ? "tap Tab" : "push ReviewPanel/Line") + "\ntype  Mind the crabs \ntap Enter\nwait 0.3");
        if (IsShown("ReviewPanel/Send")) Play(byKeys ? "tap Enter" : "push ReviewPanel/Send");
        Play("state Base\nwait 1");
        var review = Assert.Single(ReviewBook.Load().Reviews);
        Assert.Equal((4, "Mind the crabs", true), (review.Stars, review.Text, Asked.RateClicked));
        Dig();
        Progression.CurrentLevelIndex += 50;
        Assert.False(IsAskedOnTheWayHome());
    }

    [Fact]
    public void Who_has_said_yes_is_not_asked_again_even_without_a_review()
    {
        StartRun(playedSeconds: 700);
        Play("push GoHome\npush RatePanel/Yes\npush ReviewPanel/Close\nstate Base\nwait 1");
        Assert.Empty(ReviewBook.Load().Reviews);
        Dig();
        Progression.CurrentLevelIndex += 50;
        Assert.False(IsAskedOnTheWayHome());
    }

    [Fact]
    public void Players_of_an_older_save_are_not_asked_after_their_first_run()
    {
        StartFromAct(2);
        Play("wait 3\nmap FirstMap\nstate Release\nwait 1"); // skips the announcements at the base
        Assert.False(IsAskedOnTheWayHome());
    }
}
