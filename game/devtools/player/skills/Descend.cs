namespace Blastrix;

/// <summary>
/// Moves the unit to a place to work: new ground if the Power is sufficient, otherwise the field with the most ore for the distance.
/// </summary>
sealed class Descend : Skill
{
    /// <summary>How far below its record depth the player goes before it starts to dig for ore.</summary>
    const float Advance = 3;
    /// <summary>With less than this between the record and the depth limit, there is no new ground.</summary>
    const float MinNewGround = 10;
    /// <summary>At this path cost, a field has half its value.</summary>
    const float LongWay = 40;
    /// <summary>Just above the depth limit, bombs are already weak.</summary>
    const float HardGround = 4;
    /// <summary>If it is further below its field than this, the unit does not climb back.</summary>
    const float Overshoot = 4;
    const float GiveUpAfter = 60, LongestMove = 60;
    /// <summary>A field is a square of this size. Unseen rock counts with the average share of ore.</summary>
    const int FieldReach = 3, MinPieces = 7;
    const float OreShare = 0.2f;
    const int MaxMoves = 4;

    PlayerRound? _planned;
    Func<Vector2Int, bool>? _isGoal;
    Vector2Int? _field;
    float _deadline, _record;
    int _moves;

    MineMemory Mine => Player.Mine;
    float Limit => Math.Min(PlayerStatus.TooWeakDepth, Mine.FloorDepth);

    public override bool IsDue => PlayerStatus.IsInRun && (_planned != Round || _isGoal is not null);

    public override async Task Act()
    {
        if (_planned != Round)
        {
            if (_planned?.Ending is RunEnding.NothingLeft or RunEnding.Wrecked) Mine.MarkDeadEnd();
            // The way down was blocked, so work on a field further up, which opens other ways.
            var wasBlocked = _field is null && _planned?.Ending is RunEnding.NothingLeft or RunEnding.Stuck
                && Mine.Deepest < _record + Advance;
            (_planned, _moves, _record) = (Round, 0, Mine.Deepest);
            await Hands.Wait(1);
            Mine.Look();
            // A new player digs down until the robot explains why that becomes harder.
            if (!GlobalDataSets.GetDataSet<DS_TutorialPersistent>().PowerUpgradeUnlocked) DigDownTo(Limit - 2);
            else if (!wasBlocked && Limit - Mine.Deepest > MinNewGround) DigDownTo(Mine.Deepest + Advance);
            else if (!ChooseField(float.MaxValue)) return;
        }
        if (_field is { } missed && PlayerStatus.Position.Y < missed.Y - Overshoot)
        {
            Mine.MarkSlip(MineMemory.CenterOf(missed));
            if (!MoveOn()) return;
        }

        var routes = new Routes(Mine, stopsInFalls: false);
        var path = routes.Explore().Where(way => _isGoal!(way.Cell)).Select(way => routes.PathTo(way.Cell)).FirstOrDefault();
        if (path is null or [_] || Round.RunSeconds > _deadline) _isGoal = null;
        else await Player.Legs.Follow(path);
    }

    /// <summary>
    /// Chooses another field nearby. Returns false if there is none, or if the player has changed fields too often in this run.
    /// </summary>
    public bool MoveOn()
    {
        _isGoal = null;
        return ++_moves <= MaxMoves && ChooseField(LongestMove);
    }

    void DigDownTo(float depth) => (_isGoal, _field, _deadline) = (cell => -cell.Y >= depth, null, Round.RunSeconds + GiveUpAfter);

    bool ChooseField(float longestWay)
    {
        // Above the lava gate, the ore is worth little by now.
        var (top, limit) = (Mine.IsNearCore ? MineMemory.CoreBed : 0, Limit - HardGround);
        var prices = Mine.Ore.GroupBy(ore => BandOf(ore.Key)).ToDictionary(band => band.Key, band => (float)band.Average(ore => ore.Value));
        var fields =
            from way in new Routes(Mine, stopsInFalls: false).Explore().TakeWhile(way => way.Cost < longestWay)
            where way.Cell.X % 2 == 0 && way.Cell.Y % 2 == 0 && -way.Cell.Y >= top && -way.Cell.Y < limit
                && Mine[way.Cell] == MineCell.Rock
            let pieces = Mine.PiecesAround(way.Cell, FieldReach, OreShare)
            where pieces >= MinPieces
            select (way.Cell, Appeal: pieces * prices.GetValueOrDefault(BandOf(way.Cell), 1) / (way.Cost + LongWay));
        if (fields.OrderByDescending(one => one.Appeal).FirstOrDefault() is not { Appeal: > 0, Cell: var best }) return false;

        _isGoal = cell => Mine[cell] == MineCell.Rock && Math.Abs(cell.X - best.X) <= 1 && Math.Abs(cell.Y - best.Y) <= 1;
        (_field, _deadline) = (best, Round.RunSeconds + Math.Min(longestWay, GiveUpAfter));
        return true;

        static int BandOf(Vector2Int cell) => cell.Y / 20;
    }
}
