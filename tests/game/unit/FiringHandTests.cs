using Engine;

namespace Blastrix.Tests;

/// <summary>The real mouse and keys in a run must fire exactly when the player intends to.</summary>
public class FiringHandTests : GameStart
{
    const PlayerBlastrixExplodeInputState Off = PlayerBlastrixExplodeInputState.ExplosionDisabled,
        Manual = PlayerBlastrixExplodeInputState.ExplodeOnInputRelease, Auto = PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;

    const string Drag = "press 2000 1300\nwait 2 frames\nmove 1700 1300 0.2\n", Middle = "move 2010 1300 0.2\n";

    const string Steer = "down A\nwait 0.3\n";

    static readonly (string Hand, PlayerBlastrixExplodeInputState Mode, string Script, int Blasts)[] hands =
    [
        ("a click", Manual, "click 2000 1300", 1),
        ("a drag", Manual, Drag + "release", 1),
        ("a click on the coins", Manual, "click 300 2550", 0),
        ("a drag from the coins", Manual, "press 300 2550\nwait 2 frames\nmove 600 2450 0.2\nrelease", 1),
        ("a drag back to the middle", Manual, Drag + Middle + "release", 0),
        ("a drag with a right click", Manual, Drag + "click right 1700 1300\nwait 3 frames\nrelease", 1),
        ("a drag that the map cuts short", Manual,
            Drag + "tap M\nuntil CloseMap\nwait 0.4\nrelease\nwait 0.3\ntap Escape\nuntil OpenMap", 0),
        ("a drag that lasts into a dialogue", Manual, Drag + "say RobotPortrait Careful.\nwait 1.5\nrelease\nwait 0.5\ntap Enter\nwait 1.5", 0),
        ("a drag that another window cuts short", Manual, Drag + "focus off\nwait 0.2\nfocus on\nrelease", 0),
        ("keys that the map cuts short", Manual, "down A\nwait 0.3\ntap M\nuntil CloseMap\nwait 0.4\nup A\ntap Escape\nuntil OpenMap", 0),
        ("the fire key", Manual, "tap Space", 1),
        ("the fire key while steering", Manual, "down A\nwait 0.3\ntap Space\nwait 0.2\nup A", 1),
        ("a click while steering", Manual, Steer + "click 2000 1300\nwait 0.2\nup A", 1),
        ("a click on the coins while steering", Manual, Steer + "click 300 2550\nwait 0.2\nup A", 0),
        ("a click on the energy while steering", Manual, Steer + "click 2016 2520\nwait 0.2\nup A", 0),
        ("a click on the depth while steering", Manual, Steer + "click 3820 1500\nwait 0.2\nup A", 0),
        ("a click on a remark while steering", Manual,
            "remark RobotPortrait Nice.\nuntil RemarkBox/Bubble\nwait 0.5\n" + Steer
            + "click RemarkBox/Bubble\nwait 0.2\nup A\nuntil gone RemarkBox/Bubble", 0),
        ("a click on the badge of a required bomb while steering", Manual,
            "raise RequiredBombBadge Sawing\nwait 0.3\n" + Steer + "click RequiredBomb/Bubble/Icon\nwait 0.2\nup A\nwait 5", 0),
        ("a click on the coins that outlasts the steering keys", Manual,
            Steer + "press 300 2550\nwait 0.2\nup A\nwait 0.2\nrelease", 0),
        ("a double click on a dialogue while steering", Manual,
            Steer + "say RobotPortrait Careful.\nwait 1.5\nclick 2000 1300\nwait 0.2\nclick 2000 1300\nwait 0.5\nup A", 0),
        ("a drag, off", Off, Drag + "release", 0),
        ("the fire key, off", Off, "tap Space", 1),
        ("the fire key while steering, off", Off, "down A\nwait 0.3\ntap Space\nwait 0.2\nup A", 1),
        ("a right click, off", Off, Drag + "click right 1700 1300\nwait 3 frames\nrelease", 1),
        ("a short drag, auto", Auto, "press 2000 1300\nwait 0.2\nrelease", 0),
        ("a drag back to the middle, auto", Auto, Drag + Middle + "wait 3\nrelease", 0),
        ("the fire key, auto", Auto, "tap Space", 1),
        ("the fire key while steering, auto", Auto, "down A\nwait 2 frames\ntap Space\nwait 0.2\nup A", 1),
        ("the fire key held longer than the steering keys, auto", Auto, "down A\ndown Space\nwait 0.2\nup A\nwait 3\nup Space", 1),
    ];

    int _blasts;

    void BeginRun(string preparations)
    {
        Start();
        Play($"state Release\nwait 1\nnofinds\nnolevels\n{preparations}\nwait 0.5");
        CountBlasts();
    }

