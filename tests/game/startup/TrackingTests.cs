/*
 * Checks how the answer to the tracking question reaches the global flags, the advertiser setting
 * and the event journal. The same answer goes through three receivers in turn: a handler with a
 * callback, a listener with the same flags, and a component that opens the journal. The flags are
 * cleared between the first two, so each has to set them itself.
 */
using Engine;

namespace Blastrix.Tests;

public class TrackingTests : GameStart
{
    /// <summary>
    /// Just the answer 3 permits telling the advertisers. The 4 must leave the flags unset and the
    /// callback uncalled.
    /// </summary>
    [Theory]
    [InlineData(0, "TrackingNotDetermined", 0)]
    [InlineData(2, "TrackingDenied", 0)]
    [InlineData(3, "TrackingAuthorized", 1)]
    [InlineData(4, "", 0)] // not a valid answer
    public void Advertisers_are_told_of_the_player_only_with_his_leave(int answer, string expected, int isTold)
    {
        // These members go into both assets below, so handler and listener write to the same four
        // global flags.
        const string flags = """
            "notDeterminedCVK": { "key": "TrackingNotDetermined", "address": "Global" }, "restrictedCVK": { "key": "TrackingRestricted", "address": "Global" },
            "deniedCVK": { "key": "TrackingDenied", "address": "Global" }, "authorizedCVK": { "key": "TrackingAuthorized", "address": "Global" }
            """;
        Start(null,
            ContentFile.FromText("Question.json", $$"""{ "type": "AdjustSOATTHandler", {{flags}} }"""),
            ContentFile.FromText("Listener.json", $$"""{ "type": "GameAnalyticsSOATTListener", {{flags}} }"""));
        Until("ApplicationPrepared");
        TrackingPrompt.Answer = (TrackingAuthorization)answer;
        var isAnswered = false;
        Assets.Find<AdjustSOATTHandler>("Question")!.HandleATT(() => isAnswered = true, null);

        string[] switches = ["TrackingNotDetermined", "TrackingRestricted", "TrackingDenied", "TrackingAuthorized"];
        Assert.Equal(expected, Answered());
        Assert.Equal((expected != "", isTold), (isAnswered, DS_DatahashGlobal.GlobalSingle.AdvertiserTrackingEnabled));

        foreach (var key in switches) DataSetRegistry<IVar<bool>>.GetGlobalData(key).Value = false;
        TrackingPrompt.Ask(Assets.Find<GameAnalyticsSOATTListener>("Listener")!);
        Assert.Equal(expected, Answered());

        // Any answer opens the journal.
        EventJournal.Install();
        // A refusal opens the journal too, since it is a valid answer. After the 4 it has to stay
        // closed.
        TrackingPrompt.Ask(new SceneObject("Listener").AddComponent<GameAnalyticsATTListener>());
        Assert.Equal(expected != "", ((EventJournal)GlobalServices.GetService<IAnalytics>()).HasBegun);

        // Joins the names of the flags that are set. Two flags at once would give two names and
        // fail the comparison, so this also proves that an answer sets no more than one.
        string Answered() => string.Join(' ', switches.Where(key => DataSetRegistry<IVar<bool>>.GetGlobalData(key).Value));
    }
}
