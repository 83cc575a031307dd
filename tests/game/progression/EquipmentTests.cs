using Engine;

namespace Blastrix.Tests;

/// <summary>Unlocked items, their panels and notifications, and the migration of older saves, in the real game.</summary>
public class EquipmentTests : LevelledGame
{
    static DS_PlayerLogic Logic => DS_PlayerLogic.GlobalSingle;
    static DS_TutorialPersistent Tutorial => GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
    static Actor? Panel(string name) => Objects.FindAll<Actor>().Find(actor => actor.name == name);
    static bool IsOpen(string name) => Panel(name)?.GetDataSet<DS_IToggleable>().IsOpeningOrOpened ?? false;

    [Fact]
    public void A_bomb_is_presented_when_it_is_found_in_a_run_and_the_panel_ends_with_the_run()
    {
        StartRun();
        Assert.All(Logic.ArmoryItems.KeyDictionary.Values, bomb => Assert.False(bomb.GetDataSet<DS_LockedItem>().IsUnlocked));
        Play("level 1\nwait 0.5");
        Assert.False(IsOpen("BombUnlockedPanel"));

        Play("show-gained Sawing\ngive Sawing\nwait 1");
        Assert.False(IsOpen("BombUnlockedPanel"));
        Play("until \"Saw\"\npush Great\nwait 0.5\ngive Sawing\nwait 0.5");
        Assert.False(IsOpen("BombUnlockedPanel"));

        Play("give Hammer\nuntil \"Hammer\"\nraise RequestRebase\nstate Base\ngive FlameGun\nwait 0.5");
        Assert.False(IsOpen("BombUnlockedPanel"));
        Assert.Equal(["TripleExplosion", "Sawing", "Hammer", "FlameGun"], Logic.NewUnlockedArmoryItems.Select(bomb => bomb.name));

        Play("own SawingLevel 1\ngive SawingCard 3\nown HammerLevel 4\ngive HammerCard 99");
        Assert.Empty(Logic.ArmoryUpgradeNotifications);
        Play("give SawingCard");
        Assert.Equal("Sawing", Assert.Single(Logic.ArmoryUpgradeNotifications).name);
    }

    [Fact]
    public void The_armory_tells_what_the_first_upgrade_of_each_bomb_improves()
    {
        StartRun();
        Assert.All(Logic.ArmoryItems.KeyDictionary.Values, bomb =>
        {
            var numbers = bomb.GetDataSet<DS_BombAttributesItem>();
            var step = numbers.Upgrades![0];
            var raised = (step.BaseUpgrades ?? []).Select(upgrade => (-1, upgrade.AttributeType)).Concat((step.SubBombUpgrades ?? [])
                .SelectMany(subBomb => (subBomb.Upgrades ?? []).Select(upgrade => (subBomb.SubBombIndex, upgrade.AttributeType))));
            Assert.NotEmpty(raised.Intersect(numbers.PanelShownAttributeTypes.Select(row => (row.SubBombIndex, row.AttributeType))));
        });
    }

    [Fact]
    public void Unlockable_rewards_get_their_own_panels_before_the_rest()
    {
        StartRun(ContentFile.FromText("progression/equipment/UnlockedPanels.json", """
            { "blueprint": { "components": [
                { "type": "SGB_EquipmentUnlockedPanelRequester", "equipmentPanelPairs": [{ "RepresentationList": "Ores", "PanelKey": "SkinUnlockedPanel" }] },
                { "type": "SGB_RequestUnlockedPanelOnItemObtained", "acceptedKeys": ["Gold", "Ruby", "Spin"] } ] } }
            """));
        // The pairs don't match the spin, and the cog is not accepted.
        Play("reward Gold:1,UpgradeGear:1,Spin:1,Ruby:1\nuntil \"Gold\"\npush Great\nuntil \"Ruby\"\npush Great\nuntil \"Cog\"");
        Assert.DoesNotContain(Panel("InGameObtainedPanel")!.GetComponentsInChildren<Label>(), label => label.Text is "Gold" or "Ruby");
    }

