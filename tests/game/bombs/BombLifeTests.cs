/*
 * Throws complete bombs from the game's content and checks when, where and how often they explode,
 * and that the pool can reuse them. The constructor sets up the pool, the items, the map and the
 * explosion control, then starts a unit and builds rock around it. Its listener collects the
 * explosion requests in blasts, which most assertions read. Throw takes a bomb from the unit's
 * pool and starts it; the tests then let game time pass until the bomb stops or a fixed time is
 * over.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The game's bombs with real explosions, thrown by a unit without upgrades into a cave of the first mine.</summary>
public class BombLifeTests : GameTest
{
    readonly List<ExplosionSignalArgs> blasts = [];
    readonly CoreActor unit;

    public BombLifeTests()
    {
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        GameContent.InstallItemRegistry();
        GameContent.Load(ContentFile.FromText("Thrower.json", """
            { "blueprint": {
                "components": [
                  { "type": "CoreActor" }, "CoreManifest", "EffectApplyAbleManifest", "Collision2DEnterCollector",
                  { "type": "BasePhysicsManifest", "basePhysicsDataset": { "Collision2DCollector": "." } },
                  { "type": "AttributeHandleManifest", "attributeDataset": { "Key": "Power", "current": 0 } },
                  { "type": "ACS_BlastrixMovementController", "defaultMovementModule": "Crawl" },
                  { "type": "Body", "gravityScale": 0 }, { "type": "CircleCollider", "radius": 0.2 } ],
                "children": [{ "name": "Crawl", "components": ["CoreActor", "CoreManifest", "MNF_BlastrixMovementModule"] }] } }
            """));
        GlobalDataSets.SetDataSet(new DS_MapLoad { ActiveMap = Assets.Find<ItemKeyProvider>("FirstMap") });
        Objects.Clone(Assets.Find<SceneObject>("ExplosionControl")!);
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) => blasts.Add(blast));

        unit = Objects.Clone(Assets.Find<SceneObject>("Thrower")!).GetComponent<CoreActor>()!;
        unit.transform.Position = new(-20, 1, 0);
        unit.InitializeIfNot();
        unit.SetDataSet(new DS_Blastrix());
        unit.BeginIfNot();
        Cave(0, 3);
        game.Seconds(0.1f);
    }

    static void Cave(float floor, float ceiling)
    {
        // Each rock is 10 high and centred 5 beyond the surface, so its inner face lies exactly at
        // the given height. For Cave(0, 3) the centres are -5 and 8, which leaves the space from 0
        // to 3 open, for x from -50 to 50.
        foreach (var height in new[] { floor - 5, ceiling + 5 })
        {
            var rock = new SceneObject("Rock") { Layer = (int)BrixLayersHelper.KnownLayers.ForeGround };
            rock.transform.Position = new(0, height, 0);
            rock.AddComponent<BoxCollider>().Size = new(100, 10);
        }
    }

    /// <summary>Throws the bomb like a unit.</summary>
    Actor Throw(string item, Vector2 direction, float x = 0)
    {
        // The order matters: the user is known before the bomb initializes, the direction is
        // written to the data set after that, and the bomb begins last. It must be activated
        // explicitly, because a bomb that has ended comes back from the pool inactive.
        var blueprint = Item(item).GetDataSet<DS_BlastrixUsableItem>().UsedObject!;
        var bomb = unit.GOPool!.Retrieve(blueprint, new(x, 1.5f, 0), Quaternion.Identity)!.GetComponent<Actor>()!;
        bomb.UserActor = unit;
        bomb.InitializeIfNot();
        bomb.GetDataSet<DS_Bomb>().SpawnedDirection = direction.XYZ();
        bomb.sceneObject.SetActive(true);
        bomb.BeginIfNot();
        return bomb;
    }

    [Theory]
    [InlineData("DefaultBomb", 0.08f, 0.2f, 1, 1.2f)]
    [InlineData("DynamiteLauncher", 1.1f, 1.5f, 1, 2.1f)]
    [InlineData("TripleExplosion", 0, 1, 3, 1.45f)]
    public void A_bomb_lives_and_lives_again(string item, float earliest, float latest, int count, float radius)
    {
        Actor? first = null;
        for (var life = 1; life <= 2; life++)
        {
            var bomb = Throw(item, Vector2.UnitY);
            // In the first life this stores the bomb and compares it with itself. In the second it
            // demands that the pool returns the same object, so the checks below also show that
            // its look, timing and blasts are restored.
            Assert.Same(first ??= bomb, bomb);
            Assert.True(bomb.transform.Find("Look")!.sceneObject.IsActive);

            var began = Clock.Now;
            Assert.True(game.Until(() => blasts.Count > 0, 3));
            Assert.InRange(Clock.Now - began, earliest, latest);
            Assert.False(bomb.transform.Find("Look")!.sceneObject.ActiveSelf);
            Assert.True(game.Until(() => !bomb.IsRunning, 3), "It never ends. " + string.Join('\n', errors));
            Assert.Equal((count, false), (blasts.Count, bomb.sceneObject.ActiveSelf));
            Assert.All(blasts, blast => Assert.Equal((radius, bomb), (blast.ExplosionRadius, blast.RequestingActor)));
            // Without this, the wait for the first blast would end at once in the second life, and
            // the count would include the blasts of the first.
            blasts.Clear();
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void The_triple_blast_digs_left_down_and_right()
    {
        var bomb = Throw("TripleExplosion", Vector2.UnitY);
        var origin = bomb.transform.Position;
        Assert.True(game.Until(() => !bomb.IsRunning, 3));
        // The order of the list is the order of the blasts: left, below, right. Rounding allows
        // for offsets that are not whole units. The bomb is thrown upwards, yet its blasts must
        // lie below its start.
        Assert.Equal([-1, 0, 1], blasts.Select(blast => (int)MathF.Round(blast.Position.X - origin.X)));
        Assert.All(blasts, blast => Assert.True(blast.Position.Y < origin.Y));
    }

    [Fact]
    public void Chain_bombs_wait_for_a_spark_and_pass_it_on()
    {
        Actor[] row = [Throw("C4Planter", default), Throw("C4Planter", default, 2), Throw("C4Planter", default, 4),
            Throw("C4Planter", default, 20)];
        game.Seconds(2);
        // After 2 s without a spark they still run, but already count as finished for the unit.
        Assert.All(row, bomb => Assert.Equal((true, true), (bomb.IsRunning, bomb.IsFinishedOrCancelled)));

        Throw("DefaultBomb", Vector2.UnitY, -1);
        game.Seconds(3);
        // The spark at -1 sets off the bomb at 0, which sets off the one at 2, and that the one at
        // 4. The gap of 16 to the last bomb is too wide, so it keeps running.
        Assert.Equal([-1, 0, 2, 4], blasts.Select(blast => blast.Position.X));
        Assert.Equal([false, false, false, true], row.Select(bomb => bomb.IsRunning));
        // The three bombs that exploded are back in the pool, so a new throw must reuse one of the
        // row instead of creating another.
        Assert.Contains(Throw("C4Planter", default), row);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("DefaultBomb", true)]
    [InlineData("DynamiteLauncher", true)]
    [InlineData("TripleExplosion", false)]
    public void Boulders_refuse_the_small_bombs(string item, bool isRefused)
    {
        GlobalDataSets.SetDataSet(new DS_DayLight());
        var cell = Objects.Clone(Assets.Find<SceneObject>("BoulderCell")!).GetComponent<CoreActor>()!;
        cell.transform.Position = new(0, 4, 0);
        unit.SetDataSet(new DS_CommandTile());
        cell.UserActor = unit; // instead of the tile
        cell.InitializeIfNot();
        cell.BeginIfNot();
        List<string> answers = [];
        cell.GetDataSet<DS_Destructible>().onExplosionDenied += _ => answers.Add("refused");
        cell.GetDataSet<DS_Destructible>().onBeforeExplosionApplied += _ => answers.Add("cut");
        var bomb = Throw(item, Vector2.UnitY);
        Assert.True(game.Until(() => !bomb.IsRunning, 4));
        // Several blasts may give the same answer several times, so repetitions are dropped. A
        // mixture of refused and cut would leave two entries and fail.
        Assert.Equal([isRefused ? "refused" : "cut"], answers.Distinct());
        Assert.Empty(errors);
    }
}
