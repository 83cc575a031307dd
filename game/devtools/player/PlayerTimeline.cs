namespace Blastrix;

public enum RunEnding { Wrecked, NearlyWrecked, OutOfBombs, OutOfEnergy, CargoFull, NothingLeft, Errand, Quit, Stuck }

/// <summary>One run, and the time at the base after it.</summary>
public sealed class PlayerRound(int number, float start)
{
    public int Number => number;
    public float Start => start;
    public float RunSeconds { get; set; }
    /// <summary>Null until the run is over.</summary>
    public RunEnding? Ending { get; set; }
    public float Depth { get; set; }
    public float TooWeakDepth { get; set; }
    public int Pieces { get; set; }
    /// <summary>The coins that the ore was sold for.</summary>
    public int Haul { get; set; }
    /// <summary>All coins earned, including the haul.</summary>
    public int Earned { get; set; }
    public int BombsLeft { get; set; }
    public List<string> Bought { get; } = [];
    /// <summary>Boxes and mission rewards.</summary>
    public List<string> Claimed { get; } = [];
    public List<string> Unlocked { get; } = [];
    public List<string> Found { get; } = [];
    /// <summary>The player's level at the start of the run, counted from 0.</summary>
    public int Level { get; set; }
    public float Power { get; set; }
}

/// <summary>Records the scripted player's rounds and writes a line for each.</summary>
public sealed class PlayerTimeline
{
    const string Heading =
        "minute  run  seconds  depth  line  power  level      exp  ore  bombs    haul  earned   coins  ending       bought; claimed; unlocked; found";

    readonly HashSet<string> _knownBombs = [];
    double _start = Clock.RealNowExact;
    readonly Firsts _firsts = new();
    float _lastFind, _longestGap, _lastObserved;
    int? _lastCoins;

    /// <summary>Raised with each line of the table.</summary>
    public event Action<string>? Written;

    public float Seconds => (float)(Clock.RealNowExact - _start);
    /// <summary>In seconds.</summary>
    public float LongestWithoutFind => Math.Max(_longestGap, Seconds - _lastFind);
    public PlayerRound Round { get; private set; } = new(1, 0);
    public List<PlayerRound> Finished { get; } = [];
    public PlayerActs Acts { get; } = new();

    /// <summary>Call it after a restart of the game, because its clock starts again at 0.</summary>
    public void Resume()
    {
        _start = Clock.RealNowExact - _lastObserved;
        if (Round.TooWeakDepth > 0) Round.Ending ??= RunEnding.Quit;
        if (PlayerStatus.IsInRun) FinishRound();
    }

    public void Observe()
    {
        _lastObserved = Seconds;
        if (!PlayerStatus.IsInRun && !PlayerStatus.IsAtBase) return;
        Round.Earned += Math.Max(0, PlayerStatus.Coins - _lastCoins ?? 0);
        _lastCoins = PlayerStatus.Coins;
        Acts.Observe(Seconds);
        _firsts.Look().ForEach(NoteFirst);
        if (PlayerStatus.IsInRun && Round.Ending is null)
        {
            Round.RunSeconds = Seconds - Round.Start;
            Round.Depth = Math.Max(Round.Depth, PlayerStatus.Depth);
            (Round.Pieces, Round.BombsLeft) = (PlayerStatus.PiecesCarried, PlayerStatus.DefaultBombsLeft);
            if (Round.TooWeakDepth == 0)
                (Round.TooWeakDepth, Round.Level, Round.Power) = (PlayerStatus.TooWeakDepth, PlayerStatus.Level, PlayerStatus.Power);
        }
        // If the player is back without having decided to go home, the unit was wrecked.
        if (PlayerStatus.IsAtBase && Round.TooWeakDepth > 0) Round.Ending ??= RunEnding.Wrecked;
    }

    public void NoteFind(string name)
    {
        Round.Found.Add(name);
        (_longestGap, _lastFind) = (LongestWithoutFind, Seconds);
        Acts.Current?.Finds.Note(Seconds);
        if (_firsts.Add(name)) NoteFirst(name);
    }

    void NoteFirst(string name)
    {
        Acts.Current?.Firsts.Note(Seconds);
        Written?.Invoke($"{Seconds / 60,6:0.0} ++ {name}");
    }

    /// <summary>Writes the line of the round and starts the next one.</summary>
    public void FinishRound()
    {
        var round = Round;
        Round = new(round.Ending is null ? round.Number : round.Number + 1, Seconds);
        if (round.Ending is null) return;

        if (PlayerStatus.Level > round.Level) round.Unlocked.Add($"level {PlayerStatus.Level}");
        round.Unlocked.AddRange(PlayerStatus.UnlockedSpecialBombs.Select(bomb => bomb.name).Where(_knownBombs.Add));
        if (Finished.Count == 0) Written?.Invoke(Heading);
        Finished.Add(round);
        Acts.Add(round, Seconds);
        Written?.Invoke(
            $"{Seconds / 60,6:0.0} {round.Number,4} {round.RunSeconds,8:0} {round.Depth,6:0} {round.TooWeakDepth,5:0} {round.Power,6:0} " +
                $"{round.Level,6} {PlayerStatus.Experience.TotalExpCount,8} {round.Pieces,4} {round.BombsLeft,6} " +
                $"{round.Haul,7} {round.Earned,7} {PlayerStatus.Coins,7}  {round.Ending,-12} " +
                string.Join("; ",
                    new[] { round.Bought, round.Claimed, round.Unlocked, round.Found }.Where(list => list.Count > 0).Select(Tally)));
    }

    /// <summary>Summarizes the finished rounds, with the average haul of each level and a table of the acts.</summary>
    public string Summary() =>
        $"{Finished.Count} runs of {Finished.Average(round => round.RunSeconds):0} s in {Seconds / 60:0} minutes, " +
        $"{Finished.Count(round => round.Bought.Count > 0)} with a purchase; depth {Finished.Max(round => round.Depth):0}, " +
        $"Power {PlayerStatus.Power:0}, level {PlayerStatus.Level}; at most {LongestWithoutFind:0} s without a find. Hauls by level: " +
        string.Join(", ", Finished.GroupBy(round => round.Level).Select(level => $"{level.Key}: {level.Average(round => round.Haul):0}")) +
        $"\n{Acts.Table()}";

    static string Tally(List<string> names) =>
        string.Join(", ", names.CountBy(name => name).Select(name => name.Value > 1 ? $"{name.Value} {name.Key}" : name.Key));
}
