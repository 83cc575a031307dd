using Engine;

namespace Blastrix.Tests;

public class RuneTests : UnitPanelGame
{
    const string Row = "Dialog/Workshop/Slots/", List = "Dialog/Runes/Look/List/View/Content";

    static IRuneSlotController Slots => GlobalServices.GetService<IRuneSlotController>();
    static DS_RuneGlobalPersistent Saved => GlobalDataSets.GetDataSet<DS_RuneGlobalPersistent>();
    static IBlastrixAttributeProvider OnUnit => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();

    static string Slotted =>
        string.Join(' ', Enumerable.Range(0, Slots.SlotCount).Select(slot => RuneKeys.Find(Slots.GetRuneAtSlot(slot))?.name ?? "-"));
    static string Badges => string.Concat(Enumerable.Range(1, 4)
        .Select(n => IsShown($"{Row}Slot{n}/News") ? '!' : IsShown($"{Row}Slot{n}/Better") ? '^' : '-'));

    static float[] UnitValues => [OnUnit.BombRadiusAttribute!.Current, OnUnit.EarningMultiplierAttribute!.Current,
        OnUnit.ResourceCargoAttribute!.CurrentMax, OnUnit.MoveSpeedAttribute!.Current];
    static float[] PanelValues =>
        [.. new[] { BlastrixAttributeType.RadiusMultiplier, BlastrixAttributeType.Earning, BlastrixAttributeType.Cargo,
            BlastrixAttributeType.MoveSpeed }.Select(type => Attributes.GetAttributeStatus(type).FinalValue)];

    [Fact]
    public void Each_rune_changes_the_unit_and_the_panels_alike_and_leaves_no_bonus_behind()
    {
        GoToBase();
        var bare = UnitValues;
        foreach (var rune in DS_RuneGlobal.GlobalSingle.RuneList.KeyDictionary.Values)
        {
            Play("rune " + rune.name);
            Assert.Single(UnitValues.Zip(bare), pair => pair.First > pair.Second + 0.01f);
            Assert.All(UnitValues.Zip(PanelValues), pair => Assert.Equal(pair.Second, pair.First, 0.001f));
        }

        // The next map has a new unit.
        var climbing = UnitValues;
        Play("range BombRangeMap");
        Assert.Equal(climbing, UnitValues);
        Assert.IsType<RuneActor_Climber>(BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>().ActiveModule);

        Slots.SetRuneAtSlot(0, null);
        Assert.Equal(bare, UnitValues);
        Assert.Equal(bare, PanelValues);
    }

    [Fact]
    public void A_chosen_rune_pushes_its_family_out_and_survives_a_kill()
    {
        GoToBase();
        Open();
        Assert.False(IsShown(Row + "Slot1"));
        Close();
        Item("SparkRune").GetDataSet<DS_LockedItem>().Lock!.Unlock();
        Open();
        Assert.Equal("!---", Badges);
        Assert.True(IsShown(Row + "Slot4/Locked"));
        Play("own Coin 100000\npush Slot1/Empty\nuntil SparkRune/Use\nwait 0.5\ntap R\nwait 0.1\ntap R\nuntil UpgradePanel/Power/Buy\nwait 0.5");
        Assert.Equal("SparkRune - -", Slotted);
        Assert.Equal(100000, Item("Coin").GetCountInDefaultInventory()); // the second press has bought nothing
        Close();

        Play("give ThunderRune\ngive PennyRune");
        Open();
        Assert.Equal("^!--", Badges);
        Play("tap G\nwait 1");
        Assert.Equal("Spark", Text("Dialog/Runes/Look/Held/Name"));
        Assert.True(IsShown(List + "/ThunderRune/Better"));
        Assert.False(IsShown(List + "/PennyRune/Better"));

        Play("tap J\nwait 0.5");
        Assert.False(IsShown(List + "/ThunderRune/Better"));
        Play("push ThunderRune/Use\nuntil UpgradePanel/Power/Buy");
        Assert.Equal("- - ThunderRune", Slotted);

        Kill();
        StartAndLoadMap();
        Assert.Equal("- - ThunderRune", Slotted);
    }

    [Fact]
    public void Every_way_out_of_the_list_clears_the_selection()
    {
        GoToBase();
        Play("rune SparkRune");
        Open();
        foreach (var way in new[] { "tap Escape", "push Runes/Back\nwait 0.05\nclick Runes/Back", "tap H", "tap Z" })
        {
            Play("push Slot2/Empty\nwait 0.2\nclick Slot2\nuntil Runes/None\nwait 0.5"); // a double click opens it, too
            Assert.True(IsShown(Row + "Slot2/Selected"));
            Play(way + "\nuntil gone Runes/None\nwait 0.5");
            Assert.True(IsShown("Dialog/Attributes/Look"), way);
            Assert.False(IsShown(Row + "Slot2/Selected"), way);
        }

        Play("tap H\nwait 0.5\npush UpgradePanel/Close\nuntil gone UpgradePanel/Dialog");
        Open();
        Assert.False(IsShown(Row + "Slot2/Selected"));
    }

    [Fact]
    public void The_expander_adds_one_slot_and_the_start_cleans_the_saved_slots()
    {
        GoToBase();
        var bare = UnitValues;
        Play("rune PennyRune 3");
        Assert.Equal("- - -", Slotted);
        Play("give RuneSlotExpander\ngive RuneSlotExpander\nrune PennyRune 3");
        Assert.Equal("- - - PennyRune", Slotted);
        Assert.NotEqual(bare, UnitValues);

        Saved.RuneSlots.Value = [Item("SparkRune").Key, "Unknown", Item("ThunderRune").Key, Item("PennyRune").Key, Item("VaultRune").Key];
        Saved.SaveData(null);
        Quit();
        StartAndLoadMap();
        Assert.Equal("SparkRune - - PennyRune", Slotted);
    }

    [Fact]
    public void Earlier_keys_are_renamed_at_the_start_and_in_downloads()
    {
        const string OldVault = "ItemType=Rune,ItemTypeCount=Vault";
        StartAndLoadMap();
        var equipment = GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
        equipment.AddUnlockedEquipment("Rune_Penny");
        DefaultPlayerInventory.Data.AddItem(OldVault, 2, saveImmediately: true);
        Saved.RuneSlots[1] = OldVault;
        Saved.SaveData(null);
        Quit();
        MakeSaveOld();

        StartAndLoadMap();
        Assert.Equal("- VaultRune -", Slotted);
        Assert.Equal(["PennyRune", "VaultRune"], Slots.GetUnlockedRuneKeys().Select(rune => rune.name));
        Assert.Equal(2, Count("VaultRune"));
        Assert.False(DefaultPlayerInventory.Data.ContainsKey(OldVault));

        Saved.RuneSlots.BoxedValue = new[] { "ItemType=Rune,ItemTypeCount=Spark" };
        GlobalDataSets.GetDataSet<DS_UnlockedEquipments>().UnlockedEquipments.BoxedValue = new[] { "Rune_Spark" };
        Assert.Equal("SparkRune - -", Slotted);
        Assert.Contains(Item("SparkRune"), Slots.GetUnlockedRuneKeys());
    }
}
