using System.Numerics;
using Engine;
using Xunit.Abstractions;

namespace Blastrix.Tests;

/// <summary>
/// Digs for two minutes with each ability at each level, uses it whenever it is ready, and prints what that brings:
/// <c>BLASTRIX_BOMBS=abilities dotnet test tests/game --filter AbilityWorthTests --logger "console;verbosity=detailed"</c>.
/// </summary>
public class AbilityWorthTests(ITestOutputHelper output) : AbilityGame
{
    const float RunSeconds = 120, SecondsInOnePlace = 20, Grid = 0.25f, LeastGain = 1.15f;

    static readonly int rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    /// <summary>What an ability is bought for.</summary>
    enum Job { Ore, Rock, Climb, Seconds }

    static readonly (string Ability, Job Job)[] jobs =
    [
        ("JumpAbility", Job.Climb), ("HookAbility", Job.Climb), ("ShieldAbility", Job.Seconds), ("MagnetAbility", Job.Ore),
        ("CopiesAbility", Job.Seconds), ("FuelBombAbility", Job.Rock), ("WingsAbility", Job.Seconds),
    ];

    [Fact]
    public void Every_upgrade_of_an_ability_shows()
    {
        StartWith([.. jobs.Select(one => one.Ability)]);
        Play("nofinds");
        output.WriteLine("ability          level    ore   rock  climb  seconds");
        List<string> unfelt = [];
        foreach (var (name, job) in jobs)
        {
            var before = 0f;
            for (var level = 0; level <= 2; level++)
            {
                var work = Work(name, level, isClimb: job == Job.Climb);
                output.WriteLine($"{name,-18} {level,3} {string.Concat(work.Select(value => $"{value,7:0}"))}");
                if (work[(int)job] < before * LeastGain) unfelt.Add($"{name} level {level}");
                before = work[(int)job];
            }
        }
        Assert.Empty(unfelt);
    }

    float[] Work(string name, int level, bool isClimb)
    {
        Item(name).GetDataSet<UpgradeAbleItemDataset>().SetUpgradeLevel(Unit.GetDataSet<IInventory>(), level, saveInventory: false);
        GoHomeAndOutAgain();
        Play("until GoHome\nregrow\nwait 1");
        var (ability, ore, rockLeft, climb, seconds) = (Ability(name), 0, 0, 0f, 0f);
        for (var place = 0; place < RunSeconds / SecondsInOnePlace; place++)
        {
            Vector2 start = new(-12 + place % 3 * 12, -34 - place / 3 * 40);
            BombPlayCommands.Select(Bombs.DefaultBomb!);
            Play($"charge 100\nput {start.X} {start.Y} 0.9\nwait 0.5");
            if (isClimb) Play($"put {start.X} {start.Y + 7} 2.2\nput {start.X} {start.Y + 4} 2.2\nput {start.X} {start.Y} 2.2");
            var (oreBefore, rockBefore, last) = (OreTaken, RockAround(start), Body.Position.Y);
            if (!isClimb) Play("down S");
            for (var time = 0f; time < SecondsInOnePlace; time += 0.1f)
            {
                if (ability.CanUseAbility)
                {
                    User.TryUseAbility(Item(name), null);
                    if (name == "JumpAbility") Play("tap Space");
                    if (name == "HookAbility") Play("down W\nwait 0.6\nup W");
                }
                if (name == "MagnetAbility" && (int)(time * 10) % 5 == 0) Play("tap Space");
                game.Seconds(0.1f);
                climb += MathF.Max(0, Body.Position.Y - last);
                last = Body.Position.Y;
                if (ability.IsAbilityActive) seconds += 0.1f;
            }
            Play("up S\nup W\nwait 0.5");
            Play($"put {start.X} {start.Y} 0\nwait 0.5");
            ore += OreTaken - oreBefore;
            rockLeft += rockBefore - RockAround(start);
        }
        return [ore, rockLeft * Grid * Grid, climb, seconds];
    }

    static int RockAround(Vector2 place)
    {
        var count = 0;
        for (var x = -32; x < 32; x++)
            for (var y = -120; y < 40; y++)
                if (Physics.OverlapCircle(place + new Vector2(x, y) * Grid, 0.01f, rock) is not null) count++;
        return count;
    }
}
