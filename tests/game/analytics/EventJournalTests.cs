using Engine;

namespace Blastrix.Tests;

/// <summary>The journal of events on the player's computer: consent, and what a line contains.</summary>
public class EventJournalTests : GameStart
{
    static string Text => string.Concat(EventJournal.FilesSoFar().Select(File.ReadAllText));

    static void Answer(bool notes)
    {
        DS_UserConsent_Persistent.GlobalSingle.AnalyticsConsentGranted = notes;
        DS_UserConsent.GlobalSingle.OnUserConsentFlowClosed.InvokeSafe();
    }

    void Begin()
    {
        Start();
        Until("ApplicationPrepared");
        game.Frames();
    }

    [Fact]
    public void Only_consent_keeps_a_journal_and_withdrawing_it_deletes_everything()
    {
        consent = "DenyAll";
        Begin();
        var events = GlobalServices.GetService<IDesignAnalytics>();
        events.SendDesign("Before");
        Assert.Empty(EventJournal.FilesSoFar());

        Answer(true);
        events.SendDesign("During");
        Assert.Contains("\"event\":\"start\"", Text);
        Assert.Contains("\"event\":\"During\",\"level\":0,\"coins\":0,\"seconds\":", Text);
        Assert.DoesNotContain("Before", Text);

        File.WriteAllText(EventJournal.FilePath + ".old", "");
        events.SendDesign("On its way to the disk");
        Answer(false);
        events.SendDesign("After");
        game.Frames(2);
        Assert.Empty(EventJournal.FilesSoFar());
    }

    [Fact]
    public void A_receipt_stays_secret()
    {
        Begin();
        GlobalServices.GetService<IDesignAnalytics>()
            .SendPurchase(new("USD", 499, "Consumable", "coins", "my_cart_type", "secret", "secret"));
        GlobalServices.GetService<IAttribution>().TrackSubscription(new("4.99", "USD", "club", "order-1", "secret", "secret"));
        Assert.Contains("order-1", Text);
        Assert.DoesNotContain("secret", Text);
    }
}
