/*
 * Builds a small shop of test items around a locked "Lamp" and checks when its lock opens, how
 * often it reports that, and which texts it shows. Each test calls Lamp with the JSON of one lock,
 * which loads the content, fills the global data sets, installs the item keeper and starts
 * counting completions in a field. The tests then meet the condition, force the lock or restart
 * it, and compare the lamp's state with that count. Inventory, equipment and level data are
 * reached through the global data sets, so Lamp has to run before anything else touches them.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Locked items and their conditions.</summary>
public sealed class ItemLockTests : GameTest
{
    /// <summary>
    /// Item type for the JSON below, where the "type" is "Thing" and the names in front of the
    /// braces match these fields without their underscore. Items that give no lock or mission still
    /// carry the empty data sets.
    /// </summary>
    class Thing : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<StringVar> _label = new();
        [Authored] DSInstaller<DS_LockedItem> _locked = new();
        [Authored] DSInstaller<DS_MissionItem> _mission = new();
        [Authored] DSInstaller<DS_MissionSectionPersistent> _section = new();
        public override IDataSetInstaller[] GetInstallers() => [_label, _locked, _mission, _section];
    }

    /// <summary>Completed when the test says so. Only raises an event if supported.</summary>
    class Errand : IMission, IUnlockableMission
    {
        /// <summary>
        /// Set by Unlock alone. The progress methods stay at 0 of 1 even when this is true, so a
        /// lock has to ask IsCompleted.
        /// </summary>
        [RunTime] public bool IsDone;
        public bool IsCompleted() => IsDone;
        public virtual void Unlock() => IsDone = true;
        public float GetTargetProgress() => 1;
        public float GetCurrentProgress() => 0;
        public string? GetName() => null;
        public string? GetDescription() => null;
        public string? GetProgressText() => null;
    }

    /// <summary>
    /// A mission that announces its completion, in contrast to Errand, whose completion can only be
    /// noticed by asking again.
    /// </summary>
    class ToldErrand : Errand, IStartableMission, ICompleteFirstTimeInforming
    {
        public event Action<string>? OnCompletedFirstTime;
        public bool IsStarted { get; private set; }
        public void Start(string startID) => IsStarted = true;
        public void Stop() => IsStarted = false;
        /// <summary>
        /// The flag is set before the event is raised, so a listener that calls IsCompleted in its
        /// handler already gets true.
        /// </summary>
        public override void Unlock() { base.Unlock(); OnCompletedFirstTime?.Invoke(""); }
    }

    /// <summary>
    /// Lamp installs this very instance as the global inventory, so items added through either
    /// route reach the same counts.
    /// </summary>
    readonly InventoryData owned = new();
    /// <summary>
    /// Number of completion events of the lamp's lock, so 1 means that it reported exactly once.
    /// </summary>
    int opened;

    /// <summary>
    /// Creates the item "Lamp" with this lock, along with an open "Rope", a "Fuse" that must be owned, and a mission and chapter "Trip".
    /// </summary>
    DS_LockedItem Lamp(string itemLock, string mission = "Errand")
    {
        Content.Load([
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            Thing("Lamp", $$""" "locked": { "Lock": {{itemLock}} } """), Thing("Rope", ""),
            Thing("Fuse", """ "locked": { "Lock": { "type": "ItemLock_InventoryContains" } } """),
            Thing("Trip", $$""" "mission": { "Mission": { "type": "{{mission}}" } } """),
            ContentFile.FromText("All.json", """{ "type": "ItemRepresentationList", "pairs": ["Lamp", "Rope", "Fuse", "Trip"] }"""),
            ContentFile.FromText("Shop.json", """
                { "blueprint": { "components": [{ "type": "InventoryRepresentationKeeperManifest", "inventoryRepresentationKeeper": { "installGlobal": true, "itemRepresentationLists": ["All"] } }] } }
                """)], typeof(Actor).Assembly, typeof(ItemLock).Assembly, GetType().Assembly);
        // The data sets must be in place before the shop object installs its item keeper, since
        // the locks watch them from then on.
        GlobalDataSets.SetDataSet(owned);
        GlobalDataSets.SetDataSet(new DS_UnlockedEquipments { IsPersistent = true });
        GlobalDataSets.SetDataSet(new DS_PlayerExpGlobal());
        GlobalDataSets.SetDataSet(new DS_PlayerExpGlobalPersistent { IsPersistent = true });
        Objects.Clone(Assets.Find<SceneObject>("Shop")!).GetComponent<InventoryRepresentationKeeperManifest>()!.InstallManifestData(null);
        var lamp = Locked("Lamp");
        // A lock given as "null" leaves nothing to listen to. The handler is attached before the
        // first frames run, so that an early event would be counted too, and it also checks that
        // the lamp's own key is passed on.
        if (lamp.Lock is { } there) there.OnCompletedFirstTime += key => { Assert.Equal("Name=Lamp", key); opened++; };
        game.Frames(2);
        return lamp;

        // Adds the comma only if there is more to add, because an empty addition would otherwise
        // leave a trailing comma in the JSON.
        static ContentFile Thing(string name, string more) => ContentFile.FromText(name + ".json", $$"""
            { "type": "Thing", "keywords": [{ "Key": "Name", "StringValue": "{{name}}" }], "label": { "value": "{{name}}" }{{(more == "" ? "" : "," + more)}} }
            """);
    }

    static DS_LockedItem Locked(string name) => Assets.Find<Thing>(name)!.GetDataSet<DS_LockedItem>();

    static DS_MissionItem Trip => Assets.Find<Thing>("Trip")!.GetDataSet<DS_MissionItem>();

    const string OwnedItself = """{ "type": "ItemLock_InventoryContains" }""";
    /// <summary>
    /// The count is above 1000 so that the label has to shorten it to 1.5K while the progress text
    /// keeps 1500.
    /// </summary>
    const string Ropes = """{ "type": "ItemLock_InventoryContains", "expectedItem": "Rope", "expectedCount": 1500 }""";
    const string WithFuse = """{ "type": "ItemLock_AnotherEquipmentUnlocked", "otherEquipment": "Fuse" }""";
    const string AfterTrip = """{ "type": "ItemLock_MissionCompleted", "missionSection": "Trip" }""";
    const string InChapter = """{ "type": "ItemLock_MissionSectionUnlocked", "missionSection": "Trip" }""";
    const string Found = """{ "type": "EquipmentLock_Simple" }""";
    const string ThreeRopes = """
        { "type": "EquipmentLock_InventoryContains", "checkForSelf": false, "expectedItem": "Rope", "expectedCount": 3, "MissionLabel": "Find <item_count> <item_name>" }
        """;
    /// <summary>
    /// The required level counts from zero, so 4 is shown to the player as level 5.
    /// </summary>
    const string AtLevelFive =
        """{ "type": "EquipmentLock_PlayerLevel", "RequiredPlayerLevel": 4, "MissionLabel": "Reach level <level>" }""";

    static DS_UnlockedEquipments Equipments => GlobalDataSets.GetDataSet<DS_UnlockedEquipments>();
    static string LampKey => Assets.Find<Thing>("Lamp")!.MinimizedKey;

    /// <summary>
    /// Pairs each lock with the action that meets it. The actions look up their data sets when they
    /// are called, because the table is static while the data sets are made anew by Lamp for each
    /// case. AfterTrip appears twice, once with a mission that stays silent and once with one that
    /// is started and raises an event. Found is met both by adding a key, where "other" comes first
    /// and must not count, and by replacing the whole list.
    /// </summary>
    public static readonly TheoryData<string, string, Action<HeadlessHost>> Conditions = new()
    {
        { OwnedItself, "Errand", _ => GlobalDataSets.GetDataSet<InventoryData>().AddItem("Name=Lamp", 1, false) },
        { Ropes, "Errand", _ => GlobalDataSets.GetDataSet<InventoryData>().AddItem("Name=Rope", 2000, false) },
        { WithFuse, "Errand", _ => GlobalDataSets.GetDataSet<InventoryData>().AddItem("Name=Fuse", 1, false) },
        { InChapter, "Errand", _ => Assets.Find<Thing>("Trip")!.GetDataSet<DS_MissionSectionPersistent>().IsUnlocked = true },
        { AfterTrip, "Errand", _ => Trip.TryUnlockMission() },
        { AfterTrip, "ToldErrand", game => { Trip.StartMission(); game.Frames(2); Trip.TryUnlockMission(); } },
        { Found, "Errand", _ => { Equipments.AddUnlockedEquipment("other"); Equipments.AddUnlockedEquipment(LampKey); } },
        { Found, "Errand", _ => Equipments.UnlockedEquipments.Value = [LampKey] }, // like after a download
        { ThreeRopes, "Errand", _ => GlobalDataSets.GetDataSet<InventoryData>().AddItem("Name=Rope", 3, false) },
    };

    [Theory, MemberData(nameof(Conditions))]
    public void A_lock_opens_once_when_its_condition_holds(string itemLock, string mission, Action<HeadlessHost> meet)
    {
        var lamp = Lamp(itemLock, mission);
        Assert.Equal((false, 0), (lamp.IsUnlocked, lamp.Progress));
        meet(game);
        // Some conditions are only noticed by looking again, so a few frames have to pass before
        // the result is read.
        game.Frames(3);
        Assert.Equal((true, 1), (lamp.IsUnlocked, opened));
        // A further unlock and more of the watched items must not raise the event again.
        lamp.Lock!.Unlock();
        owned.AddItem("Name=Lamp", 1, false);
        owned.AddItem("Name=Rope", 1, false);
        Assert.Equal(1, opened);
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData(OwnedItself)]
    [InlineData(Ropes)]
    [InlineData(WithFuse)]
    [InlineData(InChapter)]
    [InlineData(AfterTrip)]
    [InlineData(Found)]
    [InlineData(ThreeRopes)]
    [InlineData(AtLevelFive)]
    public void A_lock_can_be_forced_and_then_stays_open(string itemLock)
    {
        var lamp = Lamp(itemLock);
        lamp.Lock!.Unlock();
        game.Frames(3);
        Assert.Equal((true, 1), (lamp.IsUnlocked, opened));

        // After a restart, it is open from the beginning and raises no event.
        lamp.Lock.Stop();
        // The lock begins anew with its condition already met by the forced unlock.
        lamp.Lock.Start("");
        // Should the restarted lock report its completion, this listener would lift the count
        // above 1.
        lamp.Lock.OnCompletedFirstTime += _ => opened++;
        owned.AddItem("Name=Lamp", 1, false);
        game.Frames(3);
        Assert.Equal((true, 1), (lamp.IsUnlocked, opened));
        Assert.Empty(errors);
    }

    [Fact]
    public void Equipment_stays_unlocked_when_the_counted_items_are_spent()
    {
        var lamp = Lamp(ThreeRopes);
        lamp.Lock!.Unlock();
        // Forcing this lock hands out the counted items, so the empty inventory now holds the
        // three ropes.
        Assert.Equal(3, owned.GetItemCount("Name=Rope"));
        // Spending them takes the condition away, yet the lamp stays open because the unlock
        // itself is remembered.
        owned.SetItemCount("Name=Rope", 0, false);
        Assert.True(lamp.IsUnlocked);
    }

    [Fact]
    public void A_level_lock_is_listed_under_its_level_and_opens_also_when_that_level_is_skipped()
    {
        var lamp = Lamp(AtLevelFive);
        // The index equals RequiredPlayerLevel, so both count from zero.
        var listed = DS_PlayerExpGlobal.GlobalSingle.LevelUpUnlockedItems[4];
        var progress = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        Assert.Equal("Lamp", Assert.Single(listed).name);
        progress.PlayerLevel = 3;
        Assert.False(lamp.IsUnlocked);
        // At level 3 the player has reached the fourth of five levels, and (3 + 1) / 5 = 0.8.
        Assert.Equal(0.8f, lamp.Progress);

        // Goes from 3 straight to 5, so level 4 is never set. The next step to 6 must not report a
        // second time.
        progress.PlayerLevel = 5;
        progress.PlayerLevel = 6;
        Assert.Equal(1, opened);
        Assert.True(Equipments.IsEquipmentUnlocked(LampKey));

        lamp.Lock!.Stop();
        // The list fetched at the beginning is still the one in use, and stopping the lock takes
        // the lamp out of it.
        Assert.Empty(listed);
    }

    /// <summary>
    /// Nothing has been collected in these cases, so each progress starts at zero. Without a lock
    /// the item counts as "Ready" with a progress of 1, and an inventory lock that names no item
    /// asks for one piece of the lamp itself.
    /// </summary>
    [Theory]
    [InlineData(ThreeRopes, "Find 3 Rope", "0/3")]
    [InlineData(AtLevelFive, "Reach level 5", "LVL 5")]
    [InlineData("null", "Ready", "1")]
    [InlineData(OwnedItself, "Have 1 Lamp", "0/1")]
    [InlineData(Ropes, "Have 1.5K Rope", "0/1500")]
    [InlineData(InChapter, "Unlock Trip story", "Not Completed")]
    public void A_lock_says_what_it_waits_for(string itemLock, string label, string progress)
    {
        var lamp = Lamp(itemLock);
        Assert.Equal((label, progress), (lamp.GetLockLabel(), lamp.GetProgressText()));
    }
}
