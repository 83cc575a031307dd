using Engine;

namespace Blastrix.Tests;

/// <summary>The real game in a boss's chamber.</summary>
public abstract class BossChapter : GameStart
{
    protected static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static IActor? Boss => ActorUtility.GetGlobalList("AliveBoss")?.FirstOrDefault();
    protected static NumericAttributeDataSet Health(IActor actor) => actor.GetDataSet<NumericAttributeDataSet>();

    protected void Begin(string commands)
    {
        Start();
        Play("state Release\nnolevels\n" + commands);
    }

    /// <summary>Closes dialogues and rewards until the condition is true.</summary>
    protected void Await(Func<bool> condition, float seconds = 30)
    {
        for (var end = Clock.RealNow + seconds; !condition();)
        {
            Assert.True(Clock.RealNow < end, $"Still waiting at {PlayerStatus.Position}. {string.Join('\n', errors)}");
            game.Frames();
            if (Clock.Frame % 30 == 0 && Objects.FindAll<Button>().Exists(IsAnswer)) Play("tap Enter");
        }

        static bool IsAnswer(Button button) => OnScreen.ObstacleToPressing(button.transform) is null
            && (button.name is "Great" or "Continue" or "Sell" || button.sceneObject.Path.Contains("DialoguePanel"));
    }

    protected void Leave(string how)
    {
        if (how == "quit")
        {
            Quit();
            Start();
            Play("timeout 30\nwait 4\nnolevels");
            return;
        }
        Play(how == "die" ? "wreck" : "raise RequestRebase");
        Await(() => PlayerStatus.IsAtBase);
    }

    protected static void AssertNothingIsLeftOver()
    {
        Assert.Null(Boss);
        Assert.DoesNotContain([.. PlayerStatus.Unit.SelectedBombKeys, PlayerStatus.Unit.SelectedBombKey!],
            bomb => bomb.name is "BossGun" or "WingGun");
        Assert.Empty(PlayerStatus.Unit.ExplosionBlockers);
        var movement = Unit.GetService<IBlastrixMovementController>();
        Assert.False(movement.IsMovementFrozen);
        Assert.Same(movement.DefaultModule, movement.ActiveModule);
        Assert.Equal(EnCameraDataset.ActivePriority, Objects.FindAll<CameraRig>().Single().ActiveCamera!.Priority);
        Assert.DoesNotContain(Objects.FindAll<MNF_InGamePanel>().Single().GetComponent<IActor>()!
            .GetDataSet<DS_InGamePanel>().MinimizeRequests,
            request => request.IsMinimized);
        Assert.False(DS_StoryFlowGlobal.GlobalSingle.IsFallingToRazivodCave);
    }

    protected void FightAndCheckPace(float least, float most)
    {
        var start = Clock.Now;
        Play("timeout 200\nfight-boss");
        Assert.InRange(Clock.Now - start, least, most);
    }

    /// <summary>Runs the scripted player, with a boss that is defeated by a few shots.</summary>
    protected void AutoplayUntil(Func<bool> condition)
    {
        var player = new ScriptedPlayer();
        for (var end = Clock.RealNow + 90; !condition(); game.Frames())
        {
            Assert.True(Clock.RealNow < end, $"The player is stuck at {PlayerStatus.Position}.");
            if (Boss is { } boss && Health(boss).Current > 50) Health(boss).Current = 50;
            player.Tick();
        }
        player.Hands.Steer(default);
    }

    protected void KillBoss()
    {
        Await(() => Boss is not null);
        Boss!.Damage(Unit, Unit, Assets.Find<SceneObject>("Damage")!, 10000);
    }
}

public class GolemTests : BossChapter
{
    const string Arrive = "map Dozidirer -4 -362\n";

    [Fact]
    public void Standing_still_loses_and_the_lent_gun_wins()
    {
        Begin("story 2\npower 330\n" + Arrive);
        Await(() => !PlayerStatus.IsInRun, 90);
        Await(() => PlayerStatus.IsAtBase);
        Play(Arrive);
        Await(() => Boss is not null);
        var coins = PlayerStatus.Coins;
        FightAndCheckPace(35, 90);
        Assert.Equal(coins + 5000, PlayerStatus.Coins);

        Play("wait 7");
        var thrown = Objects.FindAll<Actor_CollectableItem>().FindAll(item => item.name.StartsWith("ThrownCoin"));
        Assert.NotEmpty(thrown);
        foreach (var coin in thrown) coin.Collect(null);
        Assert.Equal(coins + 5000, PlayerStatus.Coins);
    }

    [Fact]
    public void The_scripted_player_finds_its_way_through()
    {
        Begin("story 2\npower 330\nmap Dozidirer -18 -358");
        AutoplayUntil(() => PlayerStatus.Depth > 372);
    }

