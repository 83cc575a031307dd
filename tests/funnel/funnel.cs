// Draws the funnel of the story from journals of analytics events: how many players reach each step, and how many runs, minutes and deaths
// it takes on average. Each file is the journal of one player. dotnet run tests/funnel/funnel.cs -- JOURNAL...
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

string[] steps =
[
    "MiniMap", "RescueRobot", "FindSonar", "EnergyCellStory", "FindEnergyCell", "BringEnergyCell", "RazivodStory", "FindWings",
    "DefeatRazivod",
    "RocketStory", "FindRocket", "LaunchRocket", "FindLavaSkin", "PassLavaGate", "ReachCore",
];

var players = args.Select(Read).ToList();
Console.WriteLine("step             players   minute  minutes   runs  deaths");
for (var i = 0; i < steps.Length; i++)
{
    var reached = players.Where(player => player.ContainsKey(steps[i])).ToList();
    if (reached.Count == 0) continue;
    var since = reached.ConvertAll(player => steps[..i].Reverse().Where(player.ContainsKey).Select(step => player[step]).FirstOrDefault());
    double Average(Func<Progress, double> number) => reached.Average(player => number(player[steps[i]])) - since.Average(number);
    var minutes = Average(progress => progress.Minutes);
    Console.WriteLine($"{steps[i],-16} {reached.Count,7} {reached.Average(player => player[steps[i]].Minutes),8:0.0} {minutes,8:0.0} " +
        $"{Average(progress => progress.Runs),6:0.#} {Average(progress => progress.Deaths),7:0.#}  {new string('#', (int)Math.Ceiling(minutes))}");
}

// Returns the player's progress when each step was first completed.
static Dictionary<string, Progress> Read(string path)
{
    var completed = new Dictionary<string, Progress>();
    var (seconds, runs, deaths) = (0.0, 0, 0);
    (DateTime Time, double Played)? last = null;
    var isNewSession = false;
    foreach (var line in File.ReadLines(path).Select(TryParse).OfType<JsonNode>())
    {
        var name = (string)line["event"]!;
        isNewSession |= name is "start" or "session";
        if (line["seconds"] is { } played)
        {
            // The clock also runs while the game is paused, but only the play time tells how much a new session continues.
            var now = (Time: (DateTime)line["time"]!, Played: (double)played);
            if (last is { } before)
                seconds += isNewSession ? Math.Max(0, now.Played - before.Played) : (now.Time - before.Time).TotalSeconds;
            (last, isNewSession) = (now, false);
        }
        if ((string?)line["kind"] == "progression" && name.StartsWith("Start:")) runs = int.Parse(name["Start:".Length..]);
        if (name.StartsWith("Died:")) deaths++;
        if (Regex.Match(name,
            @"^(Missions:MissionCompleted:Mission_|Missions:MissionSectionUnlocked:|Discover:)(\w+)") is { Success: true } step)
            completed.TryAdd(step.Groups[2].Value, new(seconds / 60, runs, deaths));
    }
    return completed;
}

static JsonNode? TryParse(string line)
{
    try { return JsonNode.Parse(line); }
    catch (System.Text.Json.JsonException) { return null; }
}

readonly record struct Progress(double Minutes, int Runs, int Deaths);
