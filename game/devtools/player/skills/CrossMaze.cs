namespace Blastrix;

/// <summary>Goes through the maze by its signs, which it knows even before they show, and blasts both doors.</summary>
sealed class CrossMaze : Skill
{
    const float GiveUpAfter = 90;
    /// <summary>A sign hangs in the middle of a corridor, over the hole to take.</summary>
    const float SignHeight = 1.5f;
    const float DoorReach = 1.3f;

    (PlayerRound? Round, float Since) attempt;

    public override bool IsDue => PlayerStatus.IsInRun && Maze?.GetDataSet<DS_Maze>() is { } maze
        && maze.MazeWorldBounds.Contains(PlayerStatus.Position) && !IsInOpenExit(maze.MazeBottomDoorActor);

    static IActor? Maze => ActorUtility.GetGlobalList("Maze")?.FirstOrDefault(maze => maze.IsAlive() && maze.IsRunning);

    public override async Task Act()
    {
        if (attempt.Round != Round) attempt = (Round, Round.RunSeconds);
        if (Round.RunSeconds > attempt.Since + GiveUpAfter) Round.Ending = RunEnding.NothingLeft;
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
    }

    /// <summary>Below the exit is ordinary rock, which other skills dig.</summary>
    static bool IsInOpenExit(Actor door) => door.GetDataSet<NumericAttributeDataSet>().Current <= 0
        && Vector2.Distance(door.transform.Position.XY(), PlayerStatus.Position) < 2 * DoorReach;

    static bool IsOn(Actor door) => door.GetDataSet<NumericAttributeDataSet>().Current > 0
        && Vector2.Distance(door.transform.Position.XY(), PlayerStatus.Position) < DoorReach;
}
