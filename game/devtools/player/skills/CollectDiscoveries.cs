namespace Blastrix;

/// <summary>Opens the discovery book once per stay at the base if it has a badge, and collects the rewards of each chapter.</summary>
sealed class CollectDiscoveries : Skill
{
    const string Close = "DiscoveryBook/Close", Collect = "CollectAll";

    static readonly string[] _chapters = ["Ores", "Artifacts", "Fossils"];

    PlayerRound? _visited;

    public override bool IsDue => Hands.CanPush(Close) || _visited != Round && IsInMenu && Hands.CanPush("Book") && _chapters.Any(HasNews);

    static bool HasNews(string chapter) => DataSetRegistry<DS_DiscoveryEventGlobal>.GetGlobalData(chapter).HasCollectableRewards;

    public override async Task Act()
    {
        if (_visited != Round) (_visited, _) = (Round, Hands.CanPush(Close) || await Hands.Push("Book"));
        else if (Hands.CanPush(Collect) && await Hands.Push(Collect)) Round.Claimed.Add("discovery");
        else if (_chapters.FirstOrDefault(HasNews) is { } chapter) await Hands.Push($"{chapter}Tab");
        else await Hands.Push(Close);
        await Hands.Wait(1);
    }
}