    [Fact]
    public void The_golem_takes_more_damage_after_a_smash_and_creates_spikes_at_half_health()
    {
        Begin("story 2\n" + Arrive + "boss-attack GolemSmashAbility");
        // Or shots seem too weak for the golem.
        Assert.True(PlayerStatusInfoModificationZone.IsUpgradeNeededVisualBlocked(BRIXPlayerHelper_Blastrix.Depth));
        var health = Health(Boss!);
        Assert.Equal((10, 0), (Hit(), Spikes()));
        Play("wait 1.8");
        Assert.Equal((30, 0), (Hit(), Spikes()));
        Play("boss-health 0.5\nboss-attack GolemSmashAbility\nwait 1.8");
        Assert.Equal(4, Spikes());

        float Hit()
        {
            var before = health.Current;
            Boss!.Damage(Unit, Unit, Assets.Find<SceneObject>("IceBreakerDamage")!, 10);
            return before - health.Current;
        }

        static int Spikes() =>
            Objects.FindAll<BoxCollider>().Count(mark => mark.sceneObject.IsActive && mark.name.StartsWith("IceSpikeMark"));
    }

    [Fact]
    public void A_shot_wakes_it_and_those_during_its_roar_are_blocked()
    {
        Begin("story 2\nmap Dozidirer -9 -362\nwait 1");
        var golem = Objects.FindAll<Actor>().Single(actor => actor.name == "Golem(Clone)");
        Shoot();
        Assert.True(golem.IsRunning);
        var health = Health(golem).Current;
        Shoot();
        Assert.Equal(health, Health(golem).Current);
        var word = Assert.Single(Objects.FindAll<FloatingText>());
        Assert.InRange((word.transform.Position - golem.transform.Position).Length(), 0, 5);
        Await(() => Boss is not null);
        Shoot();
        Assert.Equal(health - 10, Health(golem).Current);

        void Shoot()
        {
            golem.Damage(Unit, Unit, Assets.Find<SceneObject>("Damage")!, 10);
            game.Seconds(0.2f);
        }
    }

    [Fact]
    public void The_bar_follows_the_first_living_boss_and_points_at_it_off_screen()
    {
        Begin("story 2\nmap Dozidirer 20 -362\nwait 1");
        var (left, right) = (Wake("Razivod", 0), Wake("Golem", 20));
        Assert.Equal(("Razivod", true), Shown());
        left.StopIfNot();
        game.Frames(2);
        Assert.Equal(("Ice Golem", false), Shown());
        right.StopIfNot();
        Assert.False(Objects.FindAll<Actor_BossHealthBar>().Single().IsActive);

        IActor Wake(string name, float x)
        {
            var boss = Objects.Clone(Assets.Find<SceneObject>(name)!, new(x, -365.8f, 0), System.Numerics.Quaternion.Identity)
                .GetComponent<IActor>()!;
            boss.InitializeIfNot();
            boss.BeginIfNot();
            Await(() => ActorUtility.GetGlobalList("AliveBoss")!.Contains(boss));
            return boss;
        }

        static (string Name, bool PointsLeft) Shown()
        {
            var look = Objects.FindAll<Actor_BossHealthBar>().Single().transform.Find("Look")!;
            return (look.Find("Name")!.GetComponent<Label>()!.Text, look.Find("Arrows/Left")!.sceneObject.ActiveSelf);
        }
    }

    [Theory]
    [InlineData("home")]
    [InlineData("die")]
    [InlineData("quit")]
    public void Cut_short_at_each_step_it_goes_on_from_there_and_pays_once(string how)
    {
        Begin("story 2\n" + Arrive + "boss-attack GolemSlamAbility\nwait 1.9");
        Interrupt();
        Play(Arrive);
        KillBoss();
        if (how == "quit") Play("wait 0.3"); // during the death clip
        else Await(() => Objects.FindAll<ItemBlast_Fountain>().Exists(fountain => fountain.IsBlasting));
        Interrupt();

        Play("map Dozidirer -2 -362\nwait 3");
        Assert.Null(Boss);
        Assert.InRange(PlayerStatus.Depth, 365, 366);
        var prize = Objects.FindAll<Actor_CollectableItem>().Single(item => item.name == "Reward");
        Play("put 0 -365.5 0");
        Await(() => prize.IsCollected);
        Assert.Contains(prize.GivenItems, pack => pack.Count > 0);
        if (how == "quit") Interrupt();
        else Await(() => PlayerStatus.Depth > 370);

        Play("map Dozidirer 0 -362");
        Await(() => PlayerStatus.Depth > 370, 3);

        void Interrupt()
        {
            Leave(how);
            Play("map Dozidirer 0 -20\nwait 1.5");
            AssertNothingIsLeftOver();
        }
    }
}

public class RazivodTests : BossChapter
{
    const string Jump = "map FirstMap 0 -712\n", Land = "map FirstMap -3 -783\n";

    static bool IsDefeated => Item("DefeatRazivod").GetDataSet<DS_MissionItem>().IsCompleted;
    static bool HasLastPlatform => KnownPlatform.All.Any(platform => platform.Position.Y < -800);
    static bool IsStoryOpen => GlobalServices.GetService<IMissionsController>().IsMissionSectionUnlocked(Item("RazivodStory"));

