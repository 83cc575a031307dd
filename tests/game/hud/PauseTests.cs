using Engine;

namespace Blastrix.Tests;

public class PauseTests : GameStart
{
    const string InRun = "state Release\nwait 1\nnofinds\nnolevels\nunlock MiniMapAbility\nown DefaultBomb 50\nput 0 -9\nwait 0.5\n";

    static float Height => BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y;

    [Theory]
    [InlineData("tap Escape\nuntil PausePanel/GoOn", "tap Escape\nuntil gone PausePanel")]
    [InlineData("tap Escape\nuntil PausePanel/GoOn\ntap O\nuntil SettingsPanel/Close",
        "tap Escape\nuntil gone SettingsPanel\ntap Escape\nuntil gone PausePanel")]
    [InlineData("tap M\nuntil CloseMap\nwait 0.4", "tap Escape\nuntil OpenMap")]
    [InlineData("tap Tab\nuntil RunInventory/Close\nwait 0.4", "tap Escape\nuntil OpenMap")]
    [InlineData("show BombUnlockedPanel\nuntil BombUnlockedPanel/Close", "tap Escape\nuntil gone BombUnlockedPanel")]
    [InlineData("tap M\nuntil CloseMap\nwait 0.4\nshow BombUnlockedPanel\nuntil BombUnlockedPanel/Close",
        "tap Escape\nuntil gone BombUnlockedPanel\ntap Escape\nuntil OpenMap")]
    public void The_world_stands_still_behind_a_panel(string open, string close)
    {
        Start();
        // The unit falls down a deep shaft, past a burning fuse.
        Play(InRun + "put 0 -30 5\nput 0 -26");
        Play(open);
        game.Frames(2);
        var (time, height) = (Clock.Now, Height);
        var bombs = PlayerStatus.DefaultBombsLeft;
        Play("tap Space");
        game.Seconds(3);
        Assert.Equal((time, height, bombs), (Clock.Now, Height, PlayerStatus.DefaultBombsLeft));

        Play(close + "\nwait 1");
        Assert.InRange(Clock.Now, time + 0.9f, time + 5);
        Assert.NotEqual(height, Height);
    }

    [Theory]
    [InlineData("push PausePanel/GoHome")]
    [InlineData("tap H")]
    public void The_way_home_leads_out_of_a_pause(string goHome)
    {
        Start();
        Play(InRun + $"tap Escape\nuntil PausePanel/GoOn\n{goHome}\nstate Base\nuntil Dig\nwait 2\ntap Escape\nuntil Rows/Sound\nwait 0.5\ntap Escape\nwait 1");
        Assert.False(Clock.IsSuspended);
        Assert.Empty(OnScreen.FindShowing("PausePanel"));
        Play("tap Space\nstate Release\nwait 1");
        Assert.False(Clock.IsSuspended);
    }

    [Fact]
    public void A_change_of_map_ends_a_pause()
    {
        Start();
        Play(InRun + "tap Escape\nuntil PausePanel/GoOn\nmap Dozidirer\nstate Release");
        Assert.False(Clock.IsSuspended);
    }

    [Fact]
    public void A_pause_waits_while_the_screen_is_dark()
    {
        Start();
        Play(InRun + "tap Escape\nuntil PausePanel/GoOn\nwait 1");
        var isDark = false;
        GlobalServices.GetService<ITeleportPanel>().ActivateTeleportPanel(() => isDark = true);
        Assert.True(game.Until(() => isDark, 3));
        GlobalServices.GetService<ITeleportPanel>().DeactivateTeleportPanel();
        Play("push PausePanel/GoOn\nwait 0.5");
        Assert.False(Clock.IsSuspended);
    }

    [Fact]
    public void A_game_that_was_quit_in_a_pause_goes_on()
    {
        Start();
        Play(InRun + "tap Escape\nuntil PausePanel/GoOn\nwait 1");
        Quit();
        Start();
        SellAnyHaul();
        Assert.False(Clock.IsSuspended);
    }
}
