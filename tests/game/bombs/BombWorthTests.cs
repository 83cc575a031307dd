/*
 * Measures what bombs achieve in a running game and fails if a bomb or an upgrade is not worth its
 * price. The test starts a map and passes each chosen bomb and level to Measure, which fires four
 * times: down and sideways into rock through Cut, and at a crowd and a boss through Damage. Both
 * call Prepare, which resets the ground and the unit, and then Fire, which presses the keys and
 * waits until no bomb is live. The resulting Work records are compared with those of earlier bombs
 * and of the level below. The shots share one game, so each needs its own Prepare.
 */
using System.Numerics;
using System.Text.RegularExpressions;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Fires each bomb at each level at plain rock, at a crowd and at a boss, and prints the effect relative to its price. This takes minutes:
/// <c>BLASTRIX_BOMBS=all dotnet test tests/game --filter BombWorthTests --logger "console;verbosity=detailed"</c>, or some names instead of
/// "all".
/// </summary>
public class BombWorthTests(ITestOutputHelper output) : SavedDig
{
    /// <summary>
    /// Grid is the distance between sampled points, so a cleared point stands for 0.25 * 0.25 =
    /// 0.0625 units of area. LongestBomb is in seconds. MinGain is the factor by which a level must
    /// beat the previous one in at least one job.
    /// </summary>
    const float Grid = 0.25f, LongestBomb = 25, MinGain = 1.1f;
    const int CrowdSize = 12, CrowdHealth = 60, BossHealth = 100_000;

    static readonly string? chosen = Environment.GetEnvironmentVariable("BLASTRIX_BOMBS");
    static readonly Vector2 start = new(-8, -36), down = -Vector2.UnitY, right = Vector2.UnitX;
    static readonly int rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    /// <summary>Bombs that the player steers while they work. Steering would stop or impair some of the others.</summary>
    static readonly string[] steered = ["Sawing", "DeadlyWorm", "FlameGun", "LaserTurret", "MachineGun"];

    /// <summary>In the order in which the player gets them, each with its main purpose.</summary>
    static readonly (string Bomb, Job Job)[] jobs =
    [
        ("TripleExplosion", Job.Room), ("DynamiteLauncher", Job.Crowd), ("C4Planter", Job.Tunnel), ("ExplosiveDriller", Job.Shaft),
        ("Hammer", Job.Boss), ("Sawing", Job.Tunnel), ("Dualburst", Job.Boss), ("SmartBugs", Job.Room), ("Shotgun", Job.Crowd),
        ("DeadlyWorm", Job.Tunnel), ("DemolitionDriller", Job.Room), ("HorizontalDriller", Job.Tunnel), ("FlameGun", Job.Boss),
        ("MachineGun", Job.Boss), ("MagmaMeltdown", Job.Shaft), ("TrinityBlast", Job.Room), ("HookBomb", Job.Boss),
        ("LaserTurret", Job.Boss),
        ("NuclearBomb", Job.Room), ("SuperNova", Job.Crowd), ("ChaosWorm", Job.Room), ("MobileLaserGun", Job.Tunnel),
        ("MeltingSuperNova", Job.Room), ("LaserBeamMania", Job.Boss),
    ];

    /// <summary>
    /// The depth, area and length that a throw cuts, and its damage to a crowd (up to each enemy's health) and to a single large target.
    /// </summary>
    enum Job { Shaft, Room, Tunnel, Crowd, Boss }

    /// <param name="Price">In hauls.</param>
    record Work(float Price, float[] Jobs)
    {
        /// <summary>
        /// The enum value is the index, so the order of Job must match the order in which Measure
        /// fills the array.
        /// </summary>
        public float this[Job job] => Jobs[(int)job];
    }

    public const string HowToRun = "It takes minutes. Run it with BLASTRIX_BOMBS=all, or the names of some bombs.";
    public static bool IsAskedFor => chosen is not null;
    static DS_Blastrix Unit => PlayerStatus.Unit;

