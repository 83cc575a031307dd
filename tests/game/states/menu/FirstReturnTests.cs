using Engine;

namespace Blastrix.Tests;

/// <summary>The scripted player starts a new game and comes home a few times.</summary>
public class FirstReturnTests(ITestOutputHelper output) : GameStart
{
    const int Returns = 12;

    static DS_MenuPanel? Menu => Objects.FindFirst<MNF_MenuPanel>()?.GetComponent<IActor>()?.GetDataSet<DS_MenuPanel>();

    /// <summary>What the player can use at the base.</summary>
    static IEnumerable<string> Parts =>
        Objects.FindAll<FirstVisit>().Where(button => button.GetComponentInParent<EdgeColumnEntry>() is not { IsShown: false })
            .Select(button => button.sceneObject.name)
            .Concat(Menu!.MenuTabButtons.Where(tab => tab.TryGetDataSet<DS_MenuTabButton>() is { IsLocked: false })
                .Select(tab => tab.sceneObject.name))
            .Concat(DataSetRegistry<HomeSpinMachine>.TryGetGlobalData() is { IsThere: true } ? ["SpinMachine"] : []);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_base_opens_within_twelve_returns_whether_or_not_the_player_follows_each_hand(bool ignoresHands)
    {
        isNewcomer = true;
        consent = null;
        Start();
        var player = new ScriptedPlayer { IgnoresHands = ignoresHands };
        player.Timeline.Written += output.WriteLine;
        var (known, parts, popups) = (new HashSet<string>(), new List<string>[Returns + 1], new HashSet<string>[Returns + 1]);
        for (var run = 0; run <= Returns; run++) (parts[run], popups[run]) = ([], []);
        while (player.Timeline.Finished.Count < Returns)
        {
            player.Tick();
            game.Frames();
            if (!PlayerStatus.IsAtBase || Menu is null) continue;
            parts[player.Timeline.Round.Number].AddRange(Parts.Where(known.Add));
            popups[player.Timeline.Round.Number].UnionWith(Menu.MenuRunningTutorials);
        }
        for (var run = 1; run <= Returns; run++)
            output.WriteLine($"{run}  {string.Join(", ", parts[run]),-24} {string.Join(", ", popups[run])}");

        Assert.DoesNotContain("MissionTab", parts[1]);
        Assert.Contains("MissionTab", parts[2]);
        Assert.Superset(new HashSet<string> { "MissionTab", "ArmoryTab", "StoreTab", "Boxes", "Mailbox", "SpinMachine" }, known);
    }
}
