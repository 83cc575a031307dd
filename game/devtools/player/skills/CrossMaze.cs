namespace Blastrix;

/// <summary>Follows the signs through the maze, which it knows even before they are visible, and blasts both doors.</summary>
sealed class CrossMaze : Skill
{
    const float GiveUpAfter = 90;
    /// <summary>The signs are in the middle of a corridor, above the hole to take.</summary>
    const float SignHeight = 1.5f;
    const float DoorReach = 1.3f, Patience = 2;

    (PlayerRound? Round, float Since) _attempt;
    (Vector2 Place, float Time) _lastStep;

    public static bool IsInside => Maze?.GetDataSet<DS_Maze>().MazeWorldBounds.Contains(PlayerStatus.Position) == true;

    public override bool IsDue => PlayerStatus.IsInRun && IsInside && !IsInOpenExit(Maze!.GetDataSet<DS_Maze>().MazeBottomDoorActor);

    static IActor? Maze => ActorUtility.GetGlobalList("Maze")?.FirstOrDefault(maze => maze.IsAlive() && maze.IsRunning);

    public override async Task Act()
    {
        if (_attempt.Round != Round) _attempt = (Round, Round.RunSeconds);
        if (Round.RunSeconds > _attempt.Since + GiveUpAfter) Round.Ending = RunEnding.NothingLeft;
        Player.Mine.Look();

        var (maze, place) = (Maze!.GetDataSet<DS_Maze>(), PlayerStatus.Position);
        if (IsOn(maze.MazeTopDoorActor) || IsOn(maze.MazeBottomDoorActor))
        {
            Hands.Steer(-Vector2.UnitY);
            await Hands.Wait(0.2f);
            await Hands.Tap(Key.Space);
            await Hands.Wait(0.8f);
            return;
        }
        var hole = Maze.transform.Find("Signs/Holes")!.Children.FirstOrDefault(sign => sign.Position.Y < place.Y + SignHeight);
        var way = (hole?.Position.X ?? place.X) - place.X;
        Hands.Steer(new(Math.Abs(way) > 0.4f ? way : 0, 0));
        await Hands.Wait(0.1f);
        if (Vector2.Distance(_lastStep.Place, place) > 1 || Clock.RealNow > _lastStep.Time + 2 * Patience)
            _lastStep = (place, Clock.RealNow);
        else if (Clock.RealNow > _lastStep.Time + Patience) await LeaveDeadEnd(way);
    }

    // A blast has thrown the unit off the marked way: turn around and take the next hole down.
    async Task LeaveDeadEnd(float blockedWay)
    {
        var depth = PlayerStatus.Depth;
        Hands.Steer(new(blockedWay > 0 ? -1 : 1, 0));
        await Hands.WaitUntil(() => !PlayerStatus.IsInRun || PlayerStatus.Depth > depth + 2, 8);
    }

    /// <summary>Below the exit there is ordinary rock, which other skills dig.</summary>
    static bool IsInOpenExit(Actor door) => door.GetDataSet<NumericAttributeDataSet>().Current <= 0
        && Vector2.Distance(door.transform.Position.XY(), PlayerStatus.Position) < 2 * DoorReach;

    static bool IsOn(Actor door) => door.GetDataSet<NumericAttributeDataSet>().Current > 0
        && Vector2.Distance(door.transform.Position.XY(), PlayerStatus.Position) < DoorReach;
}
