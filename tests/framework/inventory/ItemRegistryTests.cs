/*
 * Checks how items loaded from JSON are listed, found by key and initialized through a global
 * registry. Shop loads a fixed set of goods and lists and returns the installer of a cloned
 * registry; the tests that use it then call InstallField, after which GlobalSingle gives the
 * keeper. Item looks up a loaded asset by name, so content must be loaded first. Price writes down
 * its Initialize calls, which lets the tests see both the order and the number of initializations.
 */
namespace Norvane.Tests;

public sealed class ItemRegistryTests : GameTest
{
    /// <summary>
    /// Implements both initializer interfaces, so one initialization adds two entries to Told: the
    /// item's name and then its key. That makes repeated initialization visible as a count above
    /// two.
    /// </summary>
    class Price : DataSet<Price>, IInitializedNorvaneObject<ItemKeyProvider>, IInitializedNorvaneObject<string>
    {
        public int Coins;
        [RunTime] public List<string> Told = [];
        public bool IsInitialized { get; set; }
        public void Initialize(ItemKeyProvider item) => Told.Add(item.name);
        public void Initialize(string key) => Told.Add(key);
    }

    /// <summary>
    /// The "price" entry in the JSON fills _price, and GetInstallers offers it to the item. This is
    /// how GetDataSet&lt;Price&gt;() comes to return 7 coins.
    /// </summary>
    class Ware : ItemKeyProviderDataSetContext
    {
        [Authored] DSInstaller<Price> _price = new();
        public override IDataSetInstaller[] GetInstallers() => [_price];
    }

    /// <summary>Two items that register themselves, two that are only in lists, and a registry that is not installed yet.</summary>
    static DSInstaller<InventoryRepresentationKeeper> Shop(string registry = "")
    {
        // Lamp and Fuse do not register themselves, so they can reach the registry only through
        // lists. All registers itself and pulls in More as a sublist, while More alone would stay
        // out. Lamp stands in both lists to test duplicates.
        Content.Load([
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Kind", "Name"] }"""),
            Goods("Drill", ""), Goods("Rope", ""), Goods("Lamp", """, "autoInstallToSystem": false"""),
            Goods("Fuse", """, "autoInstallToSystem": false"""),
            ContentFile.FromText("All.json", """{ "type": "ItemRepresentationList", "pairs": ["Lamp", "Drill"], "subLists": ["More"] }"""),
            ContentFile.FromText("More.json",
                """{ "type": "ItemRepresentationList", "autoInstallToSystem": false, "pairs": ["Fuse", "Lamp"] }"""),
            ContentFile.FromText("Shop.json", $$"""
                { "blueprint": { "components": [{ "type": "InventoryRepresentationKeeperManifest", "inventoryRepresentationKeeper": { "installGlobal": true {{registry}} } }] } }
                """)], typeof(Actor).Assembly, typeof(ItemRegistryTests).Assembly);
        // The installer is read from the cloned object through its field name. It is handed over
        // before installation, so each caller decides when the keeper appears.
        var manifest = Objects.Clone(Assets.Find<SceneObject>("Shop")!).GetComponent<InventoryRepresentationKeeperManifest>()!;
        return (DSInstaller<InventoryRepresentationKeeper>)FieldTable.Find(manifest.GetType(), "inventoryRepresentationKeeper")!
            .Get(manifest)!;

