/*
 * Checks the identity of items, the counts of an inventory with the events they raise, and the
 * saving of those counts with a backup. Item and Listened build what the tests work on. The
 * handlers that Listened attaches write into heard, and the Changes table gives the text that one
 * change must leave there. The constructor points the persistent folder at a fresh temporary one,
 * so a saved inventory does not reach the next test.
 */
namespace Norvane.Tests;

public sealed class InventoryTests : GameTest
{
    readonly string folder = Directory.CreateTempSubdirectory("inventory").FullName;
    readonly List<string> heard = [];

    public InventoryTests()
    {
        Folders.Persistent = folder;
        Content.Load([ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Kind", "Name", "Bomb"] }""")],
            typeof(Actor).Assembly);
    }

    /// <summary>
    /// The game is disposed first, so its folder is not taken away while it still runs.
    /// </summary>
    public override void Dispose()
    {
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The keywords are pasted into the JSON list as they stand, so an empty string gives an item
    /// with an empty list.
    /// </summary>
    static ItemKeyProvider Item(string keywords)
    {
        Content.Load([ContentFile.FromText("Item.json", $$"""{ "type": "ItemKeyProvider", "keywords": [{{keywords}}] }""")],
            typeof(Actor).Assembly);
        return Assets.Find<ItemKeyProvider>("Item")!;
    }

    /// <summary>
    /// Key joins the pairs as name=value with commas, while MinimizedKey joins the bare values with
    /// underscores. A missing StringValue counts as empty but keeps its place: Kind without a value
    /// and Name with "y,_=" give "_y,_=". Separators inside a value are not escaped. With
    /// useKeyForValue the name of the ObjectValue is the value.
    /// </summary>
    [Theory]
    [InlineData("", "", "")]
    [InlineData("""{ "Key": "Kind", "StringValue": "x" }""", "Kind=x", "x")]
    [InlineData("""{ "Key": "Kind" }, { "Key": "Name", "StringValue": "y,_=" }""", "Kind=,Name=y,_=", "_y,_=")]
    [InlineData("""{ "Key": "Kind", "useKeyForValue": true, "ObjectValue": "Bomb" }""", "Kind=Bomb", "Bomb")]
    public void Keywords_make_the_identity_of_an_item(string keywords, string key, string minimizedKey)
    {
        ExpectError("Never do that!");
        var item = Item(keywords);
        Assert.Equal((key, minimizedKey), (item.Key, item.MinimizedKey));
        // Setting an empty list leaves the categories as they were loaded.
        item.SetKeywords([]);
        Assert.Equal(minimizedKey, string.Join('_', item.GetCategories()));
    }

    [Fact]
    public void A_keyword_without_its_value_key_has_no_category()
    {
        var item = Item("""{ "Key": "Kind", "useKeyForValue": true }""");
        // Key writes the missing ObjectValue as nothing, whereas MinimizedKey throws for the same
        // item.
        Assert.Equal("Kind=", item.Key);
        Assert.Throws<KeyNotFoundException>(() => item.MinimizedKey);
    }

    [Fact]
    public void Saved_object_keys_compare_by_save_id_and_code_name()
    {
        // The last key has a code name but no SaveID. The operator takes it as equal to default
        // and Equals does not, so one cannot stand in for the other.
        ItemKey hat = new() { SaveID = "7", ItemCodeName = "Hat" }, same = hat, nothing = new() { ItemCodeName = "Hat" };
        Assert.True(hat == same && hat.Equals((object)same) && hat.GetHashCode() == same.GetHashCode());
        Assert.True(hat != nothing && nothing != hat);
        Assert.True(nothing == default && !nothing.Equals(default));
    }

    /// <summary>
    /// The starting counts go in before the handlers are attached, so heard holds nothing but what
    /// the tested change raises.
    /// </summary>
    InventoryData Listened(Dictionary<string, int> counts, bool dropsEmpty)
    {
        var inventory = new InventoryData();
        inventory.Initialize(counts);
        FieldTable.Find(typeof(InventoryData), "autoRemoveKeysOnZeroAmount")!.Set(inventory, dropsEmpty);
        inventory.onKeyAdded += key => heard.Add("new " + key);
        inventory.onKeyRemoved += key => heard.Add("gone " + key);
        inventory.onItemAdded += (key, amount) => heard.Add($"+{amount}");
        inventory.onItemRemoved += (key, amount) => heard.Add($"-{amount}");
        inventory.onItemChanged += (key, count) => heard.Add($"={count}");
        inventory.onRemoveAll += () => heard.Add("all");
        inventory.RegisterItemChange("ore", (key, old, now) => heard.Add($"{old}>{now}"));
        return inventory;
    }

    /// <summary>
    /// A row holds the starting count of ore (null for no entry), whether emptied entries are
    /// dropped, the change, its answer and the events. Adding stops at int.MaxValue: from one below
    /// it, adding 9 tells +1. Removing stops at zero: 10 out of 4 tells -4. A negative add goes
    /// below zero: 3 and -5 make -2. Setting a count is told as the difference, 5 to 2 as -3, and
    /// an equal count is silent. RemoveAll keeps the entry unless emptied ones are dropped.
    /// </summary>
    public static readonly TheoryData<int?, bool, Func<InventoryData, int>, int, string> Changes = new()
    {
        { null, false, data => data.AddItem("ore", 5, false), 5, "new ore, +5, 0>5, =5" },
        { null, false, data => data.AddItem("ore", 0, false), 0, "new ore" },
        { 3, false, data => data.AddItem("ore", -5, false), -2, "+-5, 3>-2, =-2" },
        { int.MaxValue - 1, false, data => data.AddItem("ore", 9, false), int.MaxValue,
            $"+1, {int.MaxValue - 1}>{int.MaxValue}, ={int.MaxValue}" },
        { 4, false, data => data.RemoveItem("ore", 10, false), 0, "-4, 4>0, =0" },
        { 4, true, data => data.RemoveItem("ore", 10, false), 0, "-4, 4>0, =0, gone ore" },
        { 0, true, data => data.RemoveItem("ore", 1, false), 0, "gone ore" },
        { null, true, data => data.RemoveItem("ore", 1, false), 0, "" },
        { 5, false, data => data.SetItemCount("ore", 2, false), 2, "-3, 5>2, =2" },
        { 2, true, data => data.SetItemCount("ore", 5, false), 5, "+3, 2>5, =5" },
        { 2, true, data => data.SetItemCount("ore", 2, false), 2, "" },
        { 2, false, data => data.DeleteItemEntry("ore", false) ? 1 : 0, 1, "-2, 2>0, =0, gone ore" },
        { 0, false, data => data.DeleteItemEntry("ore", false) ? 1 : 0, 1, "gone ore" },
        { null, false, data => data.DeleteItemEntry("ore", false) ? 1 : 0, 0, "" },
        { 7, false, data => { data.RemoveAll(false); return data.ItemKeyCount; }, 1, "all" },
        { 7, true, data => { data.RemoveAll(false); return data.ItemKeyCount; }, 0, "all" },
        { 1, false, data => { data.AddItem([("ore", 1), ("ore", 2)], false); return data.TotalItemCount; }, 4, "+1, 1>2, =2, +2, 2>4, =4" },
    };

    /// <summary>
    /// A new key is told first, then the amount, the listener of that one item and the resulting
    /// count, and a dropped key comes last. Null starts without an entry, while zero starts with an
    /// entry holding 0, which can still be told as gone.
    /// </summary>
    [Theory, MemberData(nameof(Changes))]
    public void A_change_is_told_in_its_order(int? held, bool dropsEmpty, Func<InventoryData, int> change, int answer, string told)
    {
        var inventory = Listened(held is { } count ? new() { ["ore"] = count } : [], dropsEmpty);
        Assert.Equal(answer, change(inventory));
        Assert.Equal(told, string.Join(", ", heard));
    }

    [Fact]
    public void An_item_that_is_missing_changes_nothing()
    {
        ExpectError("ItemKeyProvider is null");
        var inventory = Listened([], false);
        Assert.Equal(0, inventory.GetItemCount((ItemKeyProvider)null!) + inventory.AddItem((ItemKeyProvider)null!, 3, false));
        // The pair without an item is skipped and the pair after it is still set.
        inventory.SetItemCount([(null!, 3), (Item(""), 4)], false);
        Assert.Equal([("", 4)], inventory.Dictionary.Select(entry => (entry.Key, entry.Value)));
    }

    static readonly SaveHealth_Inventory health = new();
    const string Save = "Default.save", Backup = "Default.save.bac";

    [Fact]
    public void The_players_counts_outlast_the_game()
    {
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        Content.Load([ContentFile.FromText("Store.json", """
            { "blueprint": { "components": [{ "type": "MNF_InventoryData", "inventory": { "installGlobal": true, "isPersistent": true } }] } }
            """)], typeof(Actor).Assembly);
        var first = Started();
        Assert.Same(first, GlobalDataSets.GetDataSet<IInventory>());
        // The last argument decides whether the change is saved at once. Ore is saved and coin is
        // not, so the file holds a total of 3, not 12, until SaveData writes both.
        first.AddItem("ore", 3, true);
        first.AddItem("coin", 9, false);
        Assert.Equal("Global-InventoryData", health.GetInventoryDataKey());
        Assert.Equal(3, SaveStore.Local.Load<InventoryData?>(health.GetInventoryDataKey(), Save, null)?.TotalItemCount);
        first.SaveData(null);
        // A second store is cloned and installed, as on a new start of the game, and both keys
        // must come back in the order they were added.
        Assert.Equal(["ore", "coin"], Started().AvailableItemKeys);

        static InventoryData Started()
        {
            Objects.Clone(Assets.Find<SceneObject>("Store")!).GetComponent<MNF_InventoryData>()!.InstallManifestData(null);
            return GlobalDataSets.GetDataSet<InventoryData>();
        }
    }

    /// <summary>
    /// A backup is asked for when the save lacks the inventory and the backup holds a count above
    /// zero. A saved count of 0 is still a valid save.
    /// </summary>
    [Theory]
    [InlineData(null, 5, true)]
    [InlineData(0, 5, false)]     // spent, not lost
    [InlineData(null, 0, false)]
    [InlineData(null, null, false)]
    public void A_lost_inventory_asks_for_its_backup(int? saved, int? backedUp, bool isLost)
    {
        foreach (var (file, count) in new[] { (Save, saved), (Backup, backedUp) })
        {
            // Null writes nothing, so the file has no entry under the data key at all.
            if (count is not { } held) continue;
            var inventory = new InventoryData();
            inventory.AddItem("ore", held, false);
            SaveStore.Local.Save(health.GetInventoryDataKey(), file, inventory);
        }
        Assert.Equal((isLost, !isLost), (health.IsSaveBackupRequired(Save, Backup), health.IsSaveFileHealthy(Save, Backup)));
    }
}
