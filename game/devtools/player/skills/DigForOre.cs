namespace Blastrix;

/// <summary>Digs towards the ore that pays best for its way, and into unseen rock when it knows of none.</summary>
sealed class DigForOre(Descend descend) : Skill
{
    /// <summary>Added to the cost of each way, so that a rich piece beats a poor one that is only a little nearer.</summary>
    const float Effort = 2;
    /// <summary>Going down is easy, but leaves the ore above behind.</summary>
    const float RegretPerDepth = 2.5f;
    /// <summary>Keeps the player from dithering between two targets.</summary>
    const float Persistence = 1.5f;
    /// <summary>It compares the ore that costs at most this much more to reach than the nearest.</summary>
    const float Horizon = 10;
    const int MostTries = 10;
    /// <summary>Above the line at which the Power is too weak.</summary>
    const float SafeHeight = 6;
    /// <summary>A place that yields fewer pieces in so many seconds is worked out.</summary>
    const int FewestPieces = 5, Patience = 18, PatienceInHardGround = 6;

    readonly Dictionary<Vector2Int, int> _tries = [];
    PlayerRound? _counted;
    Vector2Int? _target;
    (float Time, int Pieces) _lastSuccess;
    float _lastTurn;

    MineMemory Mine => Player.Mine;

    public override bool IsDue => PlayerStatus.IsInRun;

    public override async Task Act()
    {
        if (_counted != Round) _tries.Clear();
        // The time that other skills have taken does not count against this place.
        _lastSuccess.Time += Round.RunSeconds - _lastTurn;
        if (_counted != Round || Round.Pieces >= _lastSuccess.Pieces + FewestPieces) _lastSuccess = (Round.RunSeconds, Round.Pieces);
        (_counted, _lastTurn) = (Round, Round.RunSeconds);

        // Wings take it back out of a hole that leads into too hard ground.
        if (PlayerStatus.Depth > PlayerStatus.TooWeakDepth + 1
            && await Player.Legs.FlyTo(MineMemory.CellOf(PlayerStatus.Position with { Y = SafeHeight - PlayerStatus.TooWeakDepth }))) return;

        var routes = new Routes(Mine, stopsInFalls: false);
        _target = ChooseTarget(routes);
        var patience = PlayerStatus.Depth > PlayerStatus.TooWeakDepth + 1 ? PatienceInHardGround : Patience;
        if (_target is not { } cell || Round.RunSeconds > _lastSuccess.Time + patience)
        {
            if (!descend.MoveOn()) Round.Ending = RunEnding.NothingLeft;
            _lastSuccess = (Round.RunSeconds, Round.Pieces);
            return;
        }
        _tries[cell] = _tries.GetValueOrDefault(cell) + 1;
        await Player.Legs.Follow(routes.PathTo(cell));
        _lastTurn = Player.Timeline.Seconds - Round.Start;
    }

    Vector2Int? ChooseTarget(Routes routes)
    {
        Vector2Int? best = null, unseen = null;
        var (bestAppeal, limit) = (0f, float.MaxValue);
        var (depth, line) = (PlayerStatus.Depth, PlayerStatus.TooWeakDepth);
        foreach (var (cell, cost) in routes.Explore())
        {
            if (cost > limit) break;
            if (-cell.Y > line || Mine.IsNearHarm(cell) || _tries.GetValueOrDefault(cell) >= MostTries) continue;
            if (!Mine.HasSeen(cell) && cell.Y < 0) unseen ??= cell;
            else if (!Mine.Ore.ContainsKey(cell)) continue;
            limit = Math.Min(limit, cost + Horizon);
            var appeal = (Mine.CoinsAround(cell, 0) + Mine.CoinsAround(cell, 2) / 3f) / (cost + Effort + RegretPerDepth * Math.Max(0, -cell.Y - depth));
            if (cell == _target) appeal *= Persistence;
            if (appeal > bestAppeal && Mine.Ore.ContainsKey(cell)) (best, bestAppeal) = (cell, appeal);
        }
        return best ?? unseen;
    }
}
