namespace Blastrix;

/// <summary>Divides the scripted player's timeline into the acts of the story, and summarizes each one.</summary>
public sealed class PlayerActs
{
    const string Heading = "act  minutes  level  power  runs  seconds  buying  nothing new  no find  longest stay  waits  tickets  wrecks";
    /// <summary>The maximum time without something new, in seconds, during the first hour and afterwards.</summary>
    const float EarlyPatience = 300, LatePatience = 600, Hour = 3600;
    const float MinBuyingShare = 0.8f;

    /// <summary>The story stop with which each act ends.</summary>
    static readonly string[] _ends = ["EnergyCellStory", "BringEnergyCell", "RazivodStory", "RocketStory", "FindLavaSkin", "ReachCore"];
    static readonly float[] _plannedMinutes = [60, 40, 45, 30, 55, 15];

    bool _isOver;

    public List<PlayerAct> All { get; } = [];
    /// <summary>Null until the player has a unit.</summary>
    public PlayerAct? Current => All.LastOrDefault();

    public void Observe(float now)
    {
        if (Current is { } act)
        {
            if (_isOver) return;
            _isOver = act.Number == _ends.Length && HasEnded(act.Number);
            (act.End, act.Level, act.Power, act.Tickets) = (now, PlayerStatus.Level, PlayerStatus.Power, PlayerStatus.Tickets);
            if (act.Number < _ends.Length && HasEnded(act.Number)) All.Add(new(act.Number + 1, now, act));
        }
        else All.Add(new(Enumerable.Range(1, _ends.Length).FirstOrDefault(number => !HasEnded(number), _ends.Length), now, null));
    }

    static bool HasEnded(int act) => Array.Find(StoryRoute.Stops, stop => stop.Name == _ends[act - 1])!.IsDone();

    /// <summary>A round belongs to the act in which its run started.</summary>
    public void Add(PlayerRound round, float now)
    {
        var act = All.FindLast(act => act.Start <= round.Start) ?? All[0];
        act.Rounds.Add(round);
        act.LongestStay = Math.Max(act.LongestStay, now - round.Start - round.RunSeconds);
    }

    /// <summary>Returns where a complete story has deviated from the intended pace.</summary>
    public IEnumerable<string> Faults()
    {
        foreach (var act in All)
        {
            var (planned, withoutFind) = (_plannedMinutes[act.Number - 1], act.Finds.LongestUntil(act.End));
            if (Math.Abs(act.Minutes - planned) > planned / 3)
                yield return $"Act {act.Number} takes {act.Minutes:0.0} minutes instead of {planned}.";
            if (act.Waits > 0) yield return $"Act {act.Number} makes the player wait for energy.";
            if (act.Number == 1 && withoutFind > EarlyPatience) yield return $"Act 1 goes {withoutFind:0} s without a find.";
            foreach (var (from, seconds) in act.Firsts.All.Where(
                gap => gap.Seconds > (gap.From + EarlyPatience < Hour ? EarlyPatience : LatePatience)))
                yield return $"Nothing is new for {seconds:0} s from minute {from / 60:0.0} on.";
        }
        var (buying, returns) = (All.Sum(act => act.BuyingReturns), All.Sum(act => act.Returns));
        if (buying < MinBuyingShare * returns) yield return $"Only {buying} of {returns} returns buy something.";
    }

    public string Table() => string.Join('\n', All.Select(act =>
        $"{act.Number,3} {act.Minutes,8:0.0} {act.Level,6} {act.Power,6:0} {act.Rounds.Count,5} " +
        $"{act.Rounds.Sum(round => round.RunSeconds) / Math.Max(1, act.Rounds.Count),8:0} {act.BuyingReturns,4}/{act.Returns,-2} " +
        $"{act.Firsts.LongestUntil(act.End),10:0} s {act.Finds.LongestUntil(act.End),6:0} s {act.LongestStay,11:0} s {act.Waits,6} {act.Tickets,8} {act.Wrecks,7}").Prepend(Heading));
}

/// <summary>One act, as played by the scripted player. Times are seconds on its timeline.</summary>
public sealed class PlayerAct(int number, float start, PlayerAct? before)
{
    /// <summary>If the energy runs out within this time, the run has started with cells that were not full.</summary>
    const float ShortRun = 60;

    public int Number => number;
    public float Start { get; } = start;
    public float End { get; set; } = start;
    public float Minutes => (End - Start) / 60;
    /// <summary>The player's level at its end, counted from 0.</summary>
    public int Level { get; set; }
    public float Power { get; set; }
    /// <summary>The number of tickets at its end.</summary>
    public int Tickets { get; set; }
    public int Wrecks => Rounds.Count(round => round.Ending == RunEnding.Wrecked);
    public List<PlayerRound> Rounds { get; } = [];
    /// <summary>Runs during which the game was closed do not count.</summary>
    public int Returns => Rounds.Count(round => round.Ending != RunEnding.Quit);
    /// <summary>Returns with a purchase. Boxes and mission rewards do not count.</summary>
    public int BuyingReturns => Rounds.Count(round => round.Ending != RunEnding.Quit && round.Bought.Count > 0);
    /// <summary>The longest time at the base between two runs.</summary>
    public float LongestStay { get; set; }
    /// <summary>The number of runs before which the player should have waited for energy.</summary>
    public int Waits => Rounds.Count(round => round is { Ending: RunEnding.OutOfEnergy, RunSeconds: < ShortRun });
    public Gaps Firsts { get; } = new(before?.Firsts.Last ?? start);
    public Gaps Finds { get; } = new(before?.Finds.Last ?? start);
}

/// <summary>Measures the times between events of one kind.</summary>
public sealed class Gaps(float start)
{
    public List<(float From, float Seconds)> All { get; } = [];
    public float Last { get; private set; } = start;

    public void Note(float now)
    {
        All.Add((Last, now - Last));
        Last = now;
    }

    public float LongestUntil(float end) => All.Select(gap => gap.Seconds).Append(end - Last).Max();
}
