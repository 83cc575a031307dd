using System.Text.Json;
using Engine;

namespace Blastrix.Tests;

/// <summary>What the journal says after something has happened in the game.</summary>
public class AnalyticsSenderTests : GameStart
{
    readonly List<string> _mismatches = [];

    static T Data<T>() where T : class => GlobalDataSets.GetDataSet<T>();
    static void Raise<T>(string key, T argument) => EventRegistry<T>.Raise(key, argument);

    /// <summary>
    /// All events in the journal, with their kind unless they are design events. The key points are left out, because they come at any
    /// time.
    /// </summary>
    static List<string> Journal() => [.. Lines().Where(line => !line.Contains("Flow:")).Select(line => line.Replace("design:", ""))];

    static IEnumerable<string> Lines() =>
        from file in EventJournal.FilesSoFar()
        from line in File.ReadLines(file)
        let entry = JsonDocument.Parse(line).RootElement
        select $"{entry.GetProperty("kind")}:{entry.GetProperty("event")}";

    void StartRun(params ContentFile[] more)
    {
        Start(more: more);
        Assert.True(game.Until(() => PlayerStatus.IsInRun, 30), "The game does not start.");
        game.Seconds(1);
    }

    /// <summary>Compares what is written within some frames. The expected texts are separated by semicolons.</summary>
    void Expect(string expected, Action happening)
    {
        var before = Journal().Count;
        happening();
        game.Frames(8);
        var written = string.Join('\n', Journal().Skip(before));
        expected = expected.Replace("; ", "\n");
        if (written != expected) _mismatches.Add($"Expected:\n{expected}\nWritten:\n{written}\n");
    }

    [Fact]
    public void A_run_is_reported_with_its_number()
    {
        StartRun();
        Assert.Equal(
            ["event:start", "attribution:GameOpened", "Environment:EstablishBase:Section_OldQuarry1:000:Level001", "event:level_start",
                "Release:Attempt_001:Map:OldQuarry", "Release:Attempt_001:ParsedTime:00060", "progression:Start:1"], Journal());
        Expect("attribution:RunCompleted; event:level_completed; Rebase:Attempt_001:AchievedMaxDepth:000; Rebase:Attempt_001:PlayTime:000060; " +
            "Rebase:Attempt_001:ParsedTime:60; Rebase:Attempt_001:Map:OldQuarry; progression:Complete:1", () => Play("wreck\nstate Base"));
        Assert.Empty(_mismatches);
    }

    [Fact]
    public void Senders_that_the_game_leaves_out_report_the_same_facts()
    {
        const string sender = """ "winKey": "Win", "loseKey": "Lose", "useCustomEvents": true """;
        StartRun(ContentFile.FromText("test/Joins.json", $$"""
            { "joins": {
                "LevelServices": { "900": { "name": "RunSenders", "components": [
                    { "type": "GameAnalyticsProgressionEventSenderSGMB", {{sender}} }, { "type": "SGB_FirebaseProgressEventSender", {{sender}} }] } },
                "Services": { "900": { "name": "PurchaseSender", "components": ["SAB_FirebaseIAPEventSender"] } } } }
            """));
        Play("push GoHome\nstate Base");
        Raise("RequestPurchase", new IAPRequestArgs { IAPItemKey = Item("RemoveAdsProduct") });
        Assets.Find<LocalStore>("LocalStore")!.OpenDialog!.Answer(PurchaseAnswer.Buy);
        game.Frames(8);
        var counts = Journal().CountBy(line => line).ToDictionary();
        // The first three are reported once by these senders only, the others also by those that the game uses.
        Assert.Equal((1, 1, 1, 2, 2), (counts["progression:Start:2"], counts["progression:Complete:2"], counts["event:level_up"],
            counts["event:level_start"], counts["event:purchase"]));
    }

