/*
 * Plays through buying, upgrading, selling, waiting and unlocking in the shop with a few test
 * wares, and compares the displays with the player's inventory. A test starts the game with the
 * wares, shows either a blueprint of the shop or a stall assembled from JSON, and binds an item to
 * it. It then clicks buttons by their path and reads texts, visible objects and running states.
 * The helpers work on the one display that was shown last, so Show or ShowStall has to come first.
 * Many tests end with a kill and a new start, after which only the saved counts matter.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The shop's blueprints and states in the running game, with test products.</summary>
public class ShopDisplayTests : AdsGame
{
    /// <summary>
    /// Holds every data set that the shop displays can ask for. The JSON below fills these fields
    /// by name, and a ware that leaves one out keeps the empty default.
    /// </summary>
    public class TestWare : ItemKeyProviderDataSetContext
    {
        public DSInstaller<StringVar> Title = new();
        public DSInstaller<DS_LocalizedString> Tale = new();
        public DSInstaller<BuyAbleItemDataset> Buy = new();
        public DSInstaller<SellAbleItemDataset> Sell = new();
        public DSInstaller<UpgradeAbleItemDataset> Upgrade = new();
        public DSInstaller<TimeLockedItemDataset> Wait = new();
        public DSInstaller<DS_CombinedUpgradeItem> Plan = new();
        public DSInstaller<RefVar<ItemKeyProvider>> Opens = new();
        public override IDataSetInstaller[] GetInstallers() => [Title, Tale, Buy, Sell, Upgrade, Wait, Plan, Opens];
    }

    /// <summary>
    /// The Pick costs 10 times the curve's value at the number owned, so 10 with none, 20 with two
    /// and 90 with four, and each purchase gives two. Its second upgrade step is the only one that
    /// needs a gear. The Spade has two alternative prices, 500 coins or 2 gears, and one upgrade
    /// price of 5 coins that has to serve for all nine levels.
    /// </summary>
    const string Wares = """
        { "list": "TestWare", "assets": [
            { "name": "Pick", "keywords": [{ "Key": "ItemType", "StringValue": "Pick" }], "title": { "value": "Pick" }, "opens": { "value": "MagnetAbility" },
              "buy": { "AdditionCountsOnBuy": [2], "RequiredItems": [{ "ItemKey": "Coin", "itemCountProvider": {
                  "type": "InventoryIncrementalCountProvider", "baseCount": 10, "incrementCurve": [[0, 1], [2, 2], [4, 9]] } }] },
              "sell": { "GivenItems": [{ "ItemKey": "Coin", "count": 7 }] },
              "upgrade": { "maxUpgradeLevel": 3, "upgradeCosts": [
                  { "requiredItemKey": "Coin", "costArray": [100, 200, 300] }, { "requiredItemKey": "UpgradeGear", "costArray": [0, 1, 0] } ] },
              "wait": { "isPersistent": true, "itemUnlockHour": 26.5, "shortenTimeCostPerHour": 2 } },
            { "name": "Spade", "keywords": [{ "Key": "ItemType", "StringValue": "Spade" }], "title": { "value": "Spade" }, "tale": { "localizedString": "It digs." },
              "buy": { "requiredItemPacks": [[{ "ItemKey": "Coin", "count": 500 }], [{ "ItemKey": "UpgradeGear", "count": 2 }]] },
              "upgrade": { "maxUpgradeLevel": 9, "upgradeCosts": [{ "requiredItemKey": "Coin", "costArray": [5] }] } },
            { "name": "Handle", "keywords": [{ "Key": "ItemType", "StringValue": "Handle" }] } ] }
        """;

    // Plain buttons and a label, which each test connects.
    const string Stall = """
        { "blueprint": { "abstract": true, "rect": [0, 0, 9, 9],
            "components": [
              { "type": "CoreActor", "running": "Run", "stopOnFinish": false }, "CoreManifest", { "type": "BrixItemKeyManifest", "value": "Pick" } ],
            "children": [
              { "name": "Pay", "blueprint": "UiButton" }, { "name": "Watch", "blueprint": "UiButton" },
              { "name": "Text", "blueprint": "UiText" }, { "name": "Cost", "blueprint": "UiText" },
              { "name": "Run", "components": ["MultiStateComponent"] },
              { "name": "Yes", "components": ["MonoStateComponent"] }, { "name": "No", "components": ["MonoStateComponent"] } ] } }
        """;

    Actor display = null!;

    /// <summary>
    /// Sets the count rather than adding to it, so a test can state the exact amount that is needed
    /// next.
    /// </summary>
    static void Own(string item, int count) => Item(item).SetToDefaultInventory(count);

    /// <summary>
    /// Needed at every start, because a saved count of a test ware can only be read back if that
    /// ware is known again.
    /// </summary>
    static ContentFile[] Fixtures => [ContentFile.FromText("Wares.json", Wares), ContentFile.FromText("Stall.json", Stall)];

    void StartWithWares(params ContentFile[] more) => StartRun([.. Fixtures, .. more]);

    /// <summary>
    /// The item is bound after the initialization, when the display's data sets exist, and before
    /// the begin, so that the states already find it when they are entered.
    /// </summary>
    void Show(string blueprint, string item = "Pick")
    {
        display = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<Actor>()!;
        display.InitializeIfNot();
        Bind(item);
        display.BeginIfNot();
    }

    /// <summary>
    /// Extends the plain stall with the given manifests, and its "Run" child with the given states.
    /// Text passed as children is placed in front of "Run" and must therefore end with a comma.
    /// </summary>
    void ShowStall(string manifests, string states, string children = "", params ContentFile[] more)
    {
        StartWithWares([.. more, ContentFile.FromText("TestStall.json", $$"""
            { "blueprint": { "extends": "Stall", "components": [{{manifests}}], "children": [{{children}} { "name": "Run", "components": [{{states}}] }] } }
            """)]);
        Show("TestStall");
    }

    void Bind(string item) => display.GetDataSet<IVar<ItemKeyProvider>>().Value = Item(item);
    Transform At(string path) => display.transform.Find(path)!;
    string Text(string path) => At(path).GetComponent<Label>()!.Text;
    /// <summary>
    /// Looks at the object's own flag, which is why tests that care about a hidden parent ask for
    /// that parent as well.
    /// </summary>
    bool Shows(string path) => At(path).sceneObject.ActiveSelf;
    bool Runs(string path) => At(path).GetComponent<MonoStateComponent>()!.IsRunning;

    void Click(string path) => At(path).GetComponent<Button>()!.Click();

    /// <summary>
    /// Lets the clip run to its end. The wait afterwards leaves time for the reward to arrive.
    /// </summary>
    void WatchClip(string button)
    {
        Click(button);
        Assert.True(IsClipPlaying);
        Play("until gone Clip\nwait 2");
    }

    /// <summary>
    /// No orderly end takes place, so whatever a test reads afterwards must have been saved at the
    /// moment of the purchase. The stall is not loaded again, which leaves only items and counts to
    /// look at.
    /// </summary>
    void KillAndStart()
    {
        Kill();
        Start(more: Fixtures);
        Play("state Base");
    }

    [Fact]
    public void A_card_follows_purse_price_and_item_and_a_double_click_buys_once()
    {
        StartWithWares();
        List<ItemPurchaseArgs> purchases = [];
        EventRegistry<ItemPurchaseArgs>.Register("ItemPurchased", (_, purchase) => purchases.Add(purchase));
        // One coin less than the first price of 10.
        Own("Coin", 9);
        Show("ShopCard");
        Assert.True(Shows("Buy/Short") && !Shows("Buy/Pay"));

        Own("Coin", 100);
        Click("Buy/Pay");
        // 100 - 10 = 90 coins, and one purchase adds two pieces.
        Assert.Equal((90, 2), (Count("Coin"), Count("Pick")));
        Assert.Equal("20", Text("Buy/Pay/Price/Count"));

        // The remaining 70 coins would be enough for the old price, but not for the new one.
        Click("Buy/Pay");
        // The second click paid 20 and brought the number of pieces to four, so the curve now
        // gives 10 * 9 = 90.
        Assert.Equal("90", Text("Buy/Short/Price/Count"));
        Assert.True(Shows("Buy/Short") && !Shows("Buy/Pay"));

        var (icon, number) = ((RectTransform)At("Buy/Short/Price/Icon"), (RectTransform)At("Buy/Short/Price/Count"));
        // Between the centres lie half of each width and a gap of 16, so icon and number sit side
        // by side whatever the length of the number.
        Assert.Equal((icon.Size.X + number.Size.X) / 2 + 16, number.LocalPosition.X - icon.LocalPosition.X, 0.1f);

        // With 70 coins the first price of 500 is out of reach, so the purchase has to settle on
        // the second pack, which asks for two gears.
        Own("UpgradeGear", 2);
        Bind("Spade");
        Click("Buy/Pay");
        // Two purchases of the Pick and one of the Spade.
        Assert.Equal(3, purchases.Count);
        Assert.Equal(Item("UpgradeGear"), purchases[^1].RequiredItems![0].ItemKey);

        KillAndStart();
        Assert.Equal((70, 0, 4, 1), (Count("Coin"), Count("UpgradeGear"), Count("Pick"), Count("Spade")));
    }

    [Fact]
    public void A_sheet_upgrades_to_the_top_and_shows_only_the_costs_of_the_next_step()
    {
        StartWithWares();
        List<int> levels = [];
        EventRegistry<UpgradedArgs>.Register("ItemUpgraded", (_, upgrade) => levels.Add(upgrade.UpgradedLevel));
        Own("Coin", 1000);
        Show("ShopUpgradeSheet");
        // The first step costs 100 coins and 0 gears, and a cost of zero must not be shown.
        Assert.False(Shows("Upgrade/Pay/Price/SecondCount"));
        Assert.False(Shows("Upgrade/Pay/Price/SecondIcon"));

        Click("Upgrade/Pay");
        // The shown level is one above the number of upgrades made.
        Assert.Equal("Level 2", Text("Level/Count"));
        // The coins would suffice for the second step, but it also needs a gear, and the player
        // has none.
        Assert.True(Shows("Upgrade/Short") && Shows("Upgrade/Short/Price/SecondCount") && Shows("Upgrade/Short/Price/SecondIcon"));

        // The Spade needs only 5 coins, so switching to it and back shows that the price is worked
        // out anew for each item.
        Bind("Spade");
        Assert.True(Shows("Upgrade/Pay"));
        Bind("Pick");
        Own("UpgradeGear", 1);
        // Two steps are bought together for 200 + 300 coins and 1 + 0 gears.
        display.GetDataSet<DS_ItemDisplayUpgradeAble>().UpgradeCount = 2;
        Assert.Equal("500", Text("Upgrade/Pay/Price/Count"));
        Click("Upgrade/Pay");
        Assert.True(Shows("Upgrade/Maxed") && !Shows("Upgrade/Pay") && !Shows("Upgrade/Short"));
        // The top is reached and the button hidden, so this click must not add another level to
        // the list.
        Click("Upgrade/Pay");
        // Each entry is the level after the upgrade, and the double step reports once, with 3.
        Assert.Equal([1, 3], levels);

        KillAndStart();
        // 1000 - 100 - 500 = 400 coins, and the level of 3 is stored as the count of the Pick.
        Assert.Equal((400, 0, 3), (Count("Coin"), Count("UpgradeGear"), Count("Pick")));
    }

    [Fact]
    public void A_clip_pays_for_the_item_that_was_clicked_and_a_skipped_one_for_nothing()
    {
        ShowStall("""
            { "type": "MNF_ItemDisplayBuyAble", "RVBuyButtons": ["Watch"] }, { "type": "MNF_ItemDisplayUpgradeAble", "RVUpgradeButtons": ["Pay"] }
            """, """ "ItemDisplayRVBuyState", "ItemDisplayRVUpgradeState" """);
        Click("Watch");
        // Closes the clip before its end, which must bring no reward.
        Play("push Clip/Close\nuntil gone Clip\nwait 2");
        Assert.Equal(0, Count("Pick"));

        Click("Watch");
        // The display moves to another item and stops while the clip is still playing. The reward
        // belongs to the Pick all the same, because that was bound at the click.
        Bind("Spade");
        display.StopIfNot();
        Play("until gone Clip\nwait 2");
        display.BeginIfNot();
        // The Spade is bound now, so this clip pays for a level of the Spade.
        WatchClip("Pay");
        KillAndStart();
        Assert.Equal((3, 1), (Count("Pick"), Count("Spade")));
    }

    [Fact]
    public void A_combined_upgrade_is_saved_whole_and_takes_its_price_from_the_item_shown()
    {
        ShowStall("""{ "type": "MNF_ItemDisplayUpgradeAble", "NormalUpgradeButtons": ["Pay"], "RVUpgradeButtons": ["Watch"], "UpgradeLevelTexts": ["Text"] }""",
            """ "ItemDisplayNormalCombinedUpgradeState", "ItemDisplayRVCombinedUpgradeState", "ItemDisplayCombinedUpgradeAbleSetLevelTextsState" """);
        // The combined upgrade does not name the Handle directly. This getter looks for an item
        // under the key "PowerItem", and the next statement stores the Handle under that key in
        // the Spade's own context.
        var handle = new UpgradeKeyGetter_RefVar();
        handle.TryConvertToTypeCode("PowerItem");
        Item("Spade").GetDefaultKeeperItemContext()
            .SetDataSet<IVar<ItemKeyProvider>>(new RefVar<ItemKeyProvider> { Value = Item("Handle") }, "PowerItem");
        Item("Spade").GetDataSet<DS_CombinedUpgradeItem>().UpgradePacks = [new() { UpgradedFields = [handle], UpgurededLevelCount = 5 }];
        List<int> levelsBefore = [];
        EventRegistry<CombinedUpgradeArgs>.Register("CombinedUpgraded", (_, step) => levelsBefore.Add(step.UpgradedLevel));

        Own("Coin", 100);
        Bind("Spade");
        // The first step is paid by the clip and the second one with 5 coins.
        WatchClip("Watch");
        Click("Pay");
        Assert.Equal("2", Text("Text"));
        // Here the event carries the level before the step, unlike "ItemUpgraded", which reports
        // the level reached.
        Assert.Equal([0, 1], levelsBefore);
        KillAndStart();
        // Only the second step took coins, 100 - 5 = 95, and each step raised both the Spade and
        // the Handle by one.
        Assert.Equal((95, 2, 2), (Count("Coin"), Count("Spade"), Count("Handle")));
    }

    [Fact]
    public void A_wait_counts_down_and_buying_it_off_saves_the_payment()
    {
        ShowStall("""{ "type": "MNF_ItemDisplayUnlockAble", "NormalBuyButtons": ["Pay"], "RemainingTimeTexts": ["Text"], "UnlockCostTexts": ["Cost"] }""",
            """{ "type": "TimeLockedItemSM", "lockedState": "Locked", "unlockedState": "Yes" }""", """
            { "name": "Locked", "components": [
                "MultiStateComponent", "ItemDisplayTimeLockedSetCostTextState", "ItemDisplayTimeLockedSetRemainingTextState",
                { "type": "ItemDisplayTimeLockedNormalBuyState", "currencyKP": "Coin" } ] },
            """);
        // The wait is 26.5 hours, and a moment of it has already passed, so the clock shows just
        // under 26:30.
        Assert.StartsWith("26:29:", Text("Text"));
        // 26.5 hours at 2 coins each make 53, so the 52 coins set next are one too few.
        Assert.Equal("53", Text("Cost"));
        Own("Coin", 52);
        Click("Pay");
        Assert.True(Runs("Locked"));

        // Just under 2.5 hours are left after this, which cost 5 coins. The short wait lets the
        // text catch up with the new time.
        Play("later 24 hours\nwait 1.1");
        Assert.StartsWith("02:29:", Text("Text"));
        Click("Pay");
        Assert.True(Runs("Yes"));
        KillAndStart();
        // 52 - 5 = 47, so the refused click took nothing, and the payment was saved along with the
        // unlocked state.
        Assert.Equal(47, Count("Coin"));
        Assert.True(Item("Pick").GetDataSet<TimeLockedItemDataset>().IsUnlocked);
    }

    [Fact]
    public void Selling_the_last_piece_leaves_the_branch_for_owners()
    {
        ShowStall("""{ "type": "MNF_ItemDisplaySellAble", "SellButtons": ["Pay"], "DisplayFields": [{ "Texts": ["Text"] }, { "Texts": ["Cost"] }] }""", """
            "ItemDisplaySellState", "ItemDisplaySetSellTextsState", "ItemDisplaySetSellIconsState",
            { "type": "InventoryContainsItemSM", "containsState": "Yes", "notContainsState": "No" }
            """);
        Assert.Equal("7", Text("Text"));
        // The sale gives only one kind of item, so the second display field has nothing to show
        // and is hidden.
        Assert.False(Shows("Cost"));
        // Starting from zero makes the 7 coins below the proceeds of this one sale.
        Own("Coin", 0);
        Own("Pick", 1);
        Assert.True(Runs("Yes"));
        Click("Pay");
        Assert.Equal((7, 0), (Count("Coin"), Count("Pick")));
        // The state machine has to leave "Yes" by itself when the count falls to zero, without a
        // new begin.
        Assert.True(Runs("No"));
    }

    [Fact]
    public void Conditions_texts_and_count_events_move_on_to_a_new_item()
    {
        ShowStall("""
            { "type": "MNF_LabelGUIList", "list": ["Text"] }, { "type": "MNF_TarvosTextList", "list": ["Signs/A", "Signs/B"] },
            { "type": "MNF_TarvosTextVariable", "value": "Signs/C" }, { "type": "BrixTarvosTextManifest", "TarvosText": "Signs/D" },
            { "type": "BrixTarvosTextManifest", "Key": "Tale", "TarvosText": "Signs/E" },
            { "type": "StringVarManifest", "value": "ItemType=Spade" }
            """, """
            "ItemDisplaySetTextState", "ItemDisplayStringListState", "ItemDisplayStringState", "SetItemNameState",
            { "type": "SetItemLocalizedStringEntryState", "tarvosTextDataset": "Tale" },
            { "type": "SM_IsItemKeyEquals", "compareByString": true, "equal": "Yes", "notEqual": "No" },
            { "type": "SM_BuyableItemValidIndex", "consideredCostPackIndex": 1, "validIndexState": "Second", "inValidIndexState": { "isEmptyState": true } },
            { "type": "OnItemCountChangeIActorEventState", "event": { "key": "DisplayUnlocked", "address": "Global" } }
            """, $$"""
            { "name": "Second", "components": ["MonoStateComponent"] },
            { "name": "Signs", "children": [{{string.Join(',', "ABCDE".Select(name => $$"""{ "name": "{{name}}", "components": ["TarvosText"] }"""))}}] },
            """, ContentFile.FromText("Tale.json", """{ "type": "DataSetKey" }"""));
        // Counts the global events, which the test compares only at the end, after the item was
        // changed and the display stopped.
        var changes = 0;
        EventRegistry<IActor>.Register("DisplayUnlocked", (_, _) => changes++);
        // The Pick's type is not "Spade", and it has a single price, so a pack with index 1 does
        // not exist for it.
        Assert.True(Runs("No") && !Runs("Second"));

        Bind("Spade");
        // Both branches move without a new begin, as the Spade matches the text and has a second
        // price.
        Assert.True(Runs("Yes") && Runs("Second"));
        Assert.Equal("Spade", Text("Text"));
        // A and B come from the list, C and D from their own manifests, and all four show the
        // title. E is bound under the key "Tale" and shows the localized text instead.
        Assert.Equal(["Spade", "Spade", "Spade", "Spade", "It digs."],
            display.GetComponentsInChildren<TarvosText>().Select(sign => sign.Text));
        // The comparison depends on upper and lower case, so this spelling no longer matches the
        // Spade.
        display.GetDataSet<IVar<string>>().Value = "itemtype=spade";
        Assert.True(Runs("No"));

        // The Pick is no longer shown and must not count. The first Spade does, and the change to
        // two comes after the stop, which leaves one event in total.
        Own("Pick", 1);
        Own("Spade", 1);
        display.StopIfNot();
        Own("Spade", 2);
        Assert.Equal(1, changes);
    }

    [Fact]
    public void A_card_shows_the_lock_of_the_item_that_it_opens()
    {
        ShowStall("""{ "type": "MNF_UnlockableItemDisplay", "LockVisuals": ["Pay"], "UnlockVisuals": ["Watch"], "ItemUnlockLevelText": ["Text"] }""",
            """{ "type": "State_CardItemLocked", "unlockedNotification": "/Cost" }""");
        // The Pick itself has no lock. The display follows the item that its "opens" entry names.
        var opened = Item("MagnetAbility").GetDataSet<DS_LockedItem>();
        Assert.Equal((opened.GetProgressText(), true, false, false), (Text("Text"), Shows("Pay"), Shows("Watch"), Shows("Cost")));
        opened.Lock!.Unlock();
        // The display is begun again with the lock already open, and the notification has to be
        // visible then.
        display.StopIfNot();
        display.BeginIfNot();
        Assert.True(Shows("Cost"));
    }

    [Fact]
    public void A_details_request_ends_on_every_path()
    {
        // Each trigger accepts the items of its own list. The panel for the Spade lacks the
        // manifest that would take the item, so that showing it must fail.
        ShowStall("", """
            { "type": "State_ItemKeyProviderDetailsPanelTrigger", "acceptedItems": "Picks", "panelKey": "PickDetails" },
            { "type": "State_ItemKeyProviderDetailsPanelTrigger", "acceptedItems": "Spades", "panelKey": "BrokenDetails" }
            """, "",
            ContentFile.FromText("Lists.json", """
                { "list": "ItemRepresentationList", "assets": [{ "name": "Picks", "pairs": ["Pick"] }, { "name": "Spades", "pairs": ["Spade"] }] }
                """),
            ContentFile.FromText("DetailKeys.json", """
                { "list": "LoadablePanelKey", "assets": [{ "name": "PickDetails", "group": "Popups" }, { "name": "BrokenDetails", "group": "Popups" }] }
                """),
            ContentFile.FromText("PickDetails.json",
                """{ "blueprint": { "extends": "LoadablePanel", "components": ["BrixItemKeyManifest"] } }"""),
            ContentFile.FromText("BrokenDetails.json", """{ "blueprint": { "extends": "LoadablePanel" } }"""));
        var request = AsyncEventOperationRegistry<ItemKeyProvider>.GetAsyncEvent("ShowItemDetails");

        // The Handle is in neither list, so no trigger takes it, and the request has to end by
        // itself.
        Request("Handle");
        Assert.False(request.IsOperating);

        // Announced before the request, because the error appears while the panel is being opened.
        ExpectError("ItemKeyProvider");
        Request("Spade");
        Assert.False(request.IsOperating);

        // The second round shows that closing the panel leaves both the trigger and the request
        // ready for use again.
        for (var showing = 0; showing < 2; showing++)
        {
            Request("Pick");
            Assert.True(request.IsOperating);
            ToggleableRequestProvider.CloseToggleable("PickDetails");
            // The request stays open as long as the panel does, and it needs some time after the
            // closing to end.
            game.Seconds(1);
            Assert.False(request.IsOperating);
        }

        void Request(string item)
        {
            // The start has to be accepted each time, which also shows that the request before it
            // is no longer in the way.
            Assert.True(request.TryStartSequenced(null, null, Item(item)));
            game.Seconds(1);
        }
    }
}
