/*
 * Plays the real game by script and checks what raises, lowers or protects the unit's health,
 * along with the crates and the power boundary that use the same attributes and damage. StartRun
 * brings the unit to a known state with 100 health, on which the exact numbers below rest. Health
 * then changes in two ways: Hit goes through Damage with the "Damage" effect, while ChangeHealth
 * sends a signed amount directly to the health handler. Several tests go back to Base and release
 * the unit again, to see what carries over into the next run and what must not.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The unit of the real game with the thorns, healing areas and crates of the first mine.</summary>
public class UnitHealthTests : GameStart
{
    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IBlastrixAttributeProvider Attributes => Unit.GetDataSet<IBlastrixAttributeProvider>();
    static float Health => Attributes.HealthAttribute!.Current;
    static DS_PlayerLogic Logic => DS_PlayerLogic.GlobalSingle;
    static int Coins => DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory();

    void StartRun(params ContentFile[] more)
    {
        Start(more: more);
        Play("state Release\nnolevels\nskin FrostSkin\nwait 1"); // a skin without extra health
    }

    static void Hit(IActor target, float damage) => target.Damage(Unit, Unit, Assets.Find<SceneObject>("Damage")!, damage);
    /// <summary>
    /// Positive amounts heal and negative ones hurt. The request names no actors, unlike a Hit,
    /// where the unit itself is the source.
    /// </summary>
    static void ChangeHealth(float amount) => Attributes.HealthAttributeHandler!.RequestHandle(new(amount, null, null, null));
    /// <summary>
    /// Single throws when the name is missing or used twice, so a renamed object fails here rather
    /// than in a later check.
    /// </summary>
    static Actor Named(string name) => Objects.FindAll<Actor>().Single(actor => actor.name == name);

    [Fact]
    public void Thorns_hurt_a_heal_area_repairs_and_a_wreck_fires_no_more_and_goes_home_with_its_haul()
    {
        StartRun();
        var (bombs, blockers) = (Item("DefaultBomb"), Unit.GetDataSet<DS_Blastrix>().ExplosionBlockers);
        var (deaths, announcedDeaths) = (0, 0);
        // Deaths are counted both by the event on the unit and by the global announcement, since
        // listeners of either must hear of a wreck just once.
        EventRegistry<DamageAbleActorDiedArgs>.Register(Unit, "Died", (_, _) => deaths++);
        EventRegistry.Register("PlayerDied", _ => announcedDeaths++);

        Play("put 6 -93.8 1.3");
        ChangeHealth(100); // until the hole is dug, the rock may push the unit into the thorns
        Play("wait 1");
        // The thorns take 25 of the full 100. The health bar opens because of it and aims at 75 /
        // 100 = 0.75.
        Assert.Equal(75, Health);
        var bar = Objects.FindAll<Actor_HealthBar>().Single();
        Assert.True(bar.GetDataSet<DS_IToggleable>().IsOpeningOrOpened);
        Assert.Equal(0.75f, bar.GetDataSet<DS_HealthBar>().InnerProgressor.TargetValue);

        // This leaves 25. The healing area then fills the unit up as soon as it is put there, and
        // the bar closes within 3 s once health is full.
        ChangeHealth(-50);
        Play("put -2 -106");
        Assert.Equal(100, Health);
        Play("wait 3");
        Assert.False(bar.GetDataSet<DS_IToggleable>().IsOpeningOrOpened);

        Play("haul Gold 2");
        var shakes = 0;
        EventRegistry<CameraRigImpulseArgs>.Register("ShakeCamera", (_, _) => shakes++);
        ChangeHealth(-100);
        // The first change already brings health to 0. The second one meets a wreck and must not
        // cause another death.
        ChangeHealth(-10);
        Assert.Equal(1, deaths);
        Assert.Equal(1, announcedDeaths);
        var loaded = bombs.GetCountInDefaultInventory();
        Play("tap Space\nwait 0.2");
        Assert.Equal(1, shakes);
        // An unchanged bomb count shows that the tap on Space used up nothing while the unit is a
        // wreck.
        Assert.Equal(loaded, bombs.GetCountInDefaultInventory());
        Play("push Sell\nstate Base");
        // The wreck's block on bombs must be lifted at the base, or the next run would start with
        // a unit that cannot fire. The haul is sold even though the unit was destroyed.
        Assert.Empty(blockers);
        Assert.True(Coins > 0);
        Assert.Equal(100, Health);
        Assert.False(Unit.transform.Find("Health/Smoke")!.sceneObject.IsActive, "The repaired unit still smokes.");

        // A unit wrecked while at the base must also start its next run with full health.
        ChangeHealth(-100);
        Play("push Dig\nstate Release");
        Assert.Equal(100, Health);
    }

    [Theory]
    [InlineData("RustySkin", 1)]
    [InlineData("StandardSkin", 0)]
    public void A_weak_unit_in_its_first_skin_asks_once_for_a_better_one(string skin, int times)
    {
        // StartRun is not used here because it would put on FrostSkin, and the skin is what this
        // test varies.
        Start();
        Play($"state Release\nnolevels\nskin {skin}\nwait 1");
        var heard = 0;
        EventRegistry<string>.Register("ShowTextNotice", (_, text) => heard += text == "Shell Upgrade Needed!" ? 1 : 0);
        // Health is set to 15 whatever it was, then raised and dropped again by 50. The second
        // fall into the low range must not repeat the notice.
        ChangeHealth(15 - Health);
        ChangeHealth(50);
        ChangeHealth(-50);
        Assert.Equal(times, heard);
    }

    [Theory]
    [InlineData("Burn")]
    [InlineData("HardLanding")]
    [InlineData("CeilingStick")]
    public void Nothing_burns_or_holds_the_unit_after_it_has_come_home(string effect)
    {
        StartRun();
        Unit.TryAddEffect(Unit, Unit, Assets.Find<SceneObject>(effect)!, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
        // The effect is still fresh when the unit goes back to the base. In the next run, a burn
        // that survived would show as lost health, and a remaining hold as a unit that hardly
        // moves.
        Play("wait 0.5\ntap H\nstate Base\nuntil Dig\nwait 1\npush Dig\nstate Release\nwait 0.5");
        Assert.Equal(100, Health);
        var start = Unit.transform.Position.X;
        Play("down D\nwait 1");
        Assert.True(Unit.transform.Position.X > start + 1, "The unit does not move.");
    }

    [Fact]
    public void A_hit_is_followed_by_a_short_grace_and_a_pooled_immunity_works_every_time()
    {
        StartRun();
        Hit(Unit, 10);
        // The second hit falls into the grace after the first, so only 10 of the 20 are lost.
        Hit(Unit, 10);
        Assert.Equal(90, Health);

        // The second round may get the same pooled effect object again, and it must protect for
        // its full time once more.
        for (var use = 0; use < 2; use++)
        {
            var before = Health;
            Unit.TryAddEffect(Unit, Unit, Assets.Find<SceneObject>("Immunity")!, beginEffect: true, setParentOnEnter: true,
                snapPosRotToParent: true);
            Play("wait 1");
            // One second into the immunity, damage is refused but healing still works, which gives
            // before + 1. After 2.2 s it has ended, and the same damage leads to before + 1 - 10 =
            // before - 9.
            ChangeHealth(-10);
            ChangeHealth(1);
            Assert.Equal(before + 1, Health);
            Play("wait 1.2");
            ChangeHealth(-10);
            Assert.Equal(before - 9, Health);
        }
    }

    [Fact]
    public void Nothing_hurts_the_unit_while_a_scene_keeps_the_player_from_acting()
    {
        StartRun();
        Play("say RobotPortrait Look behind you.\nwait 1");
        Hit(Unit, 10);
        // Damage that goes straight to the handler must be refused as well, so the protection
        // cannot sit in Damage alone.
        Attributes.HealthAttributeHandler!.RequestHandle(new(-10, Unit, Unit, Unit)); // a step of a burn that started earlier
        Assert.Equal(100, Health);
        Play("read\nwait 1");
        Unit.Hold(Unit, "Test");
        Hit(Unit, 10);
        Assert.Equal(100, Health);
        Play("wait 2");
        Unit.LetGo(Unit, "Test");
        Play("wait 0.5");
        // The protection outlasts the hold: a hit 0.5 s after LetGo still does nothing, and one at
        // 1.1 s counts.
        Hit(Unit, 10);
        Assert.Equal(100, Health);
        Play("wait 0.6");
        Hit(Unit, 10);
        Assert.Equal(90, Health);
    }

    [Fact]
    public void Each_mission_of_the_story_makes_the_unit_tougher_from_the_next_run_on()
    {
        StartRun();
        var health = Attributes.HealthAttribute!;
        Play("complete FindEnergyCell");
        // The finished mission leaves the current run alone; its 10 extra health arrive with the
        // next release, for both the maximum and the current value. The attribute object stays the
        // same across runs, so the reference can be kept.
        Assert.Equal(100, health.CurrentMax);
        Play("push GoHome\nstate Base\nraise RequestRelease\nstate Release\nuntil \"Thicker steel! Health 110\"");
        Assert.Equal((110, 110), (health.Current, health.CurrentMax));
    }

    [Fact]
    public void An_ability_that_adds_health_repairs_a_damaged_unit()
    {
        StartRun();
        Play("complete FindEnergyCell\npush GoHome\nstate Base\nraise RequestRelease\nstate Release");
        ChangeHealth(5 - Health); // less than the mission has added
        Play("unlock ShieldAbility\npush AbilityUnlockedPanel/Great\nwait 1");
        // The mission makes the maximum 110 and the ability adds 10 more. The unit is filled to
        // 120; adding only the gain would leave it at 15.
        Assert.Equal(120, Health);
    }

    [Fact]
    public void Areas_act_once_on_a_unit_that_is_inside_when_they_begin()
    {
        StartRun();
        Play("put -12 -90");
        ChangeHealth(-60);
        var area = Named("HealArea1");
        area.StopIfNot();
        Play("put -2 -106");
        Assert.Equal(40, Health);
        // The unit entered while the area was stopped, so no new entry will occur. The area has to
        // look for units already inside when it begins.
        area.BeginIfNot();
        Assert.Equal(100, Health);

        Play("put -7 -54");
        Assert.Equal(30, Attributes.PowerAttribute!.Current);
        Named("PowerField1").StopIfNot();
        // A stopped field takes its 30 power back. Beginning again must give 30 and not 60, and
        // leaving must return to 0, so each grant is matched by one withdrawal.
        Assert.Equal(0, Attributes.PowerAttribute.Current);
        Named("PowerField1").BeginIfNot();
        Assert.Equal(30, Attributes.PowerAttribute.Current);
        Play("put 0 -20");
        Assert.Equal(0, Attributes.PowerAttribute.Current);
    }

    [Fact]
    public void A_one_time_area_is_used_up_by_a_unit_that_is_inside_when_it_begins()
    {
        StartRun(ContentFile.FromText("Kit.json", """
            { "blueprint": { "extends": "HealArea", "position": [0, -12], "set": { "Actor_AttributeModificationArea.once": true,
                "Actor_AttributeModificationArea.modification": 10, "Actor_AttributeModificationArea.beginOnEnabled": false } } }
            """));
        // With beginOnEnabled off, the clone waits until BeginIfNot, which leaves time to place
        // the damaged unit inside it first.
        var kit = Objects.Clone(Assets.Find<SceneObject>("Kit")!).GetComponent<Actor>()!;
        ChangeHealth(-50);
        Play("put 0 -12");
        kit.BeginIfNot();
        // The first contact heals 50 to 60. Leaving and coming back would make it 70 if the use
        // had not been counted for a unit that was already inside.
        Play("put 0 -20\nput 0 -12");
        Assert.Equal(60, Health);
    }

    [Fact]
    public void A_crate_pays_once_and_stays_broken_after_a_kill()
    {
        StartRun();
        Play("put -4 -6.2\ndown S\ntap Space\nwait 0.7\nup S");
        // The blast leaves the crate with 10, so the first hit of 50 breaks it and the second
        // strikes a broken crate. Twenty coins is the pay for a single break.
        Assert.Equal(10, Named("Crate1").GetDataSet<INumericAttribute>().Current);
        Hit(Named("Crate1"), 50);
        Hit(Named("Crate1"), 50);
        Assert.Equal(20, Coins);
        game.Frames();
        Kill();

        consent = null;
        Start();
        // Crate2 serves as the sign that the crates have been set up again after the restart, and
        // its untouched 20 shows that only the broken crate was restored as broken.
        Assert.True(game.Until(() => Objects.FindAll<Actor>().Exists(actor => actor.name == "Crate2" && actor.IsRunning), 10));
        Assert.Equal(20, Coins);
        Assert.Equal(0, Named("Crate1").GetDataSet<INumericAttribute>().Current);
        Assert.Equal(20, Named("Crate2").GetDataSet<INumericAttribute>().Current);
    }

    [Fact]
    public void The_too_weak_line_moves_down_with_each_Power_step_and_blasts_below_it_are_noted()
    {
        StartRun();
        Play("bomb DefaultBomb\nput 0 -20\ntap Space\nwait 1");
        // At level 0 the boundary lies about 30 deep, so a blast at 20 is strong enough and one at
        // 36 is too weak.
        Assert.False(Logic.PowerUpgradeEverNeededInLastRun);
        Assert.Empty(OnScreen.Find("Haze"));

        // The sign follows a unit that digs below the boundary.
        Play("put 0 -28.5\nuntil \"15+\"\nput 0 -36\ntap Space\nuntil \"Only a scratch\"\nwait 1");
        Assert.True(Logic.PowerUpgradeNeededInLastExplosion);
        Assert.NotEmpty(OnScreen.FindShowing("Line/Sign"));
        Play("put 0 -36\npower 20\nuntil gone Haze\ntap Space\nwait 1");
        // The note on the last explosion is replaced by each blast, while the one for the run
        // stays set once a blast was too weak.
        Assert.False(Logic.PowerUpgradeNeededInLastExplosion);
        Assert.True(Logic.PowerUpgradeEverNeededInLastRun);

        var depths = new List<float>();
        // The upper bound is included because level 0 counts as well: there is one more depth than
        // there are upgrades.
        for (var level = 0; level <= BRIXPlayerHelper_Upgrade.PowerKey.Upgrades()!.MaxUpgradeLevel; level++)
        {
            Play($"own PowerUpgrade {level}");
            depths.Add(Logic.UpgradeRequiredDepth);
        }
        // Distinct drops repeats and Order sorts, so the lists are equal only if each step moves
        // the line strictly deeper.
        Assert.Equal(depths.Distinct().Order(), depths);
        Assert.Equal(30, depths[0], 0.5f);
        Assert.True(depths[^1] > 1040);

        Play("raise RequestRebase\nwait 3");
        Assert.Empty(Objects.FindAll<Panel_DrawUpgradeNeededLine>());
    }
}