        // The text in more is pasted behind the price object, so it must be empty or begin with a
        // comma. The same holds for the registry argument of Shop.
        static ContentFile Goods(string name, string more) => ContentFile.FromText(name + ".json", $$"""
            { "type": "Ware", "keywords": [{ "Key": "Kind", "StringValue": "Ware" }, { "Key": "Name", "StringValue": "{{name}}" }], "price": { "Coins": 7 } {{more}} }
            """);
    }

    static Ware Item(string name) => Assets.Find<Ware>(name)!;

    /// <summary>
    /// In the first row All gives Lamp and Drill, its sublist adds Fuse and skips the known Lamp,
    /// and Rope follows by registering itself. In the second row More gives Fuse and Lamp first, so
    /// All adds just Drill before Rope.
    /// </summary>
    [Theory]
    [InlineData("", "Lamp Drill Fuse Rope")]                                             // in the order of registration
    [InlineData(""", "itemRepresentationLists": ["More"]""", "Fuse Lamp Drill Rope")]    // the registry's own lists come first
    public void The_registry_lists_items_in_its_configured_order(string registry, string order)
    {
        var installer = Shop(registry);
        installer.InstallField(null);
        var keeper = InventoryRepresentationKeeper.GlobalSingle;
        Assert.Equal(order, string.Join(' ', keeper.KnownItemKeys.Values.Select(item => item.name)));
        // Every keyword value serves as a category here: all four goods share "Ware", while "Rope"
        // holds a single item.
        Assert.Equal(4, keeper.CategoryDictionary["Ware"].Count);
        Assert.Same(Item("Rope"), keeper.CategoryDictionary["Rope"].Values.Single());

        // The clone has the same keywords but is another object. The lookup goes by key and must
        // return the registered asset, not the copy.
        var late = (Ware)Objects.Clone(Item("Rope"));
        Assert.Same(Item("Rope"), late.GetDefaultKeeperItemContext());
    }

    /// <summary>
    /// Lamp is already in the list's pairs, so its listOrder of 30 neither moves nor repeats it.
    /// Rope follows with 10, then Axe and Saw share 20 and are sorted by name although Saw is
    /// loaded first. Bread names no list, and ToolBase has no keywords, so both are left out.
    /// </summary>
    [Fact]
    public void Items_that_name_a_list_follow_its_own_pairs_by_order_then_by_name()
    {
        Content.Load([
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            ContentFile.FromText("Tools.json", """{ "type": "ItemRepresentationList", "pairs": ["Lamp"] }"""),
            ContentFile.FromText("Wares.json", """
                { "list": "Ware", "assets": [
                    { "name": "Saw", "keywords": [{ "Key": "Name", "StringValue": "Saw" }], "lists": ["Tools"], "listOrder": 20 },
                    { "name": "Axe", "keywords": [{ "Key": "Name", "StringValue": "Axe" }], "lists": ["Tools"], "listOrder": 20 },
                    { "name": "Rope", "keywords": [{ "Key": "Name", "StringValue": "Rope" }], "lists": ["Tools"], "listOrder": 10 },
                    { "name": "Lamp", "keywords": [{ "Key": "Name", "StringValue": "Lamp" }], "lists": ["Tools"], "listOrder": 30 },
                    { "name": "Bread", "keywords": [{ "Key": "Name", "StringValue": "Bread" }] },
                    { "name": "ToolBase", "lists": ["Tools"] } ] }
                """)], typeof(Actor).Assembly, typeof(ItemRegistryTests).Assembly);
        Assert.Equal(["Lamp", "Rope", "Axe", "Saw"],
            Assets.Find<ItemRepresentationList>("Tools")!.Pairs.Select(pair => pair.KeyProvider!.name));
    }

    [Fact]
    public void An_item_leads_to_its_data_and_back()
    {
        Shop().InstallField(null);
        var lamp = Item("Lamp");
        Assert.Equal(7, ((ItemKeyProvider)lamp).GetDataSet<Price>().Coins);
        Assert.Equal(["Lamp", lamp.Key], lamp.GetDataSet<Price>().Told);
        // The full key joins name and value pairs with commas, while the minimized key joins just
        // the values with an underscore.
        Assert.Same(lamp, HInventoryExtensions.GetItemKeyProviderFromItemKey("Kind=Ware,Name=Lamp"));
        Assert.Same(lamp, InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys["Ware_Lamp"]);
        // A partial key matches no item, even though four items have that keyword. The Try method
        // reports this as false, the direct lookup by throwing.
        Assert.False(HInventoryExtensions.TryGetItemKeyProviderFromItemKey("Kind=Ware", out _));
        Assert.Throws<KeyNotFoundException>(() => HInventoryExtensions.GetDefaultKeeperItemContext("Kind=Ware"));

        // The drill is an item itself, but the context getter must prefer the lamp stored in its
        // data sets.
        IDataSetContext holder = Item("Drill");
        var held = new RefVar<ItemKeyProvider> { Value = lamp };
        holder.SetDataSet(held);
        Assert.Same(lamp, new CG_ItemKeyContext().GetAddressMain(holder));
    }

    [Fact]
    public void Items_are_initialized_once_on_request()
    {
        Shop(""", "autoInitialize": false""").InstallField(null);
        var keeper = InventoryRepresentationKeeper.GlobalSingle;
        // Reading the data set does not initialize it; with autoInitialize off, Told stays empty
        // after installation.
        var price = Item("Drill").GetDataSet<Price>();
        Assert.Empty(price.Told);
        new SceneObject("Start").AddComponent<InitializeRepresentationKeeperItemKeys>();
        keeper.InitializeContexts();
        // One pass adds a name and a key, so 2 means one pass; a second would give 4.
        Assert.Equal(2, price.Told.Count);

        // Without a global keeper, an item that was prepared before reports that it is not, and
        // TryGetDataSet returns false instead of throwing.
        GlobalDataSets.SetDataSet<InventoryRepresentationKeeper>(null);
        IDataSetContext drill = Item("Drill");
        Assert.False(drill.IsDataPrepared);
        Assert.False(drill.TryGetDataSet<Price>(out _));
    }
}