    [Fact]
    public void Everything_that_happens_is_reported_once_in_the_established_words()
    {
        StartRun();
        var unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;

        Expect("LevelUp:Attempt:001; LevelUp:PlayTime:000060; LevelUp:Map:OldQuarry; LevelUp:Level:01",
            () => Data<IPlayerExpService>().AddExp(Data<IPlayerExpService>().TotalExpRequirementToNextLevel));
        Expect("Upgrade_Power:060:PlayTime:000060; Upgrade_Power:060:Attempt:001",
            () => Raise("ItemUpgraded", new UpgradedArgs(Item("PowerUpgrade"), null, 55, 1, null, false)));
        Expect("Purchase:Power", () => Raise("ItemPurchased", new ItemPurchaseArgs { ItemKeyProvider = Item("PowerUpgrade") }));
        Expect("PrestigeReset:Declined:Map_OldQuarry:PlayTime:000060; PrestigeReset:Declined:Map_OldQuarry:PlayerLevel:01; " +
            "PrestigeReset:Declined:Map_OldQuarry:TotalPurchasedCount:0; PrestigeReset:Declined:Map_OldQuarry:ConsumablePurchasedCount:0; " +
            "PrestigeReset:Declined:Map_OldQuarry:NonConsumablePurchasedCount:0; PrestigeReset:Declined:Map_OldQuarry:IsVIP:False; " +
            "PrestigeReset:Declined:Map_OldQuarry:IsElite:False; PrestigeReset:Declined:Map_OldQuarry:Day:00",
            () => Data<DS_PrestigeGlobal>().OnPrestigeDeclined!());

        Expect("Discover:Magnet:Attempt:Attempt_001; Discover:Magnet:Level:01; Discover:Magnet:PlayTime:000060",
            () => Data<DS_UnlockedEquipments>().AddUnlockedEquipment(Item("MagnetAbility")));
        Expect("Missions:MissionCompleted:Mission_FindSonar:PlayTime:000060; " +
            "Missions:MissionSectionUnlocked:QuarryBombs (Norvane.Inventory.ItemKeyProvider):PlayTime:000060",
            () => Item("FindSonar").GetDataSet<DS_MissionItem>().TryUnlockMission());
        Expect("Missions:MissionRewardClaimed:Mission_FindSonar:PlayTime:000060", () =>
            Item("RobotStory").GetDataSet<DS_MissionSectionPersistent>().ClaimMission(Item("FindSonar")));
        Expect("Rune:Selected:Rune_Blast_Plain_Common:Level:01; Rune:Selected:Rune_Blast_Plain_Common:PlayTime:000060",
            () => Data<IRuneSlotController>().SetRuneAtSlot(0, Item("SparkRune").Key));
        Expect("", () => Data<IRuneSlotController>().SetRuneAtSlot(0, null));
        Expect("BlastrixSkin:Fixed:Skin_Frost:Level:01; BlastrixSkin:Fixed:Skin_Frost:PlayTime:000060",
            () => Data<DS_UnlockedEquipments>().AddFixedBlastrix("Skin_Frost"));
        Expect("BlastrixSkin:Selected:Skin_Frost:Level:01; BlastrixSkin:Selected:Skin_Frost:PlayTime:000060",
            () => Data<IVar<string>>().Value = Item("FrostSkin").Key);

        Expect("Environment:AttackAreaCompleted:Cave_7:Time:000060",
            () => Data<DS_EnvironmentGlobalPersistent>().AddCompletedAttackLayer("Cave_7"));
        Expect("Environment:HiddenRewardCaveReveal:Den:000060; Environment:HiddenRewardCaveCollect:Den:000060", () =>
        {
            Data<DS_HiddenRewardCavesGlobalPersistent>().RevealHiddenCave("Den");
            Data<DS_HiddenRewardCavesGlobalPersistent>().CollectHiddenCave("Den");
        });
        Expect("Environment:MedallionGateCompleted:Gate:000060",
            () => Data<DS_MedallionGateGlobalPersistent>().CompleteMedallionGate("Gate"));
        var maze = Objects.Clone(Assets.Find<SceneObject>("Maze")!).GetComponent<Actor_Maze>()!;
        (maze.CategoryID, maze.ActorID) = ("FirstMap", "Catacombs");
        maze.InitializeIfNot();
        Expect("Maze:MazeCompleted:FirstMap_Catacombs:PassedTime:900; Maze:MazeCompleted:FirstMap_Catacombs:PassedDiveCount:3", () =>
        {
            var firstEntry = maze.GetDataSet<DS_MazePersistent>();
            firstEntry.MazeFirstTimeEnterPlayTime = Data<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration - 700;
            firstEntry.MazeFirstTimeEnteredAttempt = Data<IProgressionDataSet>().CurrentLevelCount - 3;
            Data<DS_MazeStatPersistent>().CompleteMaze(maze);
        });
        Expect("Environment:PinballPrizeCollected:Table:2", () => Data<DS_PinballPersistent>().SetClaimedPrize("Table", 2));
        Expect("Environment:TreasureBugKilled:OldQuarry:000060", () => Data<DS_TreasureBugStatPersistent>().AddCaughtTreasureBug(false));
        Expect("SpinEvent:Spin:PlayerLevel:01; SpinEvent:Spin:SpinCountInSession:1",
            () => Data<DS_SpinEventGlobalPersistent>().SpinEventTotalSpinCount.Value++);
        Expect("SpinEvent:TNT:PlayerLevel:01; SpinEvent:TNT:SpinCountInSession:1",
            () => Data<DS_SpinEventGlobalPersistent>().SpinEventTNTCount.Value++);

        var chest = Objects.Clone(Assets.Find<SceneObject>("WoodenChestInRock")!).GetComponent<Actor>()!;
        chest.InitializeIfNot();
        chest.GetDataSet<DS_TerrainSpawned>().ItemKey = Item("WoodenChest");
        Expect("Environment:ItemBoxDenied", () =>
        {
            for (var i = 0; i < 5; i++) Raise<IActor>("RockWithstood", chest);
        });
        Expect("ItemBox:WorldCollected:Open:Map:OldQuarry", () => new ItemBoxOpenEvent(Item("WoodenBox"), 1, []));

        Expect("SpecialBombUsed:Chain Charge:Attempt:001", () => Use("C4Planter", 1));
        Expect("", () => Use("DefaultBomb", 99));
        Expect("InputMode:ExplodeMultipleTimesWithManualExplode", () => Use("DefaultBomb", 1));
        Expect("InputMode:AutoExplodeActivated",
            () => unit.GetDataSet<DS_PlayerBlastrix>().ExplodeInputState = PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput);

        Expect("UIClickEvent:Dig:Level_002; UIClickEvent:Button_Dig:Attempt_001; event:UIClickEvent",
            () => Raise("ButtonClicked", new UIButtonClickEvent("Dig")));
        Expect("UIClickEvent:Shop:Attempt_001; event:UIClickEvent", () => Raise("NamedButtonClicked", "Button_Shop"));
        Expect("ad:Show:RewardedVideo; AdEvent_RV:Displayed:Boost:2",
            () => Raise("RewardedVideoDisplayed", new AdEventArgs { Placement = "Boost" }));
        Expect("AdEvent_Inter:Dismissed:Home:2", () => Raise("InterstitialHidden", new AdEventArgs { Placement = "Home" }));
        // It is checked again.
        Expect("Internet:Off:Attempt:001; Internet:On:Attempt:001", () => Data<DS_InternetConnection>().HasInternetConnection = false);
        Expect($"Died:{unit.ActorID}:PlayTime:000060",
            () => unit.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-1e6f, unit, null, null)));

        Assert.True(_mismatches.Count == 0, string.Join('\n', _mismatches));

        void Use(string bomb, int times)
        {
            for (var i = 0; i < times; i++) unit.GetDataSet<DS_Blastrix>().onBlastrixUsedUsableItem!(
                new() { UsedBombItemKeyProvider = Item(bomb), UsingBlastrix = unit });
        }
    }

    [Fact]
    public void Key_points_are_reported_in_order_one_a_second_and_only_once()
    {
        StartRun();
        Data<DS_PlayerStatsPersistent>().UsedBombCount = 10;
        Item("PowerUpgrade").AddToDefaultInventory(1);
        game.Seconds(2);
        Assert.Empty(KeyPoints());
        Data<DS_PlayerStatsPersistent>().UsedBombCount = 11;
        game.Seconds(1.1f);
        Assert.Equal(["TenBlasts"], KeyPoints());

        UnlockAndRestart("SonarAbility"); // this waits for the map
        Assert.Equal(["TenBlasts", "OneUpgrade"], KeyPoints());
        UnlockAndRestart("MiniMapAbility");
        Assert.Equal(["TenBlasts", "OneUpgrade", "FindMiniMap", "PowerUpgrade", "FindSonar"], KeyPoints());

        void UnlockAndRestart(string ability)
        {
            Data<DS_UnlockedEquipments>().AddUnlockedEquipment(Item(ability));
            Quit();
            Start();
            Assert.True(game.Until(() => PlayerStatus.IsAtBase, 30));
            game.Seconds(5);
        }

        static IEnumerable<string> KeyPoints() =>
            Lines().Where(line => line.Contains("Flow:") && line.Contains("PlayTime")).Select(line => line.Split(':')[2]);
    }

    [Fact]
    public void A_purchase_is_recorded_with_the_progress_of_the_player()
    {
        StartRun();
        Raise("RequestPurchase", new IAPRequestArgs { IAPItemKey = Item("RemoveAdsProduct"), Placement = "Shelf" });
        Assets.Find<LocalStore>("LocalStore")!.OpenDialog!.Answer(PurchaseAnswer.Buy);
        game.Frames();

        var record = Assert.Single(DS_BlastrixIAPPurchaseData.GlobalSingle.Purchases).Value;
        Assert.Equal(("remove_ads", 299, "USD", "Shelf", "OldQuarry", 1, true, "None"),
            (record.ProductID, record.PriceAmount, record.CurrencyCode, record.Placement,
                record.Map, record.TotalPurchaseCount, record.IsFirstPurchase, record.SubscriptionStatus));
        var written = Lines().Where(line => line.Contains("urchase") || line.Contains("IAP")).ToList();
        Assert.Equal(26, written.Count(line => line.StartsWith("design:IAP:Product", StringComparison.Ordinal)));
        Assert.Equal(["attribution:Purchase", "event:purchase", "purchase:NonConsumable:remove_ads"],
            written.Where(line => !line.StartsWith("design:", StringComparison.Ordinal)).Order());
    }
}