    [Fact]
    public void If_he_dies_during_a_volley_his_arm_no_longer_aims_at_the_unit()
    {
        Begin("story 4\ncomplete FindWings\n" + Land);
        Await(() => Boss is not null);
        Play("timeout 60\nput -8 -783\nboss-attack RazivodVolleyAbility\nwait 1");
        var aim = Boss!.sceneObject.GetComponentInChildren<AimControl>()!;
        Assert.Equal("AimTarget", aim.Target!.name);
        KillBoss();
        game.Frames(3);
        Assert.Null(aim.Target);
    }

    /// <summary>The recoil of a gun that is fired from above lifts the unit.</summary>
    [Fact]
    public void The_unit_cannot_leave_the_hall_upwards_and_stops_firing_when_the_boss_dies()
    {
        Begin("story 4\ncomplete FindWings\n" + Land + "read\nwait 6\ndown W\ndown Space");
        for (var second = 0; second < 8; second++)
        {
            Play("repair\nwait 1");
            Assert.InRange(PlayerStatus.Depth, 771, 786);
        }
        KillBoss();
        Play("wait 1.5");
        Assert.False(PlayerStatus.Unit.ActiveUsableInstance.IsAlive());
    }

    [Fact]
    public void The_chapter_from_the_first_fall_to_the_nuke()
    {
        Begin("story 3\npower 580\n" + Jump);
        Await(() => IsStoryOpen);
        Assert.InRange(PlayerStatus.Depth, 785, 786);
        Assert.InRange(Health(Unit).Current, 1, 60);
        Assert.Null(Boss);
        Await(() => DS_DialogueSystem.GlobalSingle.ActiveDialogue is null && OnScreen.Find("GoHome").Any());
        Leave("home");

        Play("complete FindWings\n" + Jump);
        Await(() => Boss is not null);
        Await(() => !PlayerStatus.IsInRun, 120); // not moving
        Await(() => PlayerStatus.IsAtBase);
        Assert.False(IsDefeated);
        Assert.False(HasLastPlatform);

        Play(Jump);
        Await(() => Boss is not null);
        FightAndCheckPace(80, 160);
        Await(() => PlayerStatus.Unit.SelectedBombKey == PlayerStatus.Unit.DefaultBomb && IsDefeated);
        Play("put 0 -785 0");
        Await(() => Item("NuclearBomb").GetDataSet<DS_LockedItem>().IsUnlocked);
        Await(() => PlayerStatus.Depth > 792);
        Assert.True(HasLastPlatform);
        Play("wait 1.5");
        AssertNothingIsLeftOver();
    }

    [Fact]
    public void The_dialogue_ends_when_the_unit_leaves_the_chamber()
    {
        Begin("story 3\n" + Land);
        Play("until DialoguePanel/Bubble\nput 0 -820 0\nwait 1");
        Assert.Null(DS_DialogueSystem.GlobalSingle.ActiveDialogue);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_scripted_player_is_turned_away_then_wins_and_a_later_fall_opens_the_wings()
    {
        Begin("story 3\npower 580\n" + Jump);
        AutoplayUntil(() => !PlayerStatus.IsInRun);
        Assert.True(IsStoryOpen);
        Await(() => PlayerStatus.IsAtBase);
        Play("complete FindWings\n" + Jump);
        AutoplayUntil(() => PlayerStatus.Depth > 792);
        Await(() => OnScreen.Find("GoHome").Any(button => OnScreen.ObstacleToPressing(button) is null));

        Leave("home");
        Play(Jump);
        Await(() => Unit.GetService<IAbilityUserService>().IsAbilityActive(Item("WingsAbility")));
        Assert.Null(Boss);
    }

    [Theory]
    [InlineData("home")]
    [InlineData("die")]
    [InlineData("quit")]
    public void Cut_short_at_each_step_it_can_still_be_finished_and_the_boss_stays_dead(string how)
    {
        Begin("story 4\ncomplete FindWings\n" + Jump);
        Await(() => DS_StoryFlowGlobal.GlobalSingle.RazivodFallPercentage > 0.2f);
        Interrupt();

        Play(Land);
        Await(() => Objects.FindAll<TimelineFootstepActions>().Count > 0);
        Interrupt();

        Play(Land);
        Await(() => Boss is not null);
        Unit.TryAddEffect(Boss, Boss!, Assets.Find<SceneObject>("Grounded")!, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
        Assert.Equal(PlayerStatus.Unit.DefaultBomb, PlayerStatus.Unit.SelectedBombKey);
        Play("wait 2.1");
        Assert.Equal(Item("WingGun"), PlayerStatus.Unit.SelectedBombKey);
        Unit.TryAddEffect(Boss, Boss!, Assets.Find<SceneObject>("Grounded")!, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
        Interrupt();

        Play(Land);
        KillBoss();
        Play("wait 0.5");
        Interrupt();

        Assert.True(IsDefeated);
        Play("map FirstMap 0 -783");
        Await(() => Item("NuclearBomb").GetDataSet<DS_LockedItem>().IsUnlocked, 5);
        Assert.Null(Boss);

        void Interrupt()
        {
            Leave(how);
            Play("map FirstMap 0 -20\nwait 1.5");
            AssertNothingIsLeftOver();
        }
    }
}
