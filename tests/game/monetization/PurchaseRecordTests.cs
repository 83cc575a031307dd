using Engine;

namespace Blastrix.Tests;

/// <summary>The purchases and subscriptions in the player's cloud documents.</summary>
public class PurchaseRecordTests : GameStart
{
    static DS_BlastrixIAPPurchaseData Purchases => DS_BlastrixIAPPurchaseData.GlobalSingle;
    static Dictionary<string, object?> Read(string table) =>
        GlobalServices.GetService<IFirebaseFireStoreService>().GetDocument(table).Result.Data!;

    [Fact]
    public void Purchases_reach_the_cloud_once_the_player_is_signed_in_and_come_back_from_there()
    {
        Start();
        Until("ApplicationPrepared");
        Purchases.AddPurchaseData(new() { TransactionID = "first", ProductKey = "Gears", PriceAmount = 499, PurchaseDateString = "2026" });
        ExpectError("Transaction ID is null or empty");
        Purchases.AddPurchaseData(new());

        Assert.False(GlobalServices.GetService<IAuthenticationService>().IsSignedIn);
        Quit();
        Start();
        Until("GameModeStarted");
        Assert.True(game.Until(() => GlobalServices.GetService<IAuthenticationService>().IsSignedIn, 5));
        Purchases.AddPurchaseData(new() { TransactionID = "second" });
        game.Seconds(1);

        var document = Read("IAPPurchases");
        Assert.Equal(["first", "second"], document.Keys.Where(key => key != "UpdateTime").Order());
        var first = (Dictionary<string, object?>)document["first"]!;
        Assert.Equal(36, first.Count);
        Assert.Equal(("Gears", 499L, "2026"), (first["ProductKey"], Convert.ToInt64(first["PriceAmount"]), first["PurchaseDate"]));

        Purchases.Purchases.Clear();
        document["UpdateTime"] = 123L;
        Purchases.OnVariablesFetched(document);
        Assert.Equal(["first", "second"], Purchases.Purchases.Keys.Order());
        Assert.Equal((499, "2026"), (Purchases.Purchases["first"].PriceAmount, Purchases.Purchases["first"].PurchaseDateString));
    }

    [Fact]
    public void A_subscription_of_an_older_save_goes_on()
    {
        var (old, end) = (new SaveStore(saves), new DateTime(2031, 2, 3, 0, 0, 0, DateTimeKind.Utc));
        var save = new SubscriptionItemSave { ItemKey = "Club", IsSubscriptionActive = true, SubscriptionEndDate = end };
        save.CollectedNonConsumableRewards["Pass"] = 2;
        old.Save("Global-DS_DefaultSubscriptionSaveProvider", "Default.save",
            new DS_DefaultSubscriptionSaveProvider { SubscriptionItemSaves = [save] });
        old.Flush();

        Start();
        Until("ApplicationPrepared");
        var moved = Assert.Single(GlobalDataSets.GetDataSet<DS_BlastrixIAPSubscriptionSaveProvider>().SubscriptionItemSaves,
            club => club.ItemKey == "Club");
        Assert.Equal((end, 2), (moved.SubscriptionEndDate, moved.CollectedNonConsumableRewards["Pass"]));
    }

    [Fact]
    public void A_lent_item_counts_as_a_change_and_each_subscription_has_fields_of_its_own()
    {
        Start();
        Until("ApplicationPrepared");
        var item = Item("Gold");
        var save = new CloudSyncSubscriptionItemSave { ItemKey = item.Key };
        Assert.Empty(save.GetAllDataForInitialPush());

        save = new() { ItemKey = item.Key, RepresentedItemKey = item };
        Assert.Contains(save.GetAllDataForInitialPush(), field => field.Name == "Gold_IsSubscriptionActive");
        Assert.DoesNotContain(save.GetPushedData(), field => field.Name == "Gold_CollectedNonConsumableRewards");
        save.CollectedNonConsumableRewards["Pass"] = 1;
        Assert.Contains(save.GetPushedData(), field => field.Name == "Gold_CollectedNonConsumableRewards");
    }
}

public class PurchaseDataTests
{
    [Theory]
    [InlineData(1L, true)]
    [InlineData("True", true)]
    [InlineData("false", false)]
    [InlineData(0L, false)]
    [InlineData(7L, false)]
    [InlineData("yes", true)] // unreadable: the value is kept
    [InlineData(null, true)]
    public void A_flag_is_read_from_whatever_the_cloud_made_of_it(object? value, bool expected)
    {
        var purchase = new BlastrixPurchaseData { IsFirstPurchase = true, PlayTime = 5, Map = "Moon" };
        purchase.ParseDictionary(new() { ["IsFirstPurchase"] = value, ["PlayTime"] = "12", ["Map"] = null });
        Assert.Equal((expected, 12, "Moon"), (purchase.IsFirstPurchase, purchase.PlayTime, purchase.Map));
    }
}
