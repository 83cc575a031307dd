namespace Blastrix;

/// <summary>Digs to the medallions on the minimap from top to bottom, and then opens their gate.</summary>
sealed class OpenMedallionGate : Skill
{
    /// <summary>It starts at this distance above the gate, just below the last platform.</summary>
    const float Range = 206;
    /// <summary>After it has fallen past once, it tries to climb higher, but only for a limited number of seconds per run.</summary>
    const float HighestClimb = 8, HighestLaterClimb = 20, ClimbPatience = 20;
    /// <summary>It approaches a medallion from this far above, because an old shaft beside it leads past it.</summary>
    const float Approach = 9;
    const int MaxSlips = 4;
    /// <summary>Larger than for other finds, because medallions are large.</summary>
    const float MedallionReach = 2.4f;

    Actor_MedallionGate? _gate;
    PlayerRound? _looked, _slipped;
    float _secondsBelow;
    int _slips;

    public override bool IsDue =>
        PlayerStatus.IsInRun && _slipped != Round && Gate?.IsGateOpened() == false
            && PlayerStatus.Position.Y - _gate!.transform.Position.Y < Range
        && (Goal is { } goal ? -goal.Y < PlayerStatus.TooWeakDepth : Missing.Any() && _slips < MaxSlips);

    Actor_MedallionGate? Gate
    {
        get
        {
            if (_looked != Round) (_gate, _looked, _secondsBelow) = (Objects.FindAll<Actor_MedallionGate>().FirstOrDefault(), Round, 0);
            return _gate.OrNull();
        }
    }

    IEnumerable<Vector2> Missing =>
        from medallion in _gate!.RequiredMedallions
        where !_gate.IsMedallionCollected(medallion) && _gate.GetTerrainSpawnedMedallion(medallion) is not null
        select _gate.GetTerrainSpawnedMedallion(medallion)!.transform.Position.XY();

    /// <summary>Null if the missing ones are too far above: the next run passes them again.</summary>
    Vector2? Goal => _gate!.IsGateReadyToOpen() ? _gate.transform.Position.XY() + new Vector2(0, 0.5f)
        : Missing.Cast<Vector2?>().FirstOrDefault(place => place!.Value.Y < PlayerStatus.Position.Y + Reach);

    float Reach => _secondsBelow > ClimbPatience ? 1 : _slips > 0 ? HighestLaterClimb : HighestClimb;

    public override async Task Act()
    {
        if (_gate!.IsInScene) await Hands.Wait(0.5f);
        else if (_gate.IsGateReadyToOpen() && Hands.CanPush("ConfirmPrompt/Confirm"))
            await Hands.Push("ConfirmPrompt/Confirm", patience: 0);
        else if (Goal is not { } place)
        {
            // Dig for ore in the rest of this run.
            (_slips, _slipped) = (_slips + 1, Round);
            Player.Mine.MarkSlip(Missing.Last());
        }
        else
        {
            var (isMedallion, start) = (!_gate.IsGateReadyToOpen(), Clock.RealNow);
            var offset = PlayerStatus.Position - place;
            var isPassing = offset.Y > Approach + 2 || offset.Y > 1 && Math.Abs(offset.X) > MedallionReach;
            var path = isMedallion && isPassing ? PathTo(place + new Vector2(0, Math.Min(Approach, offset.Y))) : null;
            if ((path ?? PathTo(place)) is { } way)
                await Player.Legs.Follow(way, findReach: isMedallion && path is null ? MedallionReach : 0);
            else Round.Ending = RunEnding.NothingLeft;
            if (isMedallion && PlayerStatus.IsInRun && PlayerStatus.Position.Y < place.Y - 1) _secondsBelow += Clock.RealNow - start;
        }
    }

    List<Vector2Int>? PathTo(Vector2 place)
    {
        var (routes, goal) = (new Routes(Player.Mine, stopsInFalls: false), MineMemory.CellOf(place));
        return routes.Explore().Any(way => way.Cell == goal) ? routes.PathTo(goal) : null;
    }
}
