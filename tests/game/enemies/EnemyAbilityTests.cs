using Engine;

namespace Blastrix.Tests;

public class EnemyAbilityTests : EnemyArena
{
    static readonly ContentFile dummy = Dummy("Dummy", """{ "name": "Alive" }""");

    static ContentFile Dummy(string name, string children, string set = "") => ContentFile.FromText($"test/{name}.json", $$"""
        { "blueprint": { "extends": "Enemy", "set": { "Look/SkeletonAnimation.clips": { "Death": "CrabDeath" }, {{set}} }, "children": [{{children}}] } }
        """);

    static ContentFile Ability(string name, string config, string state = "\"EmptyState\"") =>
        ContentFile.FromText($"test/{name}.json", $$"""
        { "blueprint": { "components": [
            { "type": "CoreActor", "running": "Run", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember",
            { "type": "AbilityConfig", {{config}} } ],
          "children": [{ "name": "Run", "components": [{{state}}] }] } }
        """);

    [Fact]
    public void Layers_priorities_cooldowns_range_and_tags_decide_what_starts()
    {
        Enter(dummy,
            Ability("Weak", "\"priority\": 1, \"grantedTagsToUser\": [\"Attacking\"]"), Ability("Equal", "\"priority\": 1"),
            Ability("Strong", "\"priority\": 2"), Ability("Beside", "\"layer\": 1"),
            Ability("Instant", "\"cooldown\": 0.1", """{ "type": "State_StopActorOnEnter", "stoppedActor": ".." }"""),
            Ability("Jab", "\"needTarget\": true, \"rangeMinMax\": [0, 2]"),
            Ability("Lob", "\"needTarget\": true, \"rangeMinMax\": [2, 4]"),
            Ability("Doze", "\"layer\": 1, \"activationBlockerTagsUser\": [\"Attacking\"]"));
        (string Tries, string Heard)[] cases =
        [
            ("Weak Strong", "start end start"),
            ("Strong Weak", "start refused"),
            ("Weak Equal", "start refused"),
            ("Weak Beside", "start start"),
            ("Instant Instant Weak", "start end refused start"), // an ability that ends immediately frees its layer and cools down
            ("Instant wait Instant", "start end start end"),
            ("Jab Lob", "refused start"),
            ("Weak Doze", "start refused"),
            ("Weak Strong Doze", "start end start start"),
        ];
        var heard = new List<string>();
        var enemy = Spawn("Dummy", 3);
        var service = enemy.GetService<IAbilityControllerService>();
        service.onAbilityStart += () => heard.Add("start");
        service.onAbilityEnd += () => heard.Add("end");
        foreach (var (tries, expected) in cases)
        {
            enemy.StopIfNot();
            Spawn("Dummy", 3);
            game.Frames(2);
            heard.Clear();
            foreach (var name in tries.Split(' '))
            {
                if (name == "wait")
                {
                    game.Seconds(0.2f);
                    continue;
                }
                service.GiveAbility(Blueprint(name));
                if (!service.TryActivateAbility(Blueprint(name))) heard.Add("refused");
            }
            Assert.Equal($"{tries}: {expected}", $"{tries}: {string.Join(' ', heard)}");
        }
        Assert.Empty(errors);
    }

