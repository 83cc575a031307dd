/*
 * Checks the icons handed out for currency and cards, and that equipment unlocks and tried skins
 * survive a sudden end of the game. The constructor starts the game and loads a map, and xUnit
 * builds a new instance for each test, so the global data sets are ready when a test body begins.
 * The icon tests go through IconOf, while the saving test ends the run itself and starts a second
 * one to read the data back.
 */
using Engine;

namespace Blastrix.Tests;

public class CurrencyAndEquipmentTests : SavedDig
{
    sealed record Requester(string RequestID, int RequestedItemCount) : IIconRequester
    {
        public string? Received { get; private set; }

        public void OnIconReceived(Sprite? icon) => Received = icon?.name;
    }

    public CurrencyAndEquipmentTests() => StartAndLoadMap();

    /// <summary>
    /// Requests and releases in one go, so the name has to arrive while RequestItemIcon runs. The
    /// result is null if no icon was delivered, and each call starts with the previous request
    /// released.
    /// </summary>
    static string? IconOf(DS_ItemIconGetter icons, string request, int count = 1)
    {
        var requester = new Requester(request, count);
        icons.RequestItemIcon(requester);
        icons.ReleaseItemIcon(requester);
        return requester.Received;
    }

    [Fact]
    public void Coins_pile_up_by_their_amount_and_take_turns_in_flight()
    {
        // The picture changes on reaching 100, as 99 still gives a single coin, and a count of -1
        // falls back to that single coin too.
        var icons = DS_BlastrixCurrencyProvider.CoinKey.GetDataSet<DS_ItemIconGetter>();
        Assert.Equal(["Coin", "CoinStack", "CoinPile", "Coin"],
            new[] { 99, 100, 5000, -1 }.Select(count => IconOf(icons, "Default", count)));
        // The fifth request repeats the first picture, which fits a rotation of four.
        var flying = Enumerable.Range(0, 5).Select(_ => IconOf(icons, "ItemFlow", 5000)).ToArray();
        Assert.NotEqual(flying[0], flying[1]);
        Assert.Equal(flying[0], flying[4]);
    }

    [Fact]
    public void A_card_borrows_its_items_icon_again_after_a_release()
    {
        var card = new SceneObject("Card").AddComponent<CoreActor>();
        card.SetDataSet(new RefVar<ItemKeyProvider> { Value = DS_BlastrixCurrencyProvider.UpgradeGearKey });
        var icons = new DS_ItemIconGetter { IconGetter = new IconGetter_ItemCard() };
        card.SetDataSet(icons);
        icons.Initialize("Card");
        // The same getter is asked twice because IconOf releases the icon in between, and the
        // release must not leave the getter empty.
        Assert.Equal("IconGear", IconOf(icons, "Default"));
        Assert.Equal("IconGear", IconOf(icons, "Default"));
    }

    [Fact]
    public void Unlocks_and_tried_skins_are_kept_once_and_saved_at_once_with_their_pending_upload()
    {
        var equipment = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        Assert.True(equipment.AddUnlockedEquipment("Bomb_Saw"));
        Assert.False(equipment.AddUnlockedEquipment("Bomb_Saw"));
        GlobalDataSets.GetDataSet<DS_PlayerShellSkinLogicPersistent>().AddEverSelectedBlastrix(["Red", "Blue", "Red"]);
        // Ending the run abruptly leaves only what was written during the two add calls.
        Kill();

        Start();
        Until("ApplicationPrepared"); // an upload may start shortly afterwards
        // The two skins in front were not added here. The second Bomb_Saw was refused, so it is
        // listed once.
        Assert.Equal(["Skin_Rusty", "Skin_Standard", "Bomb_Saw"], GlobalDataSets.GetDataSet<DS_UnlockedEquipments>().UnlockedEquipments);
        var skins = GlobalDataSets.GetDataSet<DS_PlayerShellSkinLogicPersistent>().EverSelectedBlastrixs;
        Assert.Equal(["Skin_Rusty", "Skin_Standard", "Red", "Blue"], skins);
        Assert.True(skins.IsDirty);
    }
}
