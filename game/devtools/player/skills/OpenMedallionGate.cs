namespace Blastrix;

/// <summary>Digs to the medallions that the minimap shows, from the top down, and then opens their gate.</summary>
sealed class OpenMedallionGate : Skill
{
    /// <summary>It turns to them this far above the gate, just below the last platform.</summary>
    const float Range = 206;
    const float HighestClimb = 8;
    /// <summary>It comes at a medallion from this far above, since an old shaft beside one leads past it.</summary>
    const float Approach = 9;

    Actor_MedallionGate? gate;
    PlayerRound? looked;

    public override bool IsDue => PlayerStatus.IsInRun && Gate?.IsGateOpened() == false && Goal is { } goal
        && -goal.Y < PlayerStatus.TooWeakDepth && PlayerStatus.Position.Y - gate!.transform.Position.Y < Range;

    Actor_MedallionGate? Gate
    {
        get
        {
            if (looked != Round) (gate, looked) = (Objects.FindAll<Actor_MedallionGate>().FirstOrDefault(), Round);
            return gate.OrNull();
        }
    }

    /// <summary>Null if what is missing lies too far above: the next run passes it again.</summary>
    Vector2? Goal => gate!.IsGateReadyToOpen() ? gate.transform.Position.XY() + new Vector2(0, 0.5f)
        : gate.RequiredMedallions.Where(medallion => !gate.IsMedallionCollected(medallion))
            .Select(medallion => gate.GetTerrainSpawnedMedallion(medallion)?.transform.Position.XY())
            .FirstOrDefault(place => place?.Y < PlayerStatus.Position.Y + HighestClimb);

    public override async Task Act()
    {
        if (gate!.IsInScene) await Hands.Wait(0.5f);
        else if (gate.IsGateReadyToOpen() && Hands.CanPush("ConfirmPrompt/Confirm")) await Hands.Push("ConfirmPrompt/Confirm", patience: 0);
        else
        {
            var (place, isMedallion) = (Goal!.Value, !gate.IsGateReadyToOpen());
            var path = isMedallion && PlayerStatus.Position.Y > place.Y + Approach + 2 ? PathTo(place + new Vector2(0, Approach)) : null;
            if ((path ?? PathTo(place)) is { } way) await Player.Legs.Follow(way, endsAtFind: isMedallion && path is null);
            else Round.Ending = RunEnding.NothingLeft;
        }
    }

    List<Vector2Int>? PathTo(Vector2 place)
    {
        var (routes, goal) = (new Routes(Player.Mine, stopsInFalls: false), MineMemory.CellOf(place));
        return routes.Explore().Any(way => way.Cell == goal) ? routes.PathTo(goal) : null;
    }
}
