namespace Blastrix;

/// <summary>Digs towards the ore with the best value for the distance, and into unseen rock if it knows of none.</summary>
sealed class DigForOre(Descend descend) : Skill
{
    /// <summary>Added to the cost of each path, so that a valuable piece beats a poor one that is only slightly nearer.</summary>
    const float Effort = 2;
    /// <summary>Going down is easy, but leaves the ore above behind.</summary>
    const float RegretPerDepth = 2.5f;
    /// <summary>Prevents the player from switching back and forth between two targets.</summary>
    const float Persistence = 1.5f;
    /// <summary>Compares the ore whose path costs at most this much more than the nearest.</summary>
    const float Horizon = 10;
    const int MaxTries = 10;
    /// <summary>The distance above the depth at which the Power is too weak.</summary>
    const float SafeHeight = 6;
    /// <summary>A place with fewer pieces in this many seconds is finished.</summary>
    const int MinPieces = 5, Patience = 18, PatienceInHardGround = 6;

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
        // Do not count the time that other skills have used.
        _lastSuccess.Time += Round.RunSeconds - _lastTurn;
        if (_counted != Round || Round.Pieces >= _lastSuccess.Pieces + MinPieces) _lastSuccess = (Round.RunSeconds, Round.Pieces);
        (_counted, _lastTurn) = (Round, Round.RunSeconds);

        // With the wings it can leave a hole that leads into ground that is too hard.
        if (PlayerStatus.Depth > PlayerStatus.TooWeakDepth + 1
            && await Player.Legs.FlyTo(MineMemory.CellOf(PlayerStatus.Position with { Y = SafeHeight - PlayerStatus.TooWeakDepth })))
            return;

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
            if (-cell.Y > line || Mine.IsNearHarm(cell) || _tries.GetValueOrDefault(cell) >= MaxTries) continue;
            if (!Mine.HasSeen(cell) && cell.Y < 0) unseen ??= cell;
            else if (!Mine.Ore.ContainsKey(cell)) continue;
            limit = Math.Min(limit, cost + Horizon);
            var appeal = (Mine.CoinsAround(cell, 0) + Mine.CoinsAround(cell, 2) / 3f)
                / (cost + Effort + RegretPerDepth * Math.Max(0, -cell.Y - depth));
            if (cell == _target) appeal *= Persistence;
            if (appeal > bestAppeal && Mine.Ore.ContainsKey(cell)) (best, bestAppeal) = (cell, appeal);
        }
        return best ?? unseen;
    }
}
