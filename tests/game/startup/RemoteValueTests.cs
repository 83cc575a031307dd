/*
 * Starts the game with a made-up file of remote values and checks which settings they reach.
 * Values builds that file from raw JSON members, and the base class feeds it into the start. The
 * other tests cover report addresses that must be refused and values that arrive after the game
 * has begun.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Remote values that change the game while it starts.</summary>
public class RemoteValueTests : GameStart
{
    /// <summary>
    /// The text is pasted between the braces as it is, so callers pass complete pairs with quotes
    /// and commas.
    /// </summary>
    static ContentFile Values(string values) =>
        ContentFile.FromText("startup/RemoteValues.json", $$"""{ "type": "RemoteValues", "values": { {{values}} } }""");

    static bool Flag(string key) => DataSetRegistry<IVar<bool>>.GetGlobalData(key).Value;

    [Fact]
    public void Valid_remote_values_change_the_game_and_invalid_ones_are_ignored()
    {
        ExpectError("while fetching remote value");
        // Eight values are sent as strings, even the numbers and the nested object. One of them,
        // "nonsense", is neither a number nor a truth value.
        Start(more: Values("""
            "RVPopup": "7", "AutoOrder": "-3", "Datahash": "https://reports.example/track", "ClimbBoost": "{ \"BaseTapMultiplier\": 0.5 }",
            "SpinEnabled": "0", "IAPCoinNewSystem": "nonsense", "InterstitialInterval": "45", "InterstitialStartTime": "12"
            """));
        Until("ApplicationPrepared");
        game.Frames();
        var tuned = DS_BlastrixGARemoteConfig.GlobalSingle;
        // The 7 selects the same popup type as the 1 in the test of late values, and -3 ends as
        // ManualOffAuto, which the journal below writes as AutoOrder_0.
        Assert.Equal((RewardedVideoABType.VideoOrTicketPopup, PlayerAutoExplodeSwitchOrderType.ManualOffAuto),
            (DS_BlastrixAds.GlobalSingle.RewardedVideoType, tuned.AutoExplodeSwitchOrder));
        // The sent object names just BaseTapMultiplier, so the 0.1 shows that a partial object
        // leaves the other numbers filled.
        Assert.Equal((0.5f, 0.1f), (tuned.ClimbBoostMultiplier.BaseTapMultiplier, tuned.ClimbBoostMultiplier.RapidTapIncrement));
        Assert.Equal((true, "https://reports.example/track"),
            (DS_DatahashGlobal.GlobalSingle.IsEnabled, DS_DatahashGlobal.GlobalSingle.Endpoint));
        Assert.Equal((false, false), (Flag("SpinEnabled"), Flag("IAPCoinNewSystem")));
        var rules = GlobalDataSets.GetDataSet<InterstitialConfigDataSet>();
        // The one interval of 45 sets two durations, and the start time is multiplied by 60: 12
        // becomes 720.
        Assert.Equal((45, 45, 720),
            (rules.MinInterstitialInterval, rules.AfterRVNoInterDuration, BrixStaticContent.ForcedInterstitialPlayTime));
        // Assert.Single also proves that the other seven values raised no error.
        Assert.Contains("something went wrong while fetching remote value, ", Assert.Single(errors));

        GlobalServices.GetService<IAnalytics>().Write("dig", ("depth", 7));
        var line = File.ReadAllLines(EventJournal.FilesSoFar().Last())[^1];
        foreach (var part in (string[])["\"event\":\"dig\"", "\"depth\":7", "AutoOrder_0", "\"dimension3\":\"1\""])
            Assert.Contains(part, line);

        var bomb = tuned.DefaultItemKeyProvider!.GetDataSet<DS_BombItem>();
        Assert.Equal(0.4f, bomb.ScreenShakeMultiplier);
        // The bomb reads this setting each time and divides it by 100, so 55 gives 0.55 at once,
        // without a new start.
        tuned.DefaultBombScreenShake = 55;
        Assert.Equal(0.55f, bomb.ScreenShakeMultiplier);
    }

    /// <summary>
    /// None of these begins with https, and each has to leave the endpoint empty as well as the
    /// reports switched off.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("http://reports.example/track")] // others could read the data
    [InlineData("reports.example")]
    [InlineData("file:///etc/passwd")]
    public void Reports_go_to_a_safe_address_or_nowhere(string address)
    {
        Start(more: Values($"\"Datahash\": \"{address}\""));
        Assert.Equal((false, ""), (DS_DatahashGlobal.GlobalSingle.IsEnabled, DS_DatahashGlobal.GlobalSingle.Endpoint));
    }

    [Fact]
    public void The_game_waits_for_late_values_only_a_while()
    {
        // Without the process that fetches them.
        var processes = File.ReadAllText(Path.Combine(Folders.Content, "startup/ServiceProcesses.json")).Replace("[\"Analytics\", ", "[")
            .Replace("\"BackendValues\", ", "");
        Start(more: ContentFile.FromText("startup/ServiceProcesses.json", processes));
        // The start goes on without the values after about five seconds on the real clock.
        Assert.InRange(Clock.RealNow, 5, 5.5f);
        Assert.Equal(RewardedVideoABType.RegularVideoOrTicket, DS_BlastrixAds.GlobalSingle.RewardedVideoType);
        Until("GameModeStarted");
        // Reads one more content file into the running game. It has to be read and begun before
        // Find can return the values and Use can apply them.
        Content.Read([ContentFile.FromText("Late.json", """{ "type": "RemoteValues", "values": { "RVPopup": "1" } }""")],
            typeof(Actor).Assembly, typeof(RemoteValues).Assembly);
        Content.Begin();
        Assets.Find<RemoteValues>("Late")!.Use();
        Assert.Equal(RewardedVideoABType.VideoOrTicketPopup, DS_BlastrixAds.GlobalSingle.RewardedVideoType);
        Assert.Empty(errors);
    }
}
