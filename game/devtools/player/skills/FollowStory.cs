namespace Blastrix;

/// <summary>
/// Travels to the map of the story's next stop, and digs to it as soon as the Power is sufficient. Dialogues are handled by <see
/// cref="AnswerPanels"/>.
/// </summary>
sealed class FollowStory : Skill
{
    /// <summary>Seconds without getting any closer. Near the core, the way leads around slabs.</summary>
    const float Patience = 45, PatienceNearCore = 90;
    const float PrologueDepth = 100, HighestClimb = 8;

    StoryStop? _stop;
    PlayerRound? _givenUp;
    (PlayerRound? Round, StoryStop? Stop, float Distance, float FutileSeconds) _approach;
    float _nextLook;

    public override bool IsDue => PlayerStatus.IsInRun && (IsCarried || IsHeadingThere);
    /// <summary>The stops of the prologue are not worth a ride.</summary>
    public override float? ErrandDepth => IsHeadingThere && !StoryRoute.Prologue.Contains(_stop) ? -_stop!.Position.Y : null;
    public bool NeedsFuel => _stop?.Name == StoryRoute.Fuel && _stop.Map == DS_MapLoad.GlobalSingle.ActiveMap;
    public bool NeedsLavaSkin => _stop?.Name == StoryRoute.LavaGate && !Actor_BasePlanetLavaGate.IsLavaProofBlastrix;

    bool IsHeadingThere => _stop is not null && !NeedsFuel && _givenUp != Round
        && _stop.Map == DS_MapLoad.GlobalSingle.ActiveMap && -_stop.Position.Y < PlayerStatus.TooWeakDepth;

    /// <summary>True while a cut-scene holds the unit, or the lava river carries it down.</summary>
    static bool IsCarried => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>() is var movement
        && (movement.IsMovementFrozen && Objects.FindAll<StoryChapter>().Exists(chapter => chapter.IsInScene)
            || movement.ActiveModule?.GetComponent<State_LavaMovement>() is not null);

    /// <summary>Call it before each turn.</summary>
    public void Observe()
    {
        if (Clock.RealNow < _nextLook || !PlayerStatus.IsInRun && !PlayerStatus.IsAtBase) return;
        _nextLook = Clock.RealNow + 0.5f;
        if (StoryRoute.OpenGate is { } gate) Player.Mine.NoteDoor(gate);
        var isPastPrologue = DS_MapLoad.GlobalSingle.ActiveMap != StoryRoute.Prologue[0].Map
            || Math.Max(Player.Mine.Deepest, PlayerStatus.Depth) > PrologueDepth;
        var next = (isPastPrologue ? StoryRoute.Stops : [.. StoryRoute.Prologue, .. StoryRoute.Stops]).FirstOrDefault(one => !one.IsDone());
        if (next == _stop) return;

        if (_stop is not null && _stop.IsDone()) Player.Timeline.NoteFind(_stop.Name);
        if (next is not null && next.MapName != _stop?.MapName && (_stop is not null || Player.Destination is null))
            Player.Destination = next.Map;
        (_stop, _givenUp) = (next, null);
        if (PlayerStatus.IsInRun && (Player.Destination is { } map && map != DS_MapLoad.GlobalSingle.ActiveMap || NeedsLavaSkin))
            Round.Ending ??= RunEnding.Errand;
    }

    public override async Task Act()
    {
        if (IsCarried)
        {
            Hands.Steer(Vector2.Zero);
            await Hands.Wait(0.25f);
        }
        else await HeadFor(_stop!.Position);
    }

    async Task HeadFor(Vector2 goal)
    {
        var (wanted, start, way) = (_stop, Clock.RealNow, goal - PlayerStatus.Position);
        if (_approach.Round != Round || _approach.Stop != _stop || way.Length() < _approach.Distance - 1)
            _approach = (Round, _stop, way.Length(), 0);
        Player.Mine.Look();
        var hasWay = await Player.Legs.HeadFor(MineMemory.CellOf(goal), () => Hands.CanPush("Rescue") || wanted!.IsDone());
        if (hasWay && (_approach.FutileSeconds += Clock.RealNow - start) < (Player.Mine.IsNearCore ? PatienceNearCore : Patience)) return;
        _givenUp = Round;
        // It has fallen past the place, which is easier to reach from above.
        if (way.Y < HighestClimb) return;
        Player.Mine.MarkSlip(goal);
        Round.Ending ??= RunEnding.Errand;
    }
}

/// <summary>Selects the lava-proof skin when the story requires it.</summary>
sealed class WearLavaSkin(FollowStory story) : Skill
{
    public override bool IsDue => story.NeedsLavaSkin && IsInMenu;

    public override async Task Act()
    {
        await OpenUpgrades();
        await Hands.MustPush("SkinsTab");
        await Hands.MustPush("LavaSkin/Select");
        await Hands.Wait(1);
        await Hands.MustPush("UpgradePanel/Close");
    }
}

/// <summary>Uses the teleporter beside the station once the rocket has its fuel.</summary>
sealed class TakeRocketShortcut : Skill
{
    const float GiveUpAfter = 30, TimeToRoll = 3, Sight = 20;

    public override bool IsDue => PlayerStatus.IsInRun && Round.RunSeconds < GiveUpAfter && RocketProgress.HasEnoughFuel
        && Way?.Length() < Sight;

    static Vector2? Way => Places.Awake<Actor_BeachMapRocketTeleport>().FirstOrDefault()?.GetComponentInChildren<BlastrixTeleporter>()
        ?.transform.Position.XY() - PlayerStatus.Position;

    public override async Task Act()
    {
        var way = Way!.Value.X;
        Hands.Steer(new(MathF.Abs(way) > 1.2f ? way : 0, 0));
        if (Hands.CanPush("ConfirmPrompt/Confirm") && await Hands.Push("ConfirmPrompt/Confirm")) await Hands.Wait(3);
        else if (Round.RunSeconds > TimeToRoll && Way is { } back)
            await Player.Legs.HeadFor(MineMemory.CellOf(PlayerStatus.Position + back), () => Hands.CanPush("ConfirmPrompt/Confirm"));
    }
}
