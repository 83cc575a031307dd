using Engine;

namespace Blastrix.Tests;

/// <summary>The game's own developer options, in a running game.</summary>
public sealed class DeveloperOptionTests : GameStart
{
    internal static BrixDebugConsoleSettings Options =>
        (BrixDebugConsoleSettings)FieldTable.Find(typeof(SAB_BlastrixDebugConsoleControl), "settings")!
            .Get(Objects.FindFirst<SAB_BlastrixDebugConsoleControl>()!)!;

    void Begin()
    {
        Start();
        Until("ApplicationPrepared");
        game.Frames(3);
    }

    static bool Shows(string title) => Objects.FindAll<Label>().Exists(label => label.Text == title);

    [Fact]
    public void Developer_options_appear_when_they_are_unlocked_and_all_their_values_can_be_read()
    {
        Begin();
        DebugPage.Open("Options");
        game.Frames(2);
        Assert.False(Shows("Coin count"));
        GlobalServices.GetService<IBlastrixSettingsService>().IsDebuggerValidated = true;
        game.Frames(2);
        Assert.True(Shows("Coin count"));
        foreach (var property in typeof(BrixDebugConsoleSettings).GetProperties()) Assert.NotNull(property.GetValue(Options));
    }

    [Fact]
    public void Each_timed_box_has_its_own_time()
    {
        Begin();
        var times = DS_ItemBoxGlobalPersistent.GlobalSingle.TimedItemBoxOpenTimes;
        var box = Item("SilverCardBox").MinimizedKey;
        Options.SilverCardBoxCount = 2;
        game.Seconds(60);
        Options.SilverCardBoxCount = 4;
        Options.SilverCardBoxCount = 4;
        Assert.Equal((4, 4), (Count("SilverCardBox"), times[box].Count));

        var last = times[box][^1];
        Options.ShiftSilverCardBoxOpenTime5Hours();
        Options.SilverCardBoxCount = 2;
        Assert.Equal([last.AddHours(-5), last.AddHours(-5)], times[box]); // the oldest ones go first
    }

    [Fact]
    public void The_spin_event_ends_after_the_chosen_number_of_days()
    {
        Begin();
        foreach (var days in new[] { 3, 0 })
        {
            Options.SpinRemainingDayCount = days;
            Assert.Equal(days, Options.SpinRemainingDayCount);
        }
    }

    [Fact]
    public void Switches_give_a_single_boost_and_never_lock_again()
    {
        Begin();
        Item("InfiniteEnergyToken").SetToDefaultInventory(3);
        Options.InfiniteEnergyBoost = true;
        Assert.Equal(1, Count("InfiniteEnergyToken"));
        Options.InfiniteEnergyBoost = false;
        Assert.Equal(0, Count("InfiniteEnergyToken"));

        foreach (var name in new[] { "RegularSonarUnlocked", "MagnetAbilityUnlocked", "MarsMapUnlocked" })
        {
            var option = typeof(BrixDebugConsoleSettings).GetProperty(name)!;
            foreach (var value in new[] { true, false }) option.SetValue(Options, value);
            Assert.True((bool)option.GetValue(Options)!, name);
        }

        foreach (var isDone in new[] { true, false })
        {
            Options.SkeletonFightCompleted = isDone;
            Assert.Equal(isDone, Options.SkeletonFightCompleted);
        }
    }

    [Fact]
    public void Bombs_get_their_top_level_and_ten_of_each_unlocked_kind_are_added()
    {
        Begin();
        Options.MaximizeAllBombUpgrades();
        Item("TripleExplosion").GetDataSet<DS_LockedItem>().Lock!.Unlock();
        Options.Add10BombsForEach();
        var bombs = DataSetRegistry<DS_PlayerLogic>.TryGetGlobalData()!.ArmoryItems.KeyDictionary.Values;
        Assert.Equal(10, Count("TripleExplosion"));
        Assert.All(bombs, bomb =>
        {
            if (bomb.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrade)) Assert.True(upgrade.IsMaxLevel(DefaultPlayerInventory.Data));
            if (!bomb.GetDataSet<DS_LockedItem>().IsUnlocked) Assert.Equal(0, bomb.GetCountInDefaultInventory());
        });
    }
}