    [Fact]
    public void The_required_bomb_is_named_at_most_every_thirty_seconds_and_only_in_a_run()
    {
        const string Ask = "raise RequiredBombPanel Hammer\nwait 0.3";
        StartRun();
        var badge = BRIXPlayerHelper_Blastrix.BlastrixActor!.transform.Find("RequiredBomb")!.sceneObject;
        Play($"{Ask}\nraise RequiredBombBadge Hammer\nwait 3");
        Assert.True(IsOpen("RequiredBombNotice"));
        Play("push RequiredBombNotice/Close\nraise RequiredBombBadge Hammer\nwait 3");
        Assert.True(badge.IsActive);
        Play($"wait 25\n{Ask}");
        Assert.False(IsOpen("RequiredBombNotice"));
        Assert.False(badge.IsActive);
        Play($"wait 3\n{Ask}");
        Assert.True(IsOpen("RequiredBombNotice"));
        Play("tap H\nstate Base");
        Assert.False(IsOpen("RequiredBombNotice"));
    }

    [Fact]
    public void The_notice_about_a_required_bomb_and_the_badge_below_the_unit_close_by_themselves()
    {
        StartRun();
        var badge = BRIXPlayerHelper_Blastrix.BlastrixActor!.transform.Find("RequiredBomb")!.sceneObject;
        Play("raise RequiredBombPanel Hammer\nraise RequiredBombBadge Hammer\nwait 1");
        Assert.True(IsOpen("RequiredBombNotice"));
        Assert.True(badge.IsActive);
        Play("put 0 -20\nwait 0.5");
        Assert.True(badge.IsActive);
        Play("wait 4");
        Assert.False(badge.IsActive);
        Assert.True(IsOpen("RequiredBombNotice"));
        Play("wait 4");
        Assert.False(IsOpen("RequiredBombNotice"));
    }

    [Fact]
    public void Panels_that_come_together_are_read_one_after_the_other()
    {
        StartRun();
        Play("show SkinUnlockedPanel\nuntil \"NEW SHELL!\"\nwait 1\nreward Coin:1\nwait 1");
        Assert.Empty(OnScreen.FindShowing("InGameObtainedPanel/Great"));
        Play("push SkinUnlockedPanel/Great\npush InGameObtainedPanel/Great");
    }

    [Fact]
    public void Numbered_bombs_get_their_names_and_unlocks_move_into_their_own_file()
    {
        const string Old = "ItemType=Bomb,ItemTypeCount=3", Unlocks = "Global-DS_UnlockedEquipments";
        StartAndLoadMap();
        Play("own ExplosiveDriller 2\ngive Hammer\nown Hammer 0");
        DefaultPlayerInventory.Data.SetItemCount(Old, 7, saveImmediately: true);
        SaveStore.Local.Save(Unlocks, "Default.save", GlobalDataSets.GetDataSet<DS_UnlockedEquipments>());
        SaveStore.Local.Remove(Unlocks, "Equipments.save");
        Kill();
        MakeSaveOld();

        StartAndLoadMap();
        Assert.Equal(7, Count("ExplosiveDriller"));
        Assert.False(DefaultPlayerInventory.Data.ContainsKey(Old));
        Assert.True(Item("Hammer").GetDataSet<DS_LockedItem>().IsUnlocked);
        Assert.DoesNotContain(Unlocks, SaveStore.Local.KeysOf("Default.save"));
    }

    [Fact]
    public void A_run_leaves_its_depth_its_wish_for_cargo_and_a_count_that_Power_resets()
    {
        StartRun();
        var counts = DS_PlayerUpgradeLogicPersistent.GlobalSingle;
        Play("put 0 -20\nwait 0.5\nput 0 -5\nwait 0.5");
        Assert.InRange(Logic.MaxDepthInLastRun, 19.5f, 23);
        Play("haul Copper 39\nwait 0.2");
        Assert.False(Tutorial.CargoUpgradeUnlocked);
        Play("haul Copper 1\nwait 0.2");
        Assert.True(Tutorial.CargoUpgradeUnlocked);

        Logic.PowerUpgradeEverNeededInLastRun = true;
        Play("nolevels\nraise RequestRebase\npush Sell\npush Dig\nstate Release\nwait 0.5");
        Assert.InRange(Logic.MaxDepthInLastRun, 0, 1);
        Play("raise RequestRebase\nstate Base");
        Assert.Equal(2, counts.CurrentRebaseCountAfterLimitWithoutPowerUpgrade.Value);
        Play("give PowerUpgrade");
        Assert.Equal((0, 2), (counts.CurrentRebaseCountWithoutPowerUpgrade.Value, counts.MaxRebaseCountWithoutPowerUpgrade.Value));
        Assert.False(counts.IsUpgradeNeededAfterUpgrade.Value);
    }

