using Engine;

namespace Blastrix.Tests;

public class NotificationTests : GameStart
{
    static readonly DateTime firstDay = new(2030, 5, 1, 10, 0, 0);
    static DS_Notification Data => GlobalDataSets.GetDataSet<DS_Notification>();
    static string Plan => string.Join(' ', Data.GameNotificationsManager.Scheduled.Select(one => $"{one.Title} {one.DeliveryTime:d.M. H}"));

    void GoToBase(DateTime date)
    {
        Start(date);
        SellAnyHaul();
        if (!PlayerStatus.IsAtBase) Play("push GoHome\nstate Base");
        game.Seconds(1);
    }

    static void Request(bool clears, params string[] titles) => Data.RequestNotificationEvent.Raise(null, new(0, clears),
        new([.. titles.Select((title, i) => new NotificationArgs { Title = title, Date = firstDay.AddHours(i + 1) })]));

    [Fact]
    public void A_returning_player_is_asked_once_and_gets_reminders_only_after_agreeing()
    {
        GoToBase(firstDay);
        Assert.Empty(Objects.FindAll<NotificationPermissionPanel>());
        Quit();

        GoToBase(firstDay.AddDays(1));
        Play("push Allow\nwait 0.2");
        Assert.Equal("Your cells are full 3.5. 16 Something hums down there 4.5. 16 The store has new gifts 5.5. 16", Plan);
        Quit();

        GoToBase(firstDay.AddDays(2));
        Assert.Equal("Something hums down there 4.5. 16 The store has new gifts 5.5. 16 Your cells are full 6.5. 16", Plan);
        Quit();

        GoToBase(firstDay.AddDays(4).AddHours(8)); // two came due while the game was closed
        Assert.Equal("The store has new gifts",
            Assert.Single(OnScreen.FindShowing("NotificationToast")).GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void The_question_waits_for_the_popup_of_a_new_feature()
    {
        GoToBase(firstDay);
        var progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        progress.PlayerLevel = progress.LastCollectedLevelRewardIndex = 3;
        GlobalDataSets.GetDataSet<DS_TutorialPersistent>().IsLeaderboardOpenedShown.Value = false;
        Quit();

        Start(firstDay.AddDays(1));
        Play("push LeaderboardOpened/Continue\nwait 2");
        Assert.Empty(Objects.FindAll<NotificationPermissionPanel>());

        Play("push Dig\nstate Release\nwait 1\npush GoHome\nstate Base\npush Allow");
    }

    [Theory]
    [InlineData(PermissionStatus.Allowed, "d 1.5. 11 c 1.5. 11")] // the newest first; b clears a
    [InlineData(PermissionStatus.Denied, "")]
    public void Requests_wait_for_the_permission(PermissionStatus answer, string plan)
    {
        Start(firstDay);
        Play("state Release\nwait 1");
        NotificationPermission.Answer = answer;
        Request(false, "a");
        Request(true, "c");
        Request(false, "d");
        Data.PermissionRequestEvent.Raise(null);
        Play("push Allow\nwait 0.2");
        Assert.Equal(plan, Plan);

        Request(true);
        Assert.Equal("", Plan);
    }
}
