namespace Blastrix;

/// <summary>Moves the unit along a path: it crawls and falls where the way is open, and blasts where it is not.</summary>
public sealed class Legs(Hands hands, MineMemory mine)
{
    /// <summary>Seconds between two bombs. The game allows four times as many, but a person takes time to look.</summary>
    const float BombInterval = 1.1f;
    const float Glance = 0.1f, RunUp = 0.8f, Stride = 1.2f, TimeToFeelStuck = 2, Progress = 2;
    /// <summary>From this distance a basic blast frees a piece of ore.</summary>
    public const float BlastReach = 1.35f;
    const float FallInAGlance = 0.4f;
    const int Lookahead = 3, BrakingWay = 8, MaxFutileBlasts = 4, ShortestFlight = 4;
    /// <summary>The wings last ten seconds. The rest is for work at the goal.</summary>
    const float FlightTime = 7;

    float _lastBomb, _lastProgress;
    Vector2 _lastPlace, _lastBlastPlace;
    int _futileBlasts;

    /// <summary>Moves towards the cell for one step, on the cheapest path. Returns false if there is none.</summary>
    public async Task<bool> HeadFor(Vector2Int goal, Func<bool>? until = null)
    {
        var routes = new Routes(mine, stopsInFalls: false);
        if (!routes.Explore().Any(way => way.Cell == goal)) return false;
        await Follow(routes.PathTo(goal), until);
        return true;
    }

    /// <summary>Follows the path for about a second, until it has thrown a bomb or the condition is true.</summary>
    /// <param name="findReach">If the path ends at a find, the distance from which a blast frees it.</param>
    public async Task Follow(List<Vector2Int> path, Func<bool>? until = null, float findReach = 0)
    {
        var (next, height) = (0, PlayerStatus.Position.Y);
        for (var end = Clock.RealNow + Stride; Clock.RealNow < end && PlayerStatus.IsInRun && until?.Invoke() != true;)
        {
            var place = PlayerStatus.Position;
            while (next + 1 < path.Count && DistanceTo(path[next + 1]) < DistanceTo(path[next])) next++;
            var waypoint = path[Math.Min(next + 1, path.Count - 1)];
            var way = MineMemory.CenterOf(waypoint) - place;
            if (Vector2.Distance(place, _lastPlace) > Progress) (_lastPlace, _lastProgress) = (place, Clock.RealNow);

            var isAtOre = DistanceTo(path[^1]) < (mine.Ore.ContainsKey(path[^1]) ? MathF.Max(findReach, BlastReach) : findReach);
            var isBlocked = path.Skip(next).Take(Lookahead).Any(cell => mine[cell] != MineCell.Open)
                && MineMemory.IsRockAhead(Vector2.Normalize(way), 0.5f);
            var isStuck = Clock.RealNow - _lastProgress > TimeToFeelStuck;
            var turn = height - place.Y > FallInAGlance
                ? path.Skip(next).Take(BrakingWay).FirstOrDefault(cell => cell.X != path[next].X, path[next]).X - path[next].X : 0;
            height = place.Y;
            // Steer against the wall, so that the unit does not fall past the exit of the shaft.
            if (!isAtOre && !isBlocked && !isStuck)
                hands.Steer(new(turn != 0 ? turn : way.Y > Math.Abs(way.X) ? SideToClimb(way.X) : Math.Abs(way.X) > 0.3f ? way.X : 0, 0));
            else
            {
                await Blast(isAtOre ? path[^1] : waypoint);
                if (!isAtOre) NoteObstacle(path);
                break;
            }
            await hands.Wait(Glance);
        }
        if (PlayerStatus.IsInRun) mine.Look();
    }

    /// <summary>
    /// Flies through open shafts towards the cell, as far as the wings last. Returns false if they are not ready or there is no useful way.
    /// </summary>
    public async Task<bool> FlyTo(Vector2Int goal)
    {
        if (!PlayerStatus.CanUse("WingsAbility")) return false;
        var path = AirWayTo(goal);
        if (path.Count < ShortestFlight || !await hands.Push("WingsButton/Look", patience: 0)) return false;
        var next = 0;
        for (var end = Clock.RealNow + FlightTime; Clock.RealNow < end && PlayerStatus.IsInRun; await hands.Wait(Glance))
        {
            while (next + 1 < path.Count && (DistanceTo(path[next]) < 1 || DistanceTo(path[next + 1]) < DistanceTo(path[next]))) next++;
            if (DistanceTo(path[^1]) < 1) break;
            hands.Steer(MineMemory.CenterOf(path[next]) - PlayerStatus.Position);
        }
        if (PlayerStatus.IsInRun) mine.Look();
        return true;
    }