    [Fact]
    public void The_upgrade_label_calls_once_for_what_can_be_paid_and_rests_while_it_is_blocked()
    {
        StartRun();
        var label = GlobalDataSets.GetDataSet<DS_BlastrixUpgradeLogic>();
        Play("push GoHome\nuntil UpgradeButton");
        Assert.False(label.HasUpgradeLabelNotification);

        var blocker = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        label.BlockingList.Add(blocker);
        Play("give Coin 5000");
        Assert.False(label.UpgradeLabelActive || label.HasUpgradeLabelNotification);
        label.BlockingList.Remove(blocker);
        Assert.True(label.UpgradeLabelActive && label.HasUpgradeLabelNotification);

        Play("push UpgradeButton\nuntil UpgradePanel/Power\ngive Coin 1");
        Assert.False(label.HasUpgradeLabelNotification);
        Play("give CountUpgrade");
        Assert.True(label.HasUpgradeLabelNotification);
        Play("own Coin 2000000000\nown UpgradeGear 999\npower 1450\nown CountUpgrade 20\nown CargoUpgrade 20");
        Assert.False(label.HasUpgradeLabelNotification);
    }

    [Fact]
    public void The_gear_panel_names_the_easiest_gear_within_reach_that_is_still_there()
    {
        StartRun();
        var gear = DS_BlastrixCurrencyProvider.UpgradeGearKey;
        var gears = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobal>()
            .GetGlobalTerrainSpawnedPlacementInMap(gear, Item("FirstMap"))!;
        gears.PlacedDepths = [40, 30.1f, 200];
        var collected = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        Play("power 40");
        foreach (var (index, shown) in new[] { (1, "\"600 m\""), (0, "\"800 m\""), (2, "InStore") })
        {
            Play($"show GearRequiredPanel\nuntil {shown}\npush Okay\nwait 0.5");
            collected.AddCollectedTerrainSpawn(gears.GetUniqueTerrainSpawnedId(index, gear));
        }
    }

    [Theory]
    [InlineData(1234, 200, 800, 1110)]
    [InlineData(1200, 5000, 800, 660)] // a rich player gets half of the price
    [InlineData(1234, 0, 400, 800)]    // at most two hauls
    [InlineData(100, 0, 190, 300)]
    public void More_coins_are_sized_to_the_next_upgrade(int price, int owned, float haul, int amount)
    {
        game = new();
        Assert.Equal(amount, State_MoreCoinsPanel.AmountFor(price, owned, haul));
    }

    [Fact]
    public void More_coins_can_also_be_had_in_the_store_once_it_has_been_introduced()
    {
        StartRun();
        Play("push GoHome\npush UpgradeButton\nuntil UpgradePanel/Power\nshow MoreCoinsPanel\nuntil MoreCoinsPanel/Watch");
        Assert.Empty(OnScreen.Find("MoreCoinsPanel/Store"));

        Tutorial.IsIAPMarketOpenedShown.Value = true;
        Play("push MoreCoinsPanel/Close\nuntil gone MoreCoinsPanel/Watch\nshow MoreCoinsPanel\npush MoreCoinsPanel/Store");
        Play("until StorePanel/Coins\nuntil gone UpgradePanel/Power\nuntil gone MoreCoinsPanel/Watch");
        Play("push StorePanel/Close\nuntil Dig\nshow MoreCoinsPanel\npush MoreCoinsPanel/Store\nuntil StorePanel/Coins");
    }
}