    [Fact]
    public void A_looping_ability_opens_its_window_once_and_a_dying_enemy_drops_its_blow()
    {
        Enter(dummy, ContentFile.FromText("test/Flurry.json", """
            { "blueprint": { "extends": "CrabSnapAbility", "set": { "AbilityConfig.cooldown": 0, "DamagerManifest.Damage": 10,
                "Run/State_AbilityAnimationHandler.loopMainAnimation": true, "Run/State_AbilityAnimationHandler.loopDuration": 3 } } }
            """));
        var enemy = Spawn("Dummy", -1.1f);
        var service = enemy.GetService<IAbilityControllerService>();
        service.GiveAbility(Blueprint("Flurry"));
        Assert.True(service.TryActivateAbility(Blueprint("Flurry"), out var flurry));
        game.Seconds(2.9f);
        Assert.True(flurry.IsRunning);
        game.Seconds(0.2f);
        Assert.False(flurry.IsRunning);
        Assert.Equal(Health(Player).CurrentMax - 10, Health(Player).Current);

        Assert.True(service.TryActivateAbility(Blueprint("Flurry")));
        game.Seconds(0.4f);
        Hurt(enemy, 100);
        game.Seconds(1);
        Assert.Equal(Health(Player).CurrentMax - 10, Health(Player).Current);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_boss_mind_takes_its_attacks_in_order_and_holds_back_whip_and_laser()
    {
        string[] attacks = ["Melee", "Ranged", "Whip", "Laser", "Slam"];
        var states = attacks.Concat(["Idle", "Chase", "Stalk", "Won", "Home"])
            .Select(name => $$"""{ "name": "{{name}}", "components": ["EmptyState"] }""");
        Enter(ContentFile.FromText("test/Cooldowns.json",
            """{ "list": "GenericKey", "assets": ["NoMelee", "NoRanged", "NoWhip", "NoLaser", "NoSlam"] }"""),
            Dummy("MindTestBoss", string.Join(',', states) + """
                , { "name": "Alive", "components": [{ "type": "SM_RazivodEnemyMind", "idleState": "Idle", "chaseState": "Chase",
                    "attackState": "Melee", "attackRangedState": "Ranged", "whipAttackState": "Whip", "laserAttackState": "Laser", "slamState": "Slam",
                    "stalkingState": "Stalk", "enemyVictoryState": "Won", "goRestPositionState": "Home", "attackingTag": "Attacking",
                    "meleeCooldownTag": "NoMelee", "rangedCooldownTag": "NoRanged", "whipCooldownTag": "NoWhip", "laserCooldownTag": "NoLaser",
                    "slamCooldownTag": "NoSlam", "MeleeAttackRange": [0, 5], "RangedAttackRange": [0, 5], "WhipAttackRange": [0, 5],
                    "LaserAttackRange": [0, 5], "GroundSlamRange": [0, 5] }] }
                """));
        var boss = Spawn("MindTestBoss", 3);
        var mind = boss.sceneObject.GetComponentInChildren<SM_RazivodEnemyMind>()!;
        game.Frames(5);

        Assert.Equal("Melee", Choice());
        Assert.Equal("Ranged", Choice("NoMelee"));
        Assert.Equal("Slam", Choice("NoMelee", "NoRanged"));
        game.Seconds(10);
        Assert.Equal("Whip", Choice("NoMelee", "NoRanged"));
        Assert.Equal("Slam", Choice("NoMelee", "NoRanged", "NoWhip"));
        Health(boss).Current = 9;
        Assert.Equal("Laser", Choice("NoMelee", "NoRanged", "NoWhip"));

        string Choice(params string[] cooldowns)
        {
            foreach (var tag in cooldowns) boss.AddTag(tag);
            mind.SetState(boss.transform.Find("Chase")!.GetComponent<IActorState>()!);
            game.Frames(2);
            foreach (var tag in cooldowns) boss.RemoveTag(tag);
            return mind.CurrentState!.name;
        }
    }

    [Fact]
    public void A_trigger_finds_a_target_once_it_has_the_right_tags_and_an_immune_enemy_blocks_damage()
    {
        Enter(Dummy("Sentry", """
            { "name": "Eye", "components": ["TriggerDetector2D", { "type": "CircleCollider", "isTrigger": true }] },
            { "name": "Sparks", "components": [{ "type": "ParticleSystem", "playsWhenEnabled": false }] },
            { "name": "Alive", "components": [{ "type": "State_ImmuneToEffect", "damageKey": "Damage", "blockedParticle": "Sparks",
                "blockedFloatingText": "CombatText", "floatingTextTitle": "Blocked" }] }
            """, "\"MF_ActorTargeting.detectionMode\": \"TriggerDetector\", \"MF_ActorTargeting.Detector2D\": \"Eye\""));
        Player.RemoveTag("Alive");
        var sentry = Spawn("Sentry", 3);
        var targeting = sentry.GetDataSet<DS_ActorTargeting>();
        game.Frames(10);
        Assert.Null(targeting.ClosestTarget);
        Player.AddTag("Alive");
        game.Frames(2);
        Assert.Equal([Player], targeting.DetectedList);
        Assert.Same(Player, targeting.ClosestTarget);

        Hurt(sentry, 10);
        Assert.True(Health(sentry).IsMaximum);
        Assert.Contains(Objects.FindAll<FloatingText>(), text => text.IsActiveAndEnabled);
        Play("put 8 -20\nwait 0.2");
        Assert.Null(targeting.ClosestTarget);

        // In its next life, it must not remember who was inside its trigger.
        sentry.StopIfNot();
        Player.RemoveTag("Alive");
        Play($"put 14 {Floor} 0.3");
        Spawn("Sentry", 3);
        game.Frames(10);
        sentry.StopIfNot();
        game.Frames(10);
        Spawn("Sentry", 7);
        Player.AddTag("Alive");
        game.Frames(10);
        Assert.Null(targeting.ClosestTarget);
        Assert.Empty(errors);
    }

    [Fact]
    public void An_effect_makes_its_target_use_an_ability()
    {
        Enter(dummy, Ability("Attack", "\"priority\": 5"), Ability("Stagger", "\"priority\": 1"),
            ContentFile.FromText("test/Shock.json", """
            { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }], "children": [{ "name": "Run",
                "components": [{ "type": "State_Effect_TryActivateAbility", "abilityToActivate": "Stagger", "cancelCurrent": true }] }] } }
            """));
        var enemy = Spawn("Dummy", 3);
        var service = enemy.GetService<IAbilityControllerService>();
        foreach (var name in new[] { "Attack", "Stagger" }) service.GiveAbility(Blueprint(name));
        Assert.True(service.TryActivateAbility(Blueprint("Attack")));
        var shock = Objects.Clone(Blueprint("Shock")).GetComponent<CoreActor>()!;
        shock.UserActor = enemy;
        shock.InitializeIfNot();
        shock.BeginIfNot();
        Assert.StartsWith("Stagger", Objects.FindAll<AbilityConfig>().Single(ability => ability.GetComponent<IActor>()!.IsRunning).name);
        Assert.Empty(errors);
    }
}