    /// <summary>Returns the path through the air to the open cell that is nearest to the goal.</summary>
    List<Vector2Int> AirWayTo(Vector2Int goal)
    {
        var start = mine.UnitCell;
        Dictionary<Vector2Int, Vector2Int> reached = new() { [start] = start };
        Queue<Vector2Int> open = new([start]);
        while (open.TryDequeue(out var cell))
            foreach (var next in (Vector2Int[])[cell + new Vector2Int(0, 1), cell + new Vector2Int(1, 0), cell - new Vector2Int(1, 0),
                cell - new Vector2Int(0, 1)])
                if (next.Y < 0 && mine[next] == MineCell.Open && reached.TryAdd(next, cell)) open.Enqueue(next);

        List<Vector2Int> path = [];
        for (var cell = reached.Keys.MinBy(cell => Vector2.Distance(cell, goal)); cell != start; cell = reached[cell]) path.Add(cell);
        path.Reverse();
        return path;
    }

    /// <summary>The unit climbs a wall when it steers against it.</summary>
    float SideToClimb(float otherwise)
    {
        var cell = MineMemory.CellOf(PlayerStatus.Position);
        return mine[cell + new Vector2Int(1, 0)] != MineCell.Open ? 1 : mine[cell - new Vector2Int(1, 0)] != MineCell.Open ? -1 : otherwise;
    }

    /// <summary>Throws the selected bomb towards the cell, and steers in that direction until the bomb is done.</summary>
    public async Task Blast(Vector2Int target)
    {
        hands.Steer(Vector2.Zero);
        await hands.Wait(_lastBomb + BombInterval - RunUp / 2 - Clock.RealNow);
        await TakeAim(MineMemory.CenterOf(target));
        await hands.Tap(Key.Space);
        _lastBomb = Clock.RealNow;
        await hands.Wait(0.25f);
        await hands.WaitUntil(() => !PlayerStatus.Unit.ActiveUsableInstance.IsAlive(), 15);
        _lastProgress = Clock.RealNow;
    }

    // A deck or the base of a turret cannot be blasted, and is too thin for the grid.
    void NoteObstacle(List<Vector2Int> path)
    {
        if (!PlayerStatus.IsInRun) return;
        if (Vector2.Distance(PlayerStatus.Position, _lastBlastPlace) > 1) (_lastBlastPlace, _futileBlasts) = (PlayerStatus.Position, 0);
        if (++_futileBlasts < MaxFutileBlasts || path.Count < 2) return;
        mine.Obstacles.Add(path[0]);
        _futileBlasts = 0;
    }

    // A bomb digs around the unit. From the bottom of a hole it would only dig down, so for any other direction the unit climbs the wall
    // first.
    async Task TakeAim(Vector2 target)
    {
        var way = target - PlayerStatus.Position;
        var isDown = -way.Y > Math.Abs(way.X);
        var side = new Vector2(way.X < 0 ? -1 : 1, 0);
        if (!isDown) way = way.Y > Math.Abs(way.X) ? side + Vector2.UnitY : side;
        hands.Steer(way);
        var height = PlayerStatus.Position.Y;
        await hands.Wait(Glance);
        // While it falls past the target, throw at once.
        if (height - PlayerStatus.Position.Y > FallInAGlance) return;
        for (var end = Clock.RealNow + RunUp; !isDown && Clock.RealNow < end; await hands.NextFrame)
            if (PlayerStatus.Position.Y > target.Y - 0.2f && MineMemory.IsRockAhead(side, 0.25f)) return;
    }

    static float DistanceTo(Vector2Int cell) => Vector2.Distance(PlayerStatus.Position, MineMemory.CenterOf(cell));
}
