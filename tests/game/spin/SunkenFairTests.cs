using Engine;
using Norvane;

namespace Blastrix.Tests;

public class SunkenFairTests : GameStart
{
    static ISpinEventService Fair => GlobalServices.GetService<ISpinEventService>();

    [Fact]
    public void The_fair_opens_at_level_4_and_then_every_twenty_days_for_ten()
    {
        Start();
        Play("state Release\nlevel 3\nlater 240 hours");
        Assert.False(Fair.IsSpinEventActive());
        Play("level 4");
        foreach (var (hours, isOpen, daysLeft) in new[] { (0, true, 10), (9 * 24, true, 1), (24, false, 0), (9 * 24, false, 0), (24, true, 10), (5 * 24, true, 5) })
        {
            Play($"later {hours} hours");
            Assert.Equal(isOpen, Fair.IsSpinEventActive());
            Assert.Equal(daysLeft, Fair.GetSpinEventTimeRemaining().TotalDays, 0.01);
        }
    }

    [Fact]
    public void The_charge_is_free_again_after_midnight()
    {
        Start();
        Play("state Release");
        Assert.True(Fair.IsFreeTNTAvailable());
        var untilEvening = (Clock.LocalTime.Date.AddDays(1).AddMinutes(-10) - Clock.LocalTime).TotalHours;
        Play(FormattableString.Invariant($"later {untilEvening} hours"));
        DS_SpinEventGlobalPersistent.GlobalSingle.SpinEventLastTNTTime.Value = Clock.LocalTime;
        Assert.False(Fair.IsFreeTNTAvailable());
        Assert.Equal(10, Fair.GetTNTExplosionCooldownTimeRemaining().TotalMinutes, 0.1);
        Play("later 0.17 hours");
        Assert.True(Fair.IsFreeTNTAvailable());
        Assert.Equal(TimeSpan.Zero, Fair.GetTNTExplosionCooldownTimeRemaining());
    }
}