    /// <summary>
    /// xUnit looks up IsAskedFor by its name and skips the test unless it returns true, that is,
    /// unless the environment variable is set.
    /// </summary>
    [Fact(Skip = HowToRun, SkipUnless = nameof(IsAskedFor))]
    public void No_older_bomb_does_a_bombs_job_better_and_cheaper_and_every_upgrade_shows()
    {
        var scene = GameContent.Files.Single(file => file.Path == "maps/FirstMap.json");
        // The pattern ends at the first closing bracket, so it only fits a list that contains no
        // nested arrays.
        Start(null, ContentFile.FromText(scene.Path, Regex.Replace(scene.Text, @"""lists"": \[[^\]]*\]", "\"lists\": []")));
        Play("state Release\nnofinds\nnolevels\npower 60");
        output.WriteLine("bomb               level  price   shaft   room tunnel  crowd   boss");
        // A bomb added to the armory without a job in the table, or the reverse, fails here before
        // the slow part begins.
        Assert.Equal(DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values.Select(bomb => bomb.name).Order(),
            jobs.Select(one => one.Bomb).Order());
        // Only printed for comparison. The result is not kept, because a price of 0 would break
        // the division by price below.
        Measure(Unit.DefaultBomb!, 0);
        List<Work> older = [];
        List<string> losers = [];
        // Names are compared whole, so a list must look like "Hammer,Sawing", without spaces.
        // Older bombs that are not chosen are missing from the comparison too.
        foreach (var (name, job) in jobs.Where(one => chosen == "all" || chosen!.Split(',').Contains(one.Bomb)))
        {
            var bomb = Item(name);
            var levels = Enumerable.Range(0, bomb.Upgrades()!.MaxUpgradeLevel + 1).Select(level => Measure(bomb, level)).ToList();
            var work = levels[0];
            // A bomb loses only to a single older one that is at least as good both in total and
            // per price. Against 100 at price 2, a result of 120 at price 3 stands although it
            // gives 40 instead of 50 per haul, but 90 at price 3 loses.
            if (older.Exists(other => other[job] >= work[job] && other[job] / other.Price >= work[job] / work.Price)) losers.Add(name);
            older.Add(work);
            losers.AddRange(Enumerable.Range(1, levels.Count - 1).Where(level => Gain(levels[level - 1], levels[level]) < MinGain)
                .Select(level => $"{name} level {level}"));
        }
        Assert.True(losers.Count == 0, $"Not worth buying: {string.Join(", ", losers)}");
    }

    /// <summary>
    /// The best ratio over the jobs counts, so an upgrade may improve just one. Dividing by at
    /// least 1 keeps tiny values from looking like leaps: from 0 to 0.5 is a gain of 0.5, from 10
    /// to 11.5 one of 1.15.
    /// </summary>
    static float Gain(Work from, Work to) => from.Jobs.Zip(to.Jobs, (before, after) => after / Math.Max(before, 1)).Max();

    Work Measure(ItemKeyProvider bomb, int level)
    {
        var (below, beside) = (Cut(bomb, level, down), Cut(bomb, level, right));
        // Only points less than 3 units above or below the unit count towards the tunnel. The
        // added 0 is the unit's own place, which also keeps Max and Min from failing when nothing
        // was cleared.
        var row = beside.Where(point => Math.Abs(point.Y) < 3).Select(point => point.X).Append(0).ToList();
        // Fills columns of three, by integer division: index 7 is in column 2 and row 1, at (3.6,
        // 1.1).
        var crowd = Enumerable.Range(0, CrowdSize).Select(index => new Vector2(1 + index / 3 * 1.3f, index % 3 * 1.1f));
        var work = new Work(bomb == Unit.DefaultBomb ? 0 : PriceOf(bomb),
        [
            below.Select(point => -point.Y).Append(0).Max(),
            Math.Max(below.Count, beside.Count) * Grid * Grid,
            row.Max() - row.Min(),
            Damage(bomb, level, crowd, CrowdHealth, size: 1),
            Damage(bomb, level, [new(2, 0.8f)], BossHealth, size: 4),
        ]);
        output.WriteLine($"{bomb.name,-20} {level,3} {work.Price,6:0.00} {string.Concat(work.Jobs.Select(value => $"{value,7:0.#}"))}");
        return work;
    }

    static float PriceOf(ItemKeyProvider bomb)
    {
        bomb.SetToDefaultInventory(0);
        var haul = DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(PlayerStatus.Level);
        // Adds up the counts of all costs for level 0, so each level of a bomb is listed at the
        // same price.
        return bomb.GetDataSet<BuyAbleItemDataset>().GetBuyCostPack(0).Sum(cost => cost.Count) / haul;
    }

    /// <summary>Returns the points that the bomb has cleared of rock, relative to the unit's position.</summary>
    List<Vector2> Cut(ItemKeyProvider bomb, int level, Vector2 aim)
    {
        var origin = Prepare(hollow: 0.9f);
        // Samples from 15.5 units left to 31.75 right and from 40 below to 14.75 above the unit.
        // Rock cleared outside of that is not counted. ToList is needed to test the rock now,
        // before the shot, and not when the result is read.
        var points = (from x in Enumerable.Range(-62, 190) from y in Enumerable.Range(-160, 220) select origin + new Vector2(x, y) * Grid)
            .Where(IsRock).ToList();
        Fire(bomb, level, aim);
        // The ground is inactive when the unit is far away.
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
        // Lets the new balloons run for a moment before their health is replaced.
        game.Seconds(0.2f);
        var healths = targets.ConvertAll(target => target.GetDataSet<NumericAttributeDataSet>());
        foreach (var one in healths) (one.CurrentMax, one.Current) = (health, health);
        Fire(bomb, level, right);
        var damage = healths.Sum(one => health - one.Current);
        targets.ForEach(target => Objects.Destroy(target.sceneObject));
        return damage;
    }

    /// <summary>Places the resting unit in solid rock, and returns its position.</summary>
    Vector2 Prepare(float hollow)
    {
        // Without this check, a unit that died from an earlier shot would spoil the later
        // measurements unnoticed.
        Assert.True(PlayerStatus.IsInRun, "The run has ended.");
        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<INumericAttribute>().SetCurrentMaximum();
        Play($"regrow\ncharge 100\nput {start.X} {start.Y} {hollow}\nwait 1");
        // Read after the wait, since the unit may have settled slightly away from the start.
        return PlayerStatus.Position;
    }

    void Fire(ItemKeyProvider bomb, int level, Vector2 aim)
    {
        BombPlayCommands.Select(bomb, level);
        Assert.True(game.Until(() => Unit.RemainingCooldown <= 0));
        // The stock is noted before the shot, because its decrease is the proof at the end that
        // the bomb was fired.
        var (key, stock) = (aim == down ? "S" : "D", bomb.GetCountInDefaultInventory());
        Play($"down {key}\nwait 0.1\ntap Space\nwait 0.1");
        // For steered bombs the key stays down until they are done, so they keep moving in the
        // aimed direction.
        if (!steered.Contains(bomb.name)) Play($"up {key}");
        game.Seconds(1);
        // These charges are set off by hand instead of waiting for a trigger.
        if (bomb.name == "C4Planter") BombPlayCommands.LiveBombs.ForEach(charge => EventRegistry.Raise(charge, "ExplodeBomb"));
        for (var waited = 0f; BombPlayCommands.LiveBombs.Count > 0 && waited < LongestBomb; waited += 0.25f) game.Seconds(0.25f);
        Play($"up {key}\nwait 0.5");
        Assert.True(bomb.GetCountInDefaultInventory() < stock,
            $"{bomb.name} was not fired. Within reach: {string.Join(", ", new Hands().ButtonsInReach)}");
    }
}
