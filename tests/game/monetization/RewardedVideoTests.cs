using Engine;

namespace Blastrix.Tests;

public class RewardedVideoTests : GameStart
{
    readonly List<string> answers = [];

    void Ask(string placement) => EnRewardedVideoProvider.TryShowRewarded(placement, earned => answers.Add($"{placement} {earned}"));

    [Theory]
    [InlineData(false, "Spin False, Bombs True, Spin True")]
    [InlineData(true, "Spin False, Bombs False, Spin True")] // closed early
    public void A_video_is_rewarded_if_it_is_watched_to_its_end(bool isClosed, string expected)
    {
        Start();
        Until("ApplicationPrepared");
        var video = GlobalDataSets.GetDataSet<IVideoAdHandlingData>("RewardedAd");
        video.IsReady = false;
        Ask("Early");
        video.IsReady = true;
        Assert.Equal(["Early False"], answers);
        answers.Clear();

        Ask("Bombs");
        Ask("Spin"); // one at a time, and the first keeps its answer
        game.Seconds(3);
        Assert.Equal(["Spin False"], answers);
        if (isClosed) Objects.FindAll<Button>().Single(button => button.name == "Close").Click();
        game.Seconds(4);
        Ask("Spin");
        EnRewardedVideoProvider.TryShowRewarded("Nobody", null);
        game.Seconds(7);
        Assert.Equal(expected, string.Join(", ", answers));
        Assert.False(EnRewardedVideoProvider.instance!.IsRewardedBeingShown);
        Assert.Empty(errors);
    }
}
