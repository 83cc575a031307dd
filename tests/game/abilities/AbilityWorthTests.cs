using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Uses each ability at each level for two minutes, whenever it is ready, and prints the results: <c>BLASTRIX_BOMBS=all dotnet test
/// tests/game --filter AbilityWorthTests --logger "console;verbosity=detailed"</c>.
/// </summary>
public class AbilityWorthTests(ITestOutputHelper output) : AbilityGame
{
    const float SecondsInOnePlace = 20, Step = 0.1f, Grid = 0.25f, MinGain = 1.15f;

    static readonly int rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    static readonly Vector2[] places = [new(-12, -34), new(0, -34), new(12, -34), new(-12, -74), new(0, -74), new(12, -74)];

    /// <summary>
    /// The purpose of an ability: the ore that it collects, the rock that it cuts, the height that it climbs, or the seconds that it lasts.
    /// </summary>
    enum Job { Ore, Rock, Climb, Seconds }

    static readonly (string Ability, Job Job)[] jobs =
    [
        ("JumpAbility", Job.Climb), ("HookAbility", Job.Climb), ("ShieldAbility", Job.Seconds), ("MagnetAbility", Job.Ore),
        ("CopiesAbility", Job.Seconds), ("FuelBombAbility", Job.Rock), ("WingsAbility", Job.Seconds),
    ];

    [Fact(Skip = BombWorthTests.HowToRun, SkipType = typeof(BombWorthTests), SkipUnless = nameof(BombWorthTests.IsAskedFor))]
    public void Every_upgrade_of_an_ability_shows()
    {
        StartWith([.. jobs.Select(one => one.Ability)]);
        List<string> unfelt = [];
        foreach (var (name, job) in jobs)
        {
            var levels = Enumerable.Range(0, 3).Select(level => Work(name, level, job)).ToList();
            output.WriteLine($"{name,-16} {job,-8} {string.Concat(levels.Select(value => $"{value,6:0}"))}");
            unfelt.AddRange(Enumerable.Range(1, 2).Where(level => levels[level] < levels[level - 1] * MinGain)
                .Select(level => $"{name} level {level}"));
        }
        Assert.Empty(unfelt);
    }

    float Work(string name, int level, Job job)
    {
        Item(name).GetDataSet<UpgradeAbleItemDataset>().SetUpgradeLevel(Unit.GetDataSet<IInventory>(), level, saveInventory: false);
        GoHomeAndOutAgain();
        Play("until GoHome\nregrow\nwait 1");
        return places.Sum(place => WorkAt(place, name, job));
    }

    float WorkAt(Vector2 place, string name, Job job)
    {
        BombPlayCommands.Select(Bombs.DefaultBomb!);
        Play($"charge 100\nput {place.X} {place.Y} 0.9\nwait 0.5");
        if (job == Job.Climb) Play($"put {place.X} {place.Y + 7} 2.2\nput {place.X} {place.Y + 4} 2.2\nput {place.X} {place.Y} 2.2");
        else Play("down S");
        var (ability, oreBefore, rockBefore, height) = (Ability(name), OreTaken, RockAround(place), Body.Position.Y);
        var (climbed, seconds) = (0f, 0f);
        for (var step = 0; step < SecondsInOnePlace / Step; step++)
        {
            if (ability.CanUseAbility) Use(name);
            // The magnet needs ore in newly blasted walls.
            if (job == Job.Ore && step % 5 == 0) Play("tap Space");
            game.Seconds(Step);
            climbed += MathF.Max(0, Body.Position.Y - height);
            height = Body.Position.Y;
            if (ability.IsAbilityActive) seconds += Step;
        }
        Play($"up S\nwait 0.5\nput {place.X} {place.Y} 0\nwait 0.5");
        return job switch
        {
            Job.Ore => OreTaken - oreBefore,
            Job.Rock => (rockBefore - RockAround(place)) * Grid * Grid,
            Job.Climb => climbed,
            _ => seconds,
        };
    }

    void Use(string ability)
    {
        User.TryUseAbility(Item(ability), null);
        if (ability == "JumpAbility") Play("tap Space");
        if (ability == "HookAbility") Play("down W\nwait 0.6\nup W");
    }

    static int RockAround(Vector2 place) =>
        (from x in Enumerable.Range(-32, 64) from y in Enumerable.Range(-120, 160) select place + new Vector2(x, y) * Grid)
        .Count(point => Physics.OverlapCircle(point, 0.01f, rock) is not null);
}
