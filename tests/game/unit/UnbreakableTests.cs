/*
 * Plays scripted runs in the real mine to check how bombs and automatic fire behave at things that
 * do not break: platforms, bedrock, the sides of the map and rock too hard for the current Power.
 * A typical test starts a run, sets Power and position through Play commands, switches automatic
 * fire on with the F key and holds a direction. It then compares the number of bombs left and the
 * notices shown. The hard rock begins at UpgradeRequiredDepth, a positive depth, so heights in the
 * scripts are its negative.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Blasts objects in the real mine that no bomb can break.</summary>
public class UnbreakableTests : GameStart
{
    static int Bombs => Count("DefaultBomb");

    [Fact]
    public void The_first_blast_at_a_platform_says_that_it_holds_and_the_auto_mode_waits_until_the_player_steers_elsewhere()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 240\nput 4 -88 0\nwait 1\ntap Space\nuntil \"Dig beside it\"\nuntil gone \"Dig beside it\"");

        // The explosion of a jump has no target.
        Play("unlock JumpAbility\npush AbilityUnlockedPanel/Great\nwait 1\ntap Digit1\nwait 0.5");
        Assert.Empty(OnScreen.FindShowing("\"Dig beside it\""));

        Play("put 4 -88 0\nwait 1\ntap F\ntap F\ndown S\nwait 1.5");
        var left = Bombs;
        // Waiting for Held alone would not do: the count must also stay the same over these
        // seconds.
        Play("wait 3\nuntil BombButton/Held");
        Assert.Equal(left, Bombs);

        // The new direction is pressed before the old one is released, so the unit is steered
        // without a gap.
        Play("down D\nup S\nwait 3\nuntil gone BombButton/Held\nup D");
        Assert.True(Bombs < left);
    }

    [Fact]
    public void Automatic_fire_stops_where_no_blast_gets_any_further_and_continues_beyond()
    {
        Start();
        // Each case is a place, a direction to hold and the text that must appear there. Failures
        // are collected in a list, so one run reports all the places that go wrong.
        Play("state Release\nstory 6\nnolevels\nskin LavaSkin\npower 970\ncomplete PassLavaGate\nmap FirstMap\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        (string Place, float X, float Y, char Key, string Shown)[] cases =
        [
            ("the side of the map", 23.5f, -830, 'D', "This world is no wider"),
            ("bedrock beside the gate's grate", 9, -838.5f, 'S', "No bomb breaks it"),
            ("a slab with a narrow tunnel", 15, -857.5f, 'S', "Blast it from above or the side:"),
            ("the steel ceiling of a room", 5.5f, -106, 'S', "The platform holds"),
            ("hard rock below", 15, -920, 'S', "AUTO"),
            ("hard rock beside", 15, -920, 'D', "Only a scratch"),
        ];
        var wrong = new List<string>();
        foreach (var (place, x, y, key, shown) in cases)
        {
            Play($"own DefaultBomb 40\nput {x} {y}\nwait 0.5");
            // Makes the narrow tunnel for the slab case, from just below its position at 857.5.
            // The radius of 0.2 leaves it too thin for the unit.
            DigShaft(15, 858, 864, 0.2f);
            Play($"wait 1\ndown {key}\nuntil \"{shown}\"\nuntil BombButton/Held");
            var left = Bombs;
            Play("wait 5");
            // Two things can fail here: bombs are still spent while the fire is held, or more than
            // 6 of the 40 were used before it stopped.
            if (Bombs != left || left < 34) wrong.Add($"{place}: {left}, then {Bombs} of 40 bombs are left");
            // The key stays down during the move, so the fire has to resume by itself at the new
            // place.
            Play($"put -10 -815\nwait 2\nup {key}");
            if (Bombs >= left) wrong.Add($"{place}: does not continue");
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    [Theory]
    [InlineData(440, 593, 455)] // a platform below a chamber, where the sign at the beginning of hard rock is right
    [InlineData(480, 635, 505)] // deeper in the hard rock
    public void Hard_rock_asks_for_a_Power_that_breaks_it_and_not_for_more(float power, float depth, int required)
    {
        Start();
        Play("state Release\nmap FirstMap");
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        Assert.Equal(required, DS_PlayerLogic.GetRequiredPower(depth, unit.DefaultBomb, unit, power));
        // The two calculations must agree: with the required Power, the line of hard rock has to
        // lie at or below the given depth. In the first case 455 must reach 593, though 440 does
        // not suffice.
        Assert.True(DS_PlayerLogic.GetHardDepth(unit.DefaultBomb, unit, required) >= depth);
    }

    [Fact]
    public void In_hard_rock_automatic_fire_only_spends_bombs_on_enemies_that_they_reach()
    {
        StartFromAct(4);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var misses = 0;
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) =>
        {
            var enemies = new QueryFilter(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Enemy), WithTriggers: true);
            // Counts blasts that do damage but have no enemy within their enemy radius. Blasts
            // without damage are ignored.
            if (blast.Damage > 0 && Physics.OverlapCircle(blast.Position.XY(), blast.EnemyRadius, enemies) is null) misses++;
        });
        foreach (var place in new[] { "-0.9", "0.9", "-1.6 1", "1.6 1" })
        {
            Play($"own DefaultBomb 99\nput 3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 6} 1.6\nwait 0.5\nenemy Chaser {place}\ndown S");
            // Reset here, because blasts set off while the place was prepared must not count.
            misses = 0;
            // Gives 8 seconds in 16 parts with a repair before each, so that the enemies do not
            // end the run early.
            for (var i = 0; i < 16; i++) Play("repair\nwait 0.5");
            Play("up S");
            Assert.True(misses <= 3, $"{misses} bombs have hit nothing.");
        }
    }

    [Fact]
    public void In_a_corner_of_hard_rock_automatic_fire_tries_each_direction_only_once()
    {
        StartFromAct(6);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        Play($"own DefaultBomb 40\nput 3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 4} 0.7\nrepair\nwait 0.5\ndown S\nwait 2");
        for (var turns = 0; turns < 5; turns++) Play("repair\nup S\ndown A\nwait 0.75\nup A\ndown S\nwait 0.75");
        // Five changes between down and left may cost two bombs at most, one for each direction. A
        // fire that forgot the directions it had tried would spend more with each turn.
        Assert.InRange(Bombs, 38, 39);
    }

    [Fact]
    public void Automatic_fire_does_not_go_on_while_the_unit_only_moves_up_and_down_at_a_wall()
    {
        StartFromAct(6);
        Play("push Dig\nstate Release\nnolevels\nnofinds\npower 1040\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        (string Place, string Put, char Key)[] cases =
        [
            ("a block that needs a special bomb", "16.9 -897.6 0.9", 'D'),
            ("a brick wall", "6 -581.3 0", 'D'),
            ("a gun on a brick wall", "-4 -581.3 0", 'A'),
        ];
        var wrong = new List<string>();
        foreach (var (place, put, key) in cases)
        {
            Play($"put {put}\nrepair\nown DefaultBomb 40\nwait 0.5\ndown {key}\nwait 4\nrepair\nwait 4\nup {key}");
            // Accepts 36 to 39 bombs. All 40 left would mean that the wall was never tried, and
            // fewer than 36 that the unit's movement kept setting the fire off.
            if (Bombs is < 36 or 40) wrong.Add($"{place}: {Bombs} of 40 bombs are left");
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    [Fact]
    public void Special_bombs_dig_down_to_the_line_that_the_sign_shows_for_them()
    {
        StartFromAct(3);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1");
        var wrong = new List<string>();
        // The notice about a scratch is what hard rock answers to a weak blast, so any such text
        // means that a bomb fell short of the line shown for it.
        EventRegistry<string>.Register("ShowTextNotice", (_, text) => { if (text.Contains("scratch")) wrong.Add(text); });
        foreach (var bomb in (string[])["TripleExplosion", "TrinityBlast", "Dualburst", "SuperNova", "HookBomb", "SmartBugs",
            "LaserTurret"])
        {
            Play($"regrow\nbomb {bomb}\nwait 0.5");
            // Read again for each bomb after it is chosen, because the line depends on the
            // selected bomb. The unit is then put 2.5 above it.
            var line = DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
            Play($"put 3 {2.5f - line} 0.8\nwait 6.5\ntap Space\ncalm");
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    [Fact]
    public void In_a_hole_in_hard_rock_automatic_fire_defends_the_unit_against_enemies_above()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 20\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var line = -DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
        // Three openings of shrinking size form the hole: a chamber above the line, a neck and a
        // pocket below it, where the unit ends up. Waiting for Held makes sure that the rock no
        // longer draws any fire before the enemies arrive.
        Play($"put 5 {line + 1.5f} 2\nput 3.4 {line + 0.2f} 1.2\nput 5 {line - 0.6f} 0.75\nwait 0.5\ndown S\nuntil BombButton/Held");
        Play("enemy Skeleton -1.6 1.2\nenemy Skeleton -1.6 1.5\nwait 8");
        Assert.DoesNotContain(Objects.FindAll<Actor>(), actor => actor.name.StartsWith("Skeleton") && actor.IsRunning);
    }

    [Fact]
    public void In_an_open_tunnel_through_hard_rock_automatic_fire_waits_for_its_end()
    {
        StartFromAct(3);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var y = -DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 6;
        // Opens a tunnel 6 below the line. The centres are half a unit apart with a radius of 1,
        // so the openings overlap and leave no walls between them.
        for (var x = -4f; x < 9; x += 0.5f) Play($"put {x} {y} 1");
        Play($"put 2 {y} 0\nown DefaultBomb 40\nwait 0.5");
        Play("down D");
        // Turning back and forth inside the tunnel is open space each time, so it must not cost a
        // bomb. The last turn leaves D held, and the unit then runs to the end and tries the rock
        // there just once.
        for (var turns = 0; turns < 4; turns++) Play("wait 0.8\nup D\ndown A\nwait 0.8\nup A\ndown D");
        Assert.Equal(40, Bombs);
        Play("wait 4");
        Assert.Equal(39, Bombs);

        // While it waits, it still says what it runs into.
        var notices = new List<string>();
        EventRegistry<HoldNotice>.Register("BlastHeld", (_, notice) => notices.Add(notice.Advice));
        Play($"put 22.7 {y} 1\nput 23.6 {y} 1\nwait 1");
        // Compared before the second handler is registered, so the list holds only the advice of
        // held blasts at this point.
        Assert.Equal(["This world is no wider"], notices);

        // No Power would help there.
        EventRegistry<string>.Register("ShowTextNotice", (_, text) => notices.Add(text));
        Play("up D\nwait 6\ndown D\nwait 0.2\ntap Space\nwait 1");
        Assert.DoesNotContain(notices, notice => notice.Contains("scratch"));
    }

    [Fact]
    public void In_hard_rock_automatic_fire_does_not_save_bombs_that_have_become_free()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 20\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var blasts = 0;
        // Counts the bombs used and not those in stock, since a free bomb leaves the stock
        // unchanged.
        BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.onBlastrixUsedUsableItem += _ => blasts++;
        Play($"put 3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 2} 0.8\nwait 0.5\ndown S\nuntil BombButton/Held\nwait 2");
        Assert.Equal(1, blasts);

        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBoostContainer>()
            .AddBoostInstance(new() { BoostKey = Assets.Find<GenericKey>("FreeDefaultBomb")! });
        Play("wait 4\nuntil gone BombButton/Held");
        // One blast was made before the boost. A count of 5 or more shows that the fire went on
        // despite the hard rock, and the upper limit that it kept its normal pace.
        Assert.InRange(blasts, 5, 10);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void After_a_long_fall_the_unit_breaks_through_a_ledge_of_ice_without_bombs(bool isAuto)
    {
        Start();
        Play("state Release\nstory 2\nmap Dozidirer 1 -48\nnolevels\nnofinds\npower 240\nwait 0.5" + (isAuto ? "\ntap F\ntap F" : ""));
        DigShaft(1, 42, 53, 1.2f);
        Play("put 1 -9\nwait 0.5");
        // This shaft meets the first one between 42 and 43, which gives the unit one long fall
        // from depth 9.
        DigShaft(1, 9, 43, 1.2f);
        Play("put 1 -9 0\nown DefaultBomb 40\ndown S\nwait 0.5");
        // The deepest blast of the first shaft is centred at 52.8 and reaches 54 with its radius
        // of 1.2. A depth beyond 55 therefore means that the unit has broken through what lies
        // below.
        Assert.True(game.Until(() => PlayerStatus.Depth > 55, 10), $"It only gets to {PlayerStatus.Position}.");
        Play("wait 2.5");
        Assert.True(PlayerStatus.Depth > 57, $"It hangs at {PlayerStatus.Depth}.");
        Assert.True(Bombs >= 38, $"{Bombs} of 40 bombs are left.");
    }

    /// <summary>
    /// Clears a vertical shaft by raising explosion requests directly, which uses none of the
    /// player's bombs. The centres are one radius apart, so neighbouring blasts overlap, and the
    /// last one can reach below bottom by up to a radius. The radius is also the step of the loop
    /// and must be above zero; when top is not less than bottom, nothing is dug.
    /// </summary>
    static void DigShaft(float x, float top, float bottom, float radius)
    {
        for (var depth = top; depth < bottom; depth += radius)
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(new(x, -depth, 0), radius, 0, Color.White, 0, null, 0,
                requestingActor: BRIXPlayerHelper_Blastrix.BlastrixActor, damageBlueprint: Assets.Find<SceneObject>("HeavyDamage"),
                damage: 0));
    }

    /// <summary>
    /// A comma separates the directions tried one after another, and a space joins keys that are
    /// held together: "S D" steers diagonally.
    /// </summary>
    [Theory]
    [InlineData(6, 2.5f, "S,S D,D,W D,W A,S A")]
    [InlineData(3, 6.5f, "S D,W D")]
    [InlineData(3, 2, "S")]
    public void In_hard_rock_the_first_blast_says_why_it_was_the_last_automatic_one(int act, float belowLine, string directions)
    {
        StartFromAct(act);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var notices = 0;
        EventRegistry<string>.Register("ShowTextNotice", (_, text) => notices += text.Contains("Only a scratch") ? 1 : 0);
        var results = new List<(string Keys, int Bombs, int Notices)>();
        foreach (var keys in directions.Split(','))
        {
            Play($"own DefaultBomb 60\nput -3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - belowLine} 0.9\nrepair\nwait 2.5");
            // Cleared after the wait, so that a late notice from the previous direction is not
            // counted for this one.
            notices = 0;
            foreach (var key in keys.Split(' ')) Play($"down {key}");
            Play("wait 3.5");
            results.Add((keys, 60 - Bombs, notices));
            foreach (var key in keys.Split(' ')) Play($"up {key}");
        }
        // Exactly one bomb and one notice are expected. The keys are part of the compared value so
        // that a failure names its direction.
        Assert.All(results, result => Assert.Equal((result.Keys, 1, 1), result));
    }

    [Fact]
    public void Automatic_fire_that_waits_at_bedrock_resumes_when_the_unit_slides_to_its_corner()
    {
        StartFromAct(4);
        Play("push Dig\nstate Release\nnolevels\nmap Dozidirer\nnofinds\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        Play("put -7.4 -306.5 0.5\nwait 0.5\ndown W\nuntil \"No bomb breaks it\"\nuntil BombButton/Held");
        var left = Bombs;
        Play("wait 1");
        Assert.Equal(left, Bombs);
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        // Moves the unit 1.1 to the side at the same height while W is still held.
        Play($"put -6.3 {unit.MovementTransform.Position.Y} 0.5\nwait 0.1"); // too near to count as another place
        Assert.False(unit.GetDataSet<DS_PlayerBlastrix>().IsAutoFireHeld);
    }

    [Theory]
    [InlineData("down D")]
    [InlineData("down D\ndown W")]
    public void Automatic_fire_saves_its_bombs_while_the_unit_drives_through_an_old_tunnel(string steer)
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 240");
        for (var x = 4f; x < 12; x += 0.5f) Play($"put {x} -30 1");
        Play($"put 4 -30 0\nwait 1\nown DefaultBomb 40\ntap F\ntap F\n{steer}");
        // The tunnel reaches to about 12.5, so up to 8 there is nothing near to blast. Checking
        // every 0.1 seconds shows where the first wasted bomb would fall.
        while (BRIXPlayerHelper_Blastrix.MovementTransform.Position.X < 8)
        {
            Play("wait 0.1");
            Assert.Equal(40, Bombs);
        }
        Play("wait 2.5");
        Assert.True(Bombs < 40);
    }

    [Fact]
    public void Automatic_fire_saves_its_bombs_while_the_unit_falls_down_an_old_shaft()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 240\nput 12 -9\nwait 0.5");
        DigShaft(12, 9, 41, 1);
        Play("put 12 -9 0\nown DefaultBomb 40\ntap F\ntap F\ndown S");
        // The shaft goes down to 41, so at 34 its floor is still some way off and no bomb should
        // have been used. After that the fire must start again.
        while (PlayerStatus.Depth < 34)
        {
            Play("wait 0.1");
            Assert.True(Bombs == 40, $"at {PlayerStatus.Depth}");
        }
        Play("wait 2");
        Assert.True(Bombs < 40);
    }

    [Fact]
    public void In_the_open_air_automatic_fire_saves_its_bombs_and_after_some_blasts_upwards_a_notice_says_how_to_climb()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 40\nput 0 -42 6\nwait 2\nown DefaultBomb 40\ntap F\ntap F\ndown W\nwait 4\nup W");
        Assert.Equal(40, Bombs);
        // The fire is now by hand. Two blasts into the air must not bring the notice, and the
        // third one must.
        Play("tap F\ndown W\nwait 0.3\ntap Space\nwait 0.7\ntap Space\nwait 0.7");
        Assert.Empty(OnScreen.Find("\"There's only air above.\""));
        Play("tap Space\nuntil \"There's only air above.\"");
    }

    [Theory]
    [InlineData(0.4f)]
    [InlineData(1.9f)]
    public void Beside_hard_rock_automatic_fire_waits_until_the_unit_has_climbed_out_of_it(float depth)
    {
        StartFromAct(6);
        Play("push Dig\nstate Release\nnolevels\nnofinds\npower 1225\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var line = DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
        Play($"own DefaultBomb 100\nput 3 {-line - depth} 0.5\nrepair\nwait 0.5\ndown D\nwait 4");
        // Allows two bombs at the most for trying the rock. The bound below needs at least four
        // used in all, so it fails unless the fire starts again above the line, with D still held.
        Assert.True(Bombs > 97);
        Play($"put 3 {2 - line}\nrepair\nwait 4");
        Assert.True(Bombs < 97);
    }

    [Fact]
    public void In_hard_rock_a_new_touch_costs_no_more_bombs_until_the_player_chooses_the_mode_again()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 20\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        Play($"own DefaultBomb 40\nput 3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 2} 0.8\nwait 0.5\ndown S\nwait 3\nup S");
        var left = Bombs;
        Assert.InRange(left, 38, 39);
        // Releasing and pressing again after a pause brings the explanation back but must not cost
        // another bomb.
        Play("wait 6\ndown S\nuntil \"This rock takes Power\"\nwait 3\nup S");
        Assert.Equal(left, Bombs);
        // Goes through the modes with F until automatic fire is chosen anew. That choice is what
        // permits new attempts at the same rock.
        Play("tap F\nwait 0.5\ntap F\nwait 0.5\ntap F\nwait 0.5\ndown S\nwait 3\nup S");
        Assert.True(Bombs < left);
    }

    [Fact]
    public void At_the_top_of_hard_rock_automatic_fire_continues_as_soon_as_the_player_steers_slightly_upwards()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 20\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        var line = DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
        Play($"own DefaultBomb 60\nput 3 {-line - 0.6f} 0.6\nwait 0.5\npress 2000 1300\nwait 2 frames\nmove 2400 1300 0.1\nwait 4");
        var left = Bombs;
        Assert.True(left > 57);
        // Seen from the press at 2000, 1300 the finger is now 380 across and 120 up, about 18
        // degrees above level. Even this slight angle has to be enough to go on.
        Play("move 2380 1420 0.1\nwait 3");
        Assert.True(Bombs < left - 2);
    }

    [Fact]
    public void Each_special_bomb_that_is_wasted_on_hard_rock_says_so_at_once_but_not_one_that_only_ends_there()
    {
        StartFromAct(6);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nwait 1");
        var notices = new List<string>();
        EventRegistry<string>.Register("ShowTextNotice", (_, text) => notices.Add(text));
        var line = DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
        // Fires one bomb to the right at the given depth, waits until it is finished and tells
        // whether a notice named this bomb and called the result only a scratch. The list is
        // cleared after the cooldown, so texts from earlier bombs cannot count.
        bool SaysItScratches(ItemKeyProvider bomb, float depth)
        {
            Play($"repair\ncharge 100\nput 2 {-depth} 0.9\nrepair\nwait 0.6");
            BombPlayCommands.Select(bomb);
            Assert.True(game.Until(() => PlayerStatus.Unit.RemainingCooldown <= 0));
            notices.Clear();
            Play("down D\nwait 0.1\ntap Space\nwait 0.1\nup D\nwait 1\nrepair");
            // These charges wait for a signal, which is given here for each of them. Otherwise the
            // loop below would wait its full 20 seconds for bombs that never end.
            if (bomb.name == "C4Planter") BombPlayCommands.LiveBombs.ForEach(charge => EventRegistry.Raise(charge, "ExplodeBomb"));
            for (var waited = 0; waited < 40 && BombPlayCommands.LiveBombs.Count > 0; waited++) Play("wait 0.5\nrepair");
            return notices.Exists(notice => notice.StartsWith(bomb.GetItemName()) && notice.Contains("only a scratch"));
        }

        var bombs = DS_PlayerLogic.GlobalSingle.ArmoryItems.KeyDictionary.Values;
        // The charges of these two break any rock.
        Assert.Equal(["DemolitionDriller", "HorizontalDriller"],
            bombs.Where(bomb => !SaysItScratches(bomb, line + 20)).Select(bomb => bomb.name).Order());
        // Starts 12 above the line, so the driller does useful work first and only comes to its
        // end at the hard rock. That is not a waste and must not be reported as one.
        Assert.False(SaysItScratches(Item("ExplosiveDriller"), line - 12));
    }

    [Fact]
    public void A_saw_that_gets_stuck_in_hard_rock_says_why()
    {
        StartFromAct(5);
        Play("push Dig\nstate Release\nnolevels\nmap FirstMap 3 -20\nnofinds\nwait 1\nbomb Sawing\npower 190\nwait 0.5");
        var line = DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth;
        Play($"put 3 {1.5f - line} 0.9\nrepair\nwait 1");
        var start = PlayerStatus.Depth;
        Play("down S\ntap Space\nuntil \"Saw: only a scratch\"");
        // The line has to lie between the start, 1.5 above it, and the depth reached. This shows
        // that the saw cut through the softer rock and got stuck only beyond the line.
        Assert.InRange(line, start, PlayerStatus.Depth);
    }

    [Fact]
    public void After_the_last_special_bomb_automatic_fire_spends_no_basic_bomb_on_hard_rock()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 20\nwait 1\ntap F\ntap F\nuntil \"AUTO\"");
        Play($"put 3 {-DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - 2} 0.8\nbomb TripleExplosion\nown TripleExplosion 1");
        Play("own DefaultBomb 40\nwait 0.5\ndown S\ntap Space\nuntil \"AUTO rests. This rock takes Power\"\nwait 5\nuntil BombButton/Held");
        // The single special bomb is gone and the default bomb would be next, but the rock has
        // already proved too hard. The full 40 show that the fire did not try it again with the
        // weaker bomb.
        Assert.Equal(40, Bombs);
        Play("put 9 -10 0.8\nwait 3");
        Assert.True(Bombs < 40);
    }

    [Fact]
    public void Automatic_fire_does_not_stop_at_a_grate_that_lets_the_unit_pass()
    {
        Start();
        Play("state Release\nstory 6\nnolevels\nskin LavaSkin\npower 1000\ncomplete PassLavaGate\nmap FirstMap 4.5 -830\nnofinds\nwait 0.5\ntap F\ntap F\ndown S");
        // Gives the unit at most 40 steps of 0.2 seconds, 8 seconds in all, to fall from 830 past
        // 850. The notice is looked for in each step because it might be visible only briefly.
        for (var left = 40; left > 0 && PlayerStatus.Depth < 850; left--)
        {
            Play("wait 0.2");
            Assert.Empty(OnScreen.FindShowing("\"The grate holds.\""));
        }
        Assert.True(PlayerStatus.Depth > 850);
    }
}
