namespace Blastrix;

/// <summary>Begins a run with the way to its workplace: new ground if the Power allows any, or else the best ore that it remembers.</summary>
sealed class Descend : Skill
{
    /// <summary>How far below its record the player wants to be before it turns to the ore.</summary>
    const float Advance = 3;
    /// <summary>A line that is nearer to the record than this opens no new ground.</summary>
    const float LeastNewGround = 10;
    /// <summary>A way of this cost halves a field's appeal.</summary>
    const float LongWay = 25;
    /// <summary>Just above the line, bombs already dig poorly.</summary>
    const float HardGround = 8;
    const float GiveUpAfter = 75;

    PlayerRound? planned;
    Func<Vector2Int, bool>? isGoal;

    MineMemory Mine => Player.Mine;

    public override bool IsDue => PlayerStatus.IsInRun && (planned != Round || isGoal is not null);

    public override async Task Act()
    {
        if (planned != Round)
        {
            if (planned?.Ending is RunEnding.NothingLeft or RunEnding.Wrecked) Mine.MarkDeadEnd();
            planned = Round;
            await Hands.Wait(1);
            Mine.Look();
            isGoal = ChooseGoal();
        }

        var routes = new Routes(Mine);
        var path = routes.Explore().Where(way => isGoal!(way.Cell)).Select(way => routes.PathTo(way.Cell)).FirstOrDefault();
        if (path is null or [_] || Round.RunSeconds > GiveUpAfter) isGoal = null;
        else await Player.Legs.Follow(path);
    }

    Func<Vector2Int, bool> ChooseGoal()
    {
        var limit = Math.Min(PlayerStatus.TooWeakDepth, Mine.FloorDepth);
        var depth = Mine.Deepest + Advance;
        if (limit - Mine.Deepest > LeastNewGround) return cell => -cell.Y >= depth;

        var field = new Routes(Mine).Explore()
            .Where(way => Mine.Ore.ContainsKey(way.Cell) && -way.Cell.Y < limit - HardGround)
            .OrderByDescending(way => Mine.CoinsAround(way.Cell, 3) / (way.Cost + LongWay))
            .FirstOrDefault().Cell;
        return cell => Mine[cell] == MineCell.Rock && Math.Abs(cell.X - field.X) <= 2 && Math.Abs(cell.Y - field.Y) <= 2;
    }
}
