using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, with enemies in a separate long room.</summary>
public abstract class EnemyArena : GameStart
{
    /// <summary>The height of an enemy or the unit on the room's floor.</summary>
    protected const float Floor = -30.6f;

    static readonly ContentFile[] room = GameContent.PlacesOn("FirstMap", "Arena", """
        { "blueprint": {
            "components": ["PlaceList"],
            "children": [{ "name": "Arena", "position": [14, -29], "components": [{ "type": "Hollow", "size": [16, 4], "isRoom": true }] }] } }
        """);

    protected static IActor Player => BRIXPlayerHelper_Blastrix.BlastrixActor!;

    protected void Enter(params ContentFile[] more)
    {
        Start(more: [.. room, .. more]);
        Play($"state Release\nnolevels\npower 60\nput 14 {Floor} 0.3\nwait 1");
    }

    protected static IActor Spawn(string enemy, float offset)
    {
        var at = PlayerStatus.Position + new Vector2(offset, 0.1f);
        var actor = DefaultPoolProvider.GetGOPool()!.Retrieve(Blueprint(enemy), at.XYZ(), Quaternion.Identity)!.GetComponent<IActor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    /// <summary>Fights the enemy through the keys, and returns the number of explosions that were needed.</summary>
    protected int Beat(IActor enemy)
    {
        var blasts = 0;
        void Count(IActor? _, float old, float now) => blasts += now < old ? 1 : 0;
        Health(enemy).onCurrentChanged += Count;
        Play("timeout 40\nfight");
        Health(enemy).onCurrentChanged -= Count;
        return blasts;
    }

    protected static SceneObject Blueprint(string name) => Assets.Find<SceneObject>(name)!;
    protected static NumericAttributeDataSet Health(IActor actor) => actor.GetDataSet<NumericAttributeDataSet>();
    protected static void Hurt(IActor enemy, float damage) => enemy.Damage(Player, Player, Blueprint("Damage"), damage);
}

public class WalkerTests : EnemyArena
{
    [Theory]
    [InlineData("Skeleton", 4)]
    [InlineData("Chaser", -4)]
    [InlineData("Crab", 4)]
    public void Bombs_thrown_through_the_keys_beat_it_and_standing_still_loses(string name, float offset)
    {
        Enter();
        var enemy = Spawn(name, offset);
        Assert.InRange(Beat(enemy), 2, 3);
        Play("wait 1");
        Assert.False(enemy.IsRunning);
        Assert.True(Health(Player).Current > Health(Player).CurrentMax / 2);

        // The same pooled enemy must be restored completely when it is used again, on the other side.
        Play($"regrow\nrepair\nput 14 {Floor} 0.3\nwait 1");
        Assert.Same(enemy, Spawn(name, -offset));
        Assert.True(Health(enemy).IsMaximum && enemy.transform.Find("Look")!.sceneObject.IsActive);
        float windUp = 0, shortestWarning = float.MaxValue;
        ((ITagOwner)enemy).onTagAdded += (_, tag) => windUp = tag == "Attacking" ? Clock.Now : windUp;
        Health(Player).onCurrentChanged += (_, old, now) =>
            shortestWarning = now < old ? Math.Min(shortestWarning, Clock.Now - windUp) : shortestWarning;
        Assert.True(game.Until(() => Health(Player).Current <= 0, 30));
        Assert.InRange(shortestWarning, 0.5f, 1.1f);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_kill_pays_once_and_lasts_through_a_crash_until_the_map_is_reset()
    {
        static IActor? Guard() => Objects.FindAll<State_EnemyPost>().Single(post => post.name == "Skeleton1").Enemy;

        Start();
        Play("state Release\nnolevels\nput -1 -99\nwait 1");
        var (skeleton, coins) = (Guard()!, PlayerStatus.Coins);
        Hurt(skeleton, 50);
        Hurt(skeleton, 50);
        Assert.Equal(coins + 30, PlayerStatus.Coins);
        Kill();

        Start();
        Play("map FirstMap -1 -99\nwait 1");
        Assert.Null(Guard());
        Assert.Equal(coins + 30, PlayerStatus.Coins);
        EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", new());
        Assert.True(Guard()!.IsRunning);
        Assert.Empty(errors);
    }

    [Fact]
    public void Leaving_in_the_middle_of_an_attack_leaves_nothing_behind()
    {
        Start();
        Play("map Beach -3 -32\nwind-up");
        var crab = Objects.FindAll<State_EnemyPost>().Single(post => post.name == "Crab1").Enemy!;
        Hurt(crab, 10);
        Objects.FindAll<State_EnemyPost>().Single(post => post.name == "Crab1").GetComponentInParent<IActor>()!.StopIfNot();
        game.Seconds(1);

        Assert.False(crab.IsRunning);
        Assert.Equal(["Enemy"], crab.Tags);
        Assert.DoesNotContain(crab, ActorUtility.GetGlobalList("Enemy")!);
        Assert.Same(crab, Spawn("Crab", 5));
        Assert.Equal(Vector3.One, crab.transform.Find("Look")!.LocalScale);

        crab.StopIfNot();
        Play("map FirstMap\nwait 1");
        Assert.DoesNotContain(crab, ActorUtility.GetGlobalList("Enemy")!);
        Assert.Equal(1, Clock.Scale);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_walker_gets_through_craters_and_out_of_rock_and_stays_put_when_the_player_is_gone()
    {
        Enter();
        Play($"put 15.5 {Floor - 0.3f} 1\nput 12.5 {Floor - 0.3f} 1\nput 10.3 {Floor} 0.3\nwait 0.5");
        foreach (var name in (string[])["Skeleton", "Chaser", "Crab"])
        {
            var walker = Spawn(name, 7);
            walker.GetDataSet<DS_ActorTargeting>().ManualFocusTarget = Player;
            Assert.True(game.Until(() => walker.ContainsTag("Attacking"), 15), $"{name} is stuck at {walker.transform.Position}.");
            walker.StopIfNot();
        }

        var buried = Spawn("Skeleton", 9);
        buried.transform.Position = new(19, Floor - 3, 0);
        game.Seconds(2);
        Assert.Equal(Floor, buried.transform.Position.Y, 0.3f);

        Play("put 0 -400\nwait 6");
        Assert.Equal(Floor, buried.transform.Position.Y, 0.3f);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("Crab")]
    [InlineData("SkeletonChief")]
    [InlineData("FrogKing")]
    [InlineData("Snail")]
    public void If_the_player_escapes_an_attack_it_stands_idle_until_the_player_returns(string name)
    {
        Enter();
        var enemy = Spawn(name, 3);
        Play("timeout 40\nwind-up\nput 14 -45 1");
        game.Seconds(4);
        Assert.False(enemy.ContainsTag("Attacking"));
        Assert.IsType<LineMixer>(enemy.sceneObject.GetComponentInChildren<AnimationPlayer>()!.Layer(0).Current);

        Play($"put {enemy.transform.Position.X - 2} {Floor} 0.3\nwind-up");
        Assert.Empty(errors);
    }

    [Fact]
    public void The_scripted_player_fights_what_it_meets()
    {
        Enter();
        IActor[] enemies = [Spawn("Skeleton", 3), Spawn("Skeleton", -4)];
        Play("timeout 30\nautoplay 0.3");
        Assert.DoesNotContain(enemies, enemy => enemy.IsRunning);
    }

    [Fact]
    public void A_crab_celebrates_its_victory_and_walks_back()
    {
        Enter();
        var crab = Spawn("Crab", 4);
        var mind = crab.sceneObject.GetComponentInChildren<SM_GolemEnemyMind>()!;
        Play("wind-up");
        Player.RemoveTag("Alive");
        Assert.Equal("Cheering", mind.CurrentState!.name);
        Assert.False(crab.ContainsTag("Attacking"));
        Assert.True(game.Until(() => mind.CurrentState!.name == "Waiting"));
        Assert.Equal(18, crab.transform.Position.X, 0.7f);
    }
}
