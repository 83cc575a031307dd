namespace Blastrix;

/// <summary>Lets the scripted player take control in a play script. Its timeline is written to the console.</summary>
static class AutoplayCommands
{
    static ScriptedPlayer? _player;

    static AutoplayCommands() => Statics.OnReset(() => _player = null);

    /// <summary>Plays until the given minute of the player's own clock, and then until the named button, if any, can be pressed.</summary>
    [PlayCommand("autoplay")]
    static bool Autoplay(float minute, string? button = null)
    {
        _player ??= NewPlayer();
        if (_player.Timeline.Seconds >= minute * 60 && (button is null || _player.Hands.CanPush(button)))
        {
            // If a key is still pressed, the unit would move past the button.
            if (button is not null) _player.Hands.Steer(Vector2.Zero);
            return true;
        }
        _player.Tick();
        return false;
    }

    /// <summary>Plays until the player is at the base of the given map, which it reaches through the map panel.</summary>
    [PlayCommand("autotravel")]
    static bool Autotravel(ItemKeyProvider map)
    {
        _player ??= NewPlayer();
        _player.Destination = map;
        if (DS_MapLoad.GlobalSingle.ActiveMap == map && _player.Hands.CanPush("Dig")) return true;
        _player.Tick();
        return false;
    }

    /// <summary>Lets the scripted player play until it has reached this depth on the current map.</summary>
    [PlayCommand("autodig")]
    static bool Autodig(float depth)
    {
        (_player ??= NewPlayer()).Tick();
        return _player.Mine.Deepest >= depth;
    }

    /// <summary>Plays until the mission is complete.</summary>
    [PlayCommand("autostory")]
    static bool Autostory(ItemKeyProvider mission)
    {
        if (mission.GetDataSet<DS_MissionItem>().IsCompleted) return true;
        (_player ??= NewPlayer()).Tick();
        return false;
    }

    /// <summary>Plays until the first tutorials have reached the given stage.</summary>
    [PlayCommand("autolearn")]
    static bool Autolearn(InitialTutorialStage stage)
    {
        _player ??= NewPlayer();
        if (GlobalDataSets.TryGetDataSet<DS_TutorialPersistent>()?.InitialStage >= stage) return true;
        _player.Tick();
        return false;
    }

    /// <summary>Plays until a skill of that name, such as <c>FollowMarker</c>, is running.</summary>
    [PlayCommand("autoskill")]
    static bool Autoskill(string skill)
    {
        (_player ??= NewPlayer()).Tick();
        return _player.Doing?.GetType().Name == skill;
    }

    /// <summary>Plays until the player has set a new marker on the minimap.</summary>
    [PlayCommand("automark")]
    static IEnumerator Automark()
    {
        var marking = (_player ??= NewPlayer()).SkillOf<SearchForVein>();
        marking.IsAskedFor = true;
        for (var old = FollowMarker.Goal; FollowMarker.Goal is null || FollowMarker.Goal == old;)
        {
            _player.Tick();
            yield return null;
        }
        marking.IsAskedFor = false;
    }

    /// <summary>
    /// Plays until the unit has reached the minimap's marker and the marker is removed. If the unit gets far below it, marks another vein.
    /// </summary>
    [PlayCommand("autoarrive")]
    static IEnumerator Autoarrive()
    {
        const float FarBelow = 8;
        var following = (_player ??= NewPlayer()).SkillOf<FollowMarker>();
        following.IsAskedFor = true;
        while (FollowMarker.Goal is { } goal)
        {
            if (PlayerStatus.IsInRun && PlayerStatus.Position.Y < goal.Y - FarBelow)
            {
                DS_MiniMapGlobalPersistent.GlobalSingle.ClearSelectedNavigationContents();
                for (var marking = Automark(); marking.MoveNext();) yield return null;
            }
            _player.Tick();
            yield return null;
        }
        following.IsAskedFor = false;
    }

    /// <summary>Drives back and forth without damage until the last cell is empty, and confirms the message about that.</summary>
    [PlayCommand("drive-dry")]
    static IEnumerator DriveDry()
    {
        var hands = (_player ??= NewPlayer()).Hands;
        var panels = new AnswerPanels { Player = _player };
        while (!PlayerStatus.IsOutOfEnergy)
        {
            if (!PlayerStatus.IsInRun) throw new InvalidOperationException("The run has ended before the energy.");
            BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<NumericAttributeDataSet>().SetCurrentMaximum();
            if (panels.IsDue || FocusRequestProvider.FocusedButton is not null || Clock.Scale == 0) _player.Tick();
            // Release the keys before each turn: keys that were pressed behind a panel do not steer until then.
            else hands.Steer(new(MathF.Round(MathF.Sin(Clock.RealNow * 2)), 0));
            yield return null;
        }
        hands.Steer(Vector2.Zero);
    }

    [PlayCommand("play-with")]
    static void PlayWith(PlayerDevices devices) => (_player ??= NewPlayer()).Hands.Uses = devices;

    static ScriptedPlayer NewPlayer()
    {
        var made = new ScriptedPlayer();
        made.Timeline.Written += Console.WriteLine;
        return made;
    }
}
