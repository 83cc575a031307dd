namespace Blastrix;

/// <summary>Takes the unit to a place to work: new ground if the Power allows any, or else the field that promises most for its way.</summary>
sealed class Descend : Skill
{
    /// <summary>How far below its record the player wants to be before it turns to the ore.</summary>
    const float Advance = 3;
    /// <summary>A line that is nearer to the record than this opens no new ground.</summary>
    const float LeastNewGround = 10;
    /// <summary>A way of this cost halves a field's appeal.</summary>
    const float LongWay = 40;
    /// <summary>Just above the line, bombs already dig poorly.</summary>
    const float HardGround = 4;
    /// <summary>From further below its field than this, the unit does not climb back.</summary>
    const float Overshoot = 4;
    const float GiveUpAfter = 60, LongestMove = 60;
    /// <summary>A field is a square of this reach. Rock that the player has not seen counts with the usual share of ore.</summary>
    const int FieldReach = 3, FewestPieces = 7;
    const float OreShare = 0.2f;
    const int MostMoves = 4;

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
            // The way down has led nowhere, so it works a field in between, which opens other ways.
            var wasBlocked = _field is null && _planned?.Ending is RunEnding.NothingLeft or RunEnding.Stuck && Mine.Deepest < _record + Advance;
            (_planned, _moves, _record) = (Round, 0, Mine.Deepest);
            await Hands.Wait(1);
            Mine.Look();
            // A newcomer digs down until the robot says why that gets harder.
            if (!GlobalDataSets.GetDataSet<DS_TutorialPersistent>().PowerUpgradeUnlocked) DigDownTo(Limit - 2);
            else if (!wasBlocked && Limit - Mine.Deepest > LeastNewGround) DigDownTo(Mine.Deepest + Advance);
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

    /// <summary>Turns to another field nearby. Returns false if there is none, or if the player has moved too often in this run.</summary>
    public bool MoveOn()
    {
        _isGoal = null;
        return ++_moves <= MostMoves && ChooseField(LongestMove);
    }

    void DigDownTo(float depth) => (_isGoal, _field, _deadline) = (cell => -cell.Y >= depth, null, Round.RunSeconds + GiveUpAfter);

    bool ChooseField(float longestWay)
    {
        var limit = Limit - HardGround;
        var prices = Mine.Ore.GroupBy(ore => BandOf(ore.Key)).ToDictionary(band => band.Key, band => (float)band.Average(ore => ore.Value));
        var fields =
            from way in new Routes(Mine, stopsInFalls: false).Explore().TakeWhile(way => way.Cost < longestWay)
            where way.Cell.X % 2 == 0 && way.Cell.Y % 2 == 0 && -way.Cell.Y < limit && Mine[way.Cell] == MineCell.Rock
            let pieces = Mine.PiecesAround(way.Cell, FieldReach, OreShare)
            where pieces >= FewestPieces
            select (way.Cell, Appeal: pieces * prices.GetValueOrDefault(BandOf(way.Cell), 1) / (way.Cost + LongWay));
        if (fields.OrderByDescending(one => one.Appeal).FirstOrDefault() is not { Appeal: > 0, Cell: var best }) return false;

        _isGoal = cell => Mine[cell] == MineCell.Rock && Math.Abs(cell.X - best.X) <= 1 && Math.Abs(cell.Y - best.Y) <= 1;
        (_field, _deadline) = (best, Round.RunSeconds + Math.Min(longestWay, GiveUpAfter));
        return true;

        static int BandOf(Vector2Int cell) => cell.Y / 20;
    }
}
