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
        ("a drag from the coins", Manual, "press 300 2550\nwait 2 frames\nmove 600 2450 0.2\nrelease", 0),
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
        ("a click on the coins that outlasts the steering keys", Manual,
            Steer + "press 300 2550\nwait 0.2\nup A\nwait 0.2\nrelease", 0),
        ("a double click on a dialogue while steering", Manual,
            Steer + "say RobotPortrait Careful.\nwait 1.5\nclick 2000 1300\nwait 0.2\nclick 2000 1300\nwait 0.5\nup A", 0),
        ("a drag, off", Off, Drag + "release", 0),
        ("the fire key, off", Off, "tap Space", 1),
        ("the fire key while steering, off", Off, "down A\nwait 0.3\ntap Space\nwait 0.2\nup A", 1),
        ("a right click, off", Off, Drag + "click right 1700 1300\nwait 3 frames\nrelease", 1),
        ("a short drag, auto", Auto, "press 2000 1300\nwait 0.2\nrelease", 0),
        ("a drag back to the middle, auto", Auto, Drag + Middle + "wait 2\nrelease", 5),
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
    public void A_panel_stops_automatic_fire_and_another_map_begins_with_the_manual_mode()
    {
        BeginRun("own DefaultBomb 99\nput 0 -9");
        Player.ExplodeInputState = Auto;
        Play("down A\nwait 3\nsay RobotPortrait Oh.\nwait 1");
        var before = _blasts;
        Assert.True(before > 2);
        Play("wait 3\nup A\nwait 1");
        Assert.Equal(before, _blasts);
        Play("tap Enter\nwait 1\nmap Dozidirer 0 -9");
        Assert.Equal(Manual, Player.ExplodeInputState);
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
    [InlineData("down A", "up A", false)] // steering keys draw no saber
    [InlineData("press 2000 1300\nwait 2 frames\nmove 1600 1300 0.2", "release", true)]
    public void In_the_automatic_mode_the_saber_cuts_while_the_mouse_steers(string steer, string letGo, bool cuts)
    {
        BeginRun("power 240\nput 0 -60");
        Player.ExplodeInputState = Auto;
        Play("bomb LightSaber\nwait 0.5");
        Assert.Equal(Auto, Player.ExplodeInputState);
        Play($"{steer}\nwait 2");
        Assert.Equal(cuts, Unit.ActiveUsableInstance.IsAlive());
        Play($"{letGo}\nwait 2");
        Assert.False(Unit.ActiveUsableInstance.IsAlive());
    }

    [Theory]
    [InlineData(Off), InlineData(Manual), InlineData(Auto)]
    public void A_right_click_draws_the_light_saber_at_once_even_if_the_player_has_only_just_begun_to_steer(
        PlayerBlastrixExplodeInputState mode)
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

    [Theory]
    [InlineData(0.2f, 0)]
    [InlineData(1.2f, 1)]
    public void One_more_click_on_a_panel_that_has_gone_fires_nothing(float later, int expected)
    {
        BeginRun("own DefaultBomb 99\nput 0 -9\nwait 0.5\nsay RobotPortrait Careful.\nwait 1.5");
        Play($"click 2000 1300\nwait {later}\nclick 2000 1300\nwait 1");
        Assert.Equal(expected, _blasts);
    }
}
