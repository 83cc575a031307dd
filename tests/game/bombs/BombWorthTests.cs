using System.Numerics;
using System.Text.RegularExpressions;
using Engine;
using Xunit.Abstractions;

namespace Blastrix.Tests;

/// <summary>
/// Fires every bomb at every level in plain rock, at a crowd and at a boss, and prints what it does for its price. It takes minutes:
/// <c>BLASTRIX_BOMBS=all dotnet test tests/game --filter BombWorthTests --logger "console;verbosity=detailed"</c>, or some names for "all".
/// </summary>
public class BombWorthTests(ITestOutputHelper output) : SavedDig
{
    const float Grid = 0.25f, LongestBomb = 25;
    const int CrowdSize = 12, CrowdHealth = 60, BossHealth = 100_000;

    static readonly string? chosen = Environment.GetEnvironmentVariable("BLASTRIX_BOMBS");
    static readonly Vector2 start = new(-8, -36), down = -Vector2.UnitY, right = Vector2.UnitX;
    static readonly int rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    /// <summary>The player steers these for as long as they work. Steering would stop or spoil some of the others.</summary>
    static readonly string[] steered = ["Sawing", "DeadlyWorm", "FlameGun", "LaserTurret", "MachineGun"];

    /// <summary>Lengths and areas are in world units; the crowd's damage counts only up to each one's health.</summary>
    record Work(float Shaft, float Room, float Tunnel, float Crowd, float Boss)
    {
        public float[] All => [Shaft, Room, Tunnel, Crowd, Boss];
    }

    static DS_Blastrix Unit => PlayerStatus.Unit;

    [FactWithBombs]
    public void Every_bomb_beats_the_default_and_every_upgrade_shows()
    {
        var scene = GameContent.Files.Single(file => file.Path == "maps/FirstMap.json");
        Start(null, ContentFile.FromText(scene.Path, Regex.Replace(scene.Text, @"""lists"": \[[^\]]*\]", "\"lists\": []")));
        Play("state Release\nnofinds\nnolevels\npower 60");
        output.WriteLine("bomb               level  price   shaft   room  tunnel  crowd   boss");
        var plain = Measure(Unit.DefaultBomb!, 0);
        List<string> losers = [];
        foreach (var bomb in DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values.Where(bomb => chosen == "all" || chosen!.Contains(bomb.name)))
        {
            var levels = Enumerable.Range(0, bomb.Upgrades()!.MaxUpgradeLevel + 1).Select(level => Measure(bomb, level)).ToList();
            if (Gain(plain, levels[0]) < 2) losers.Add(bomb.name);
            losers.AddRange(Enumerable.Range(1, levels.Count - 1).Where(level => Gain(levels[level - 1], levels[level]) < 1.1f)
                .Select(level => $"{bomb.name} level {level}"));
        }
        Assert.True(losers.Count == 0, $"Not worth buying: {string.Join(", ", losers)}");
    }

    static float Gain(Work from, Work to) => from.All.Zip(to.All, (before, after) => after / Math.Max(before, 1)).Max();

    Work Measure(ItemKeyProvider bomb, int level)
    {
        var (below, beside) = (Cut(bomb, level, down), Cut(bomb, level, right));
        var crowd = Enumerable.Range(0, CrowdSize).Select(index => new Vector2(1 + index / 3 * 1.3f, index % 3 * 1.1f));
        var work = new Work(
            Shaft: below.Select(cell => -cell.Y).DefaultIfEmpty().Max(),
            Room: Math.Max(below.Count, beside.Count) * Grid * Grid,
            Tunnel: beside.Where(cell => Math.Abs(cell.Y) < 3).Select(cell => cell.X).Append(0).ToList() is var row ? row.Max() - row.Min() : 0,
            Crowd: Damage(bomb, level, crowd, CrowdHealth, size: 1),
            Boss: Damage(bomb, level, [new(2, 0.8f)], BossHealth, size: 4));
        var price = bomb.TryGetDataSet<BuyAbleItemDataset>(out var sale) && bomb != Unit.DefaultBomb ? PriceOf(bomb, sale) : 0;
        output.WriteLine($"{bomb.name,-20} {level,3} {price,6:0.00} {work.Shaft,7:0.0} {work.Room,6:0} {work.Tunnel,7:0.0} {work.Crowd,6:0} {work.Boss,6:0}");
        return work;
    }

    /// <summary>In hauls.</summary>
    static float PriceOf(ItemKeyProvider bomb, BuyAbleItemDataset sale)
    {
        bomb.SetToDefaultInventory(0);
        return sale.GetBuyCostPack(0).Sum(cost => cost.Count) / DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(PlayerStatus.Level);
    }

    /// <summary>Returns the points that the bomb has cleared of rock, relative to the unit's place.</summary>
    List<Vector2> Cut(ItemKeyProvider bomb, int level, Vector2 aim)
    {
        var origin = Prepare(hollow: 0.9f);
        var points = (from x in Enumerable.Range(-62, 190) from y in Enumerable.Range(-160, 220) select origin + new Vector2(x, y) * Grid).Where(IsRock).ToList();
        Fire(bomb, level, aim);
        // The ground sleeps when the unit is far away.
        Play($"put {start.X} {start.Y} 0");
        return [.. points.Where(point => !IsRock(point)).Select(point => point - origin)];
    }

    static bool IsRock(Vector2 point) => Physics.OverlapCircle(point, 0.01f, rock) is not null;

    float Damage(ItemKeyProvider bomb, int level, IEnumerable<Vector2> places, int health, float size)
    {
        var origin = Prepare(hollow: 2.5f);
        var targets = places.Select(place =>
        {
            var target = Objects.Clone(Assets.Find<SceneObject>("PracticeBalloon")!).GetComponent<Actor>()!;
            (target.transform.Position, target.transform.LocalScale) = ((origin + place).XYZ(), new(size));
            return target;
        }).ToList();
        game.Seconds(0.2f);
        var healths = targets.ConvertAll(target => target.GetDataSet<NumericAttributeDataSet>());
        foreach (var one in healths) (one.CurrentMax, one.Current) = (health, health);
        Fire(bomb, level, right);
        var damage = healths.Sum(one => health - one.Current);
        targets.ForEach(target => Objects.Destroy(target.sceneObject));
        return damage;
    }

    /// <summary>Puts the unit at rest in fresh rock, and returns where it is.</summary>
    Vector2 Prepare(float hollow)
    {
        Assert.True(PlayerStatus.IsInRun, "The run has ended.");
        Play($"regrow\nput {start.X} {start.Y} {hollow}\nwait 1");
        return PlayerStatus.Position;
    }

    void Fire(ItemKeyProvider bomb, int level, Vector2 aim)
    {
        BombPlayCommands.Select(bomb, level);
        Assert.True(game.Until(() => Unit.RemainingCooldown <= 0));
        var key = aim == down ? "S" : "D";
        Play($"down {key}\nwait 0.1\ntap Space\nwait 0.1");
        if (!steered.Contains(bomb.name)) Play($"up {key}");
        game.Seconds(1);
        if (bomb.name == "C4Planter") BombPlayCommands.LiveBombs.ForEach(charge => EventRegistry.Raise(charge, "ExplodeBomb"));
        for (var waited = 0f; BombPlayCommands.LiveBombs.Count > 0 && waited < LongestBomb; waited += 0.25f) game.Seconds(0.25f);
        Play($"up {key}\nwait 0.5");
    }

    sealed class FactWithBombsAttribute : FactAttribute
    {
        public FactWithBombsAttribute() => Skip = chosen is null ? "Run it with BLASTRIX_BOMBS=all." : null;
    }
}