    void CountBlasts() => Unit.onBlastrixUsedUsableItem += _ => _blasts++;

    static DS_Blastrix Unit => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;

    static DS_PlayerBlastrix Player => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_PlayerBlastrix>();

    [Fact]
    public void Only_input_that_is_meant_to_fire_fires()
    {
        BeginRun("own DefaultBomb 99\nunlock MiniMapAbility\nput 0 -9");
        var wrong = new List<string>();
        foreach (var (hand, mode, script, expected) in hands)
        {
            Player.ExplodeInputState = mode;
            _blasts = 0;
            Play(script + "\nwait 1");
            if (_blasts != expected) wrong.Add($"{hand}: {_blasts} instead of {expected}");
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    [Fact]
    public void Who_steers_to_a_button_in_the_world_lets_go_of_the_mouse_to_click_it()
    {
        Start();
        Play("map FirstMap\nnofinds\nnolevels\ntap F\nput 0.6 -89 0\ngive FirstMapSection2\nput -1 -89 0\nwait 1");
        CountBlasts();
        Play("press 2000 1300\nwait 2 frames\nmove 1700 1300 0.2\nuntil RideUp\nrelease\nwait 0.1");
        Play("until RideUp\nclick 1500 1500\nwait 0.2\ndown A\nuntil gone RideUp\nup A\nclick 1500 1500\nwait 1");   // beside the button, and when it has just gone
        Assert.Equal(0, _blasts);
        Play(Drag + "release\nwait 1");
        Assert.Equal(1, _blasts);
    }

    [Fact]
    public void A_click_on_a_sign_in_the_rock_throws_no_bomb()
    {
        Start();
        Play("map FirstMap\nnofinds\nnolevels\ntap F\nput 8 -89\nwait 1");
        CountBlasts();
        Play("click GreatAmmonite/Pixels/Tag\nwait 1");
        Assert.Equal(0, _blasts);
        Play("click 700 700\nwait 1");
        Assert.Equal(1, _blasts);
    }

    [Fact]
    public void Letting_go_of_the_mouse_costs_no_special_bomb_and_says_how_to_set_it_off()
    {
        BeginRun("power 240\nput 0 -60\nwait 0.5\nbomb TripleExplosion");
        Play("click 2000 1300\nuntil \"Right-click to use the Triple Blast\"\nwait 1");
        Assert.Equal(0, _blasts);
        Play(Drag + "release\nwait 3");
        Assert.Equal(0, _blasts);
        Play("click right 2000 1300\nwait 3");
        Assert.Equal(1, _blasts);
    }

    [Fact]
    public void The_chosen_way_to_fire_stays_on_another_map_and_after_a_restart()
    {
        Start();
        Play("state Release\nwait 1\nnofinds\nnolevels\ntap F\ntap F\nwait 0.3");
        Quit();

        Start();
        SellAnyHaul();
        if (PlayerStatus.IsAtBase) Play("push Dig");
        Play("state Release\nwait 1");
        Assert.Equal(Auto, Player.ExplodeInputState);

        Play("tap F\nwait 0.3\nmap Dozidirer 0 -9\nwait 0.5");
        CountBlasts();
        Play(Drag + "release\nwait 1");
        Assert.Equal((Off, 0), (Player.ExplodeInputState, _blasts));
    }

    [Fact]
    public void The_held_fire_key_only_repeats_free_shots()
    {
        BeginRun("own DefaultBomb 99\nput 0 -9");
        Play("down Space\nwait 3\nup Space\nwait 1");
        Assert.Equal(1, _blasts);

        var gun = Item("WingGun");
        Unit.SelectedBombKeys.Add(gun);
        Unit.SelectedBombKey = gun;
        Play("wait 0.5\ndown Space\nwait 1\ndown A\nwait 2");
        Assert.InRange(_blasts, 3, 10);
        var whileSteering = _blasts;
        Play("up A\nwait 2\nup Space");
        Assert.True(_blasts > whileSteering);
    }

    [Fact]
    public void A_press_during_a_special_bomb_fires_after_it_or_says_that_it_takes_long_and_a_dialogue_stops_automatic_fire()
    {
        BeginRun("power 240\nput 0 -60\nwait 0.5\nbomb TripleExplosion");
        Play("tap Space\nwait 0.1\ntap Space\nwait 0.1\ntap Space\nwait 4");
        Assert.Equal(2, _blasts);

        Play("bomb LaserTurret\nwait 0.5\ntap Space\nwait 0.5\ntap Space\nuntil \"The Laser Turret is still busy\"");
        Assert.Equal(3, _blasts);

        Play("calm\nbomb DefaultBomb\nwait 0.5\ntap F\ntap F\ndown S\nwait 3\nsay RobotPortrait Oh.\nwait 1");
        var before = _blasts;
        Assert.True(before > 4);
        Play("wait 3");
        Assert.Equal(before, _blasts);
    }

    [Theory]
    [InlineData("press 2000 1300\nwait 2 frames\nmove 2000 900 0.2", "click right 2000 900", "release")]
    [InlineData("down S\nwait 0.3", "tap Space", "up S")]
    public void Who_steers_one_saw_to_its_end_can_start_the_next(string steer, string fire, string letGo)
    {
        BeginRun("power 240\nput 0 -60\nwait 0.5\nbomb Sawing\ngive Sawing 4");
        Play($"{steer}\n{fire}\nwait 1\ncalm\nwait 1");
        Assert.Equal(1, _blasts);
        Play($"{fire}\nwait 1\ncalm\nwait 1\n{letGo}\nwait 1");
        Assert.Equal(2, _blasts);
    }

    [Theory]
    [InlineData("down A", "up A")]
    [InlineData("press 2000 1300\nwait 2 frames\nmove 1600 1300 0.2", "release")]
    public void In_the_automatic_mode_the_light_saber_cuts_while_the_player_steers(string steer, string letGo)
    {
        BeginRun("power 240\nput 0 -60");
        Player.ExplodeInputState = Auto;
        Play("bomb LightSaber\nwait 0.5");
        Assert.Equal(Auto, Player.ExplodeInputState);
        Play($"{steer}\nwait 2");
        Assert.True(Unit.ActiveUsableInstance.IsAlive());
        Play($"{letGo}\nwait 2");
        Assert.False(Unit.ActiveUsableInstance.IsAlive());
    }

    [Theory]
    [InlineData(Off), InlineData(Manual), InlineData(Auto)]
    public void A_right_click_draws_the_light_saber_at_once_even_if_the_player_has_only_just_begun_to_steer(PlayerBlastrixExplodeInputState mode)
    {
        BeginRun("power 240\nput 0 -60\nbomb LightSaber");
        Player.ExplodeInputState = mode;
        Play("press 2000 1300\nwait 2 frames\nmove 1700 1300 0.1\nclick right 1700 1300\nwait 0.1");
        Assert.True(Unit.ActiveUsableInstance.IsAlive());
        Play("wait 1");
        Assert.Equal((true, 1), (Unit.ActiveUsableInstance.IsAlive(), _blasts));
        Play("release\nwait 0.2\npress 2000 1300\nwait 2 frames\nmove 1700 1300 0.1\nclick right 1700 1300\nwait 1.5");
        Assert.True(Unit.ActiveUsableInstance.IsAlive());
        Play("release\nwait 1");
        Assert.False(Unit.ActiveUsableInstance.IsAlive());
    }

    [Fact]
    public void After_the_last_special_bomb_the_automatic_mode_lights_the_light_saber_with_the_next_touch()
    {
        BeginRun("power 240\nput 0 -60");
        Unit.DefaultBombProvider = Item("LightSaberSupply");
        Play("own LightSaber 2\nbomb TripleExplosion\nown TripleExplosion 1\nwait 0.5");
        Player.ExplodeInputState = Auto;
        Player.InterruptAutoMode();
        Play("press 2000 1300\nwait 2 frames\nmove 1600 1300 0.2\nclick right 1600 1300\nwait 5");
        Assert.Equal((Auto, "LightSaber", 2), (Player.ExplodeInputState, Unit.SelectedBombKey!.name, Count("LightSaber")));
        Play("release\nwait 0.5\npress 2000 1300\nwait 2 frames\nmove 1600 1300 0.2\nwait 2");
        Assert.Equal(1, Count("LightSaber"));
    }

    [Fact]
    public void After_the_last_special_bomb_the_automatic_mode_goes_on_with_basic_ones()
    {
        BeginRun("power 60\nput 0 -20\nbomb TripleExplosion\nown TripleExplosion 1");
        Play("own DefaultBomb 40\nwait 0.5");
        Player.ExplodeInputState = Auto;
        Player.InterruptAutoMode();
        Play("press 2000 1300\nwait 2 frames\nmove 1600 1300 0.2\nclick right 1600 1300\nwait 6");
        Assert.InRange(Count("DefaultBomb"), 20, 37);
    }

    [Theory]
    [InlineData(0.2f, 0)]
    [InlineData(1.2f, 1)]
    public void One_more_click_on_a_panel_that_has_gone_fires_nothing(float later, int expected)
    {
        BeginRun("own DefaultBomb 99\nput 0 -9\ntap F\nwait 0.5\nsay RobotPortrait Careful.\nwait 1.5");
        Play($"click 2000 1300\nwait {later}\nclick 2000 1300\nwait 1");
        Assert.Equal(expected, _blasts);
    }
}
