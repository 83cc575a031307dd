/*
 * Puts items on counters, rows, cards and panels, and checks what they show, where new items fly
 * to and when the displays run. The constructor installs the bag and the fly targets as global
 * data sets and loads two gems with the blueprints. Tests then change a count in the bag and read
 * the label of a display that was never told directly. Card builds a running actor for one gem,
 * while TextOf and Goals read the results back.
 */
using Engine;

namespace Norvane.Tests;

/// <summary>Displays that show an item and wait for more of it.</summary>
public sealed class ItemDisplayTests : GameTest
{
    readonly InventoryData bag = new();
    readonly DS_ItemFlyTransforms targets = new();

    /// <summary>
    /// Lists an icon getter among its installers, so a gem from the content answers GetDataSet for
    /// DS_ItemIconGetter.
    /// </summary>
    class Jewel : ItemKeyProviderDataSetContext
    {
        public DSInstaller<DS_ItemIconGetter> Icon = new();
        public override IDataSetInstaller[] GetInstallers() => [Icon];
    }

    class Item : MBDataSetManifest
    {
        /// <summary>
        /// Inlined lets the content write "value" on the component itself. Card.json leaves it out,
        /// and the Card method fills it in.
        /// </summary>
        [Authored, Inlined] DSInstaller<RefVar<ItemKeyProvider>> _item = new();
        /// <summary>
        /// Puts the variable among the data sets of the actor, where states and tests find it as
        /// IVar of ItemKeyProvider.
        /// </summary>
        public override void OnInstallManifestData(IActor? actor) => _item.InstallField(actor);
    }

    public ItemDisplayTests()
    {
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet(bag);
        GlobalDataSets.SetDataSet(targets);
        // The test assembly is passed along with the game's, because the content names Jewel and
        // Item, which are declared here. Exact extends Counter and differs from it in the number
        // format alone.
        Content.Load([
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind", "Name"] }"""),
            ContentFile.FromText("gems.json", """
                { "list": "Jewel", "assets": [
                    { "name": "Ruby", "keywords": [{ "Key": "Kind", "StringValue": "Gem" }, { "Key": "Name", "StringValue": "Ruby" }] },
                    { "name": "Opal", "keywords": [{ "Key": "Kind", "StringValue": "Gem" }, { "Key": "Name", "StringValue": "Opal" }] } ] }
                """),
            ContentFile.FromText("all.json", """{ "type": "ItemRepresentationList", "pairs": ["Ruby", "Opal"] }"""),
            ContentFile.FromText("Counter.json", """
                { "blueprint": { "components": [
                    { "type": "Item", "value": "Ruby" },
                    { "type": "Actor_BasicItemDisplay", "autoStartAndStop": true, "movementTarget": ".", "texts": ["Text"] } ],
                  "children": [{ "name": "Text", "rect": [0, 0, 9, 9], "components": ["Label"] }] } }
                """),
            ContentFile.FromText("Exact.json",
                """{ "blueprint": { "extends": "Counter", "set": { "Actor_BasicItemDisplay.useSpaceSeparatedNumberFormat": true } } }"""),
            ContentFile.FromText("Row.json", """{ "blueprint": { "rect": [0, 0, 9, 9], "components": ["Label", { "type": "BasicItemDisplayer", "ItemNameText": "." }] } }"""),
            ContentFile.FromText("Card.json", """
                { "blueprint": { "components": [
                    { "type": "CoreActor", "running": "Run" }, "CoreManifest", "Item", { "type": "MNF_ImageArray", "Images": ["Look"] }, { "type": "ItemDisplayBaseElementsManifest", "CountText": "Text" } ],
                  "children": [
                    { "name": "Look", "rect": [0, 0, 9, 9], "components": ["Image"] }, { "name": "Text", "rect": [0, 0, 9, 9], "components": ["Label"] },
                    { "name": "Run", "components": ["MultiStateComponent", "ItemDisplaySetIconState", { "type": "ItemDisplaySetCountTextState", "prefix": "x" }] } ] } }
                """)], typeof(Actor).Assembly, GetType().Assembly);
    }

    static ItemKeyProvider Find(string gem) => Assets.Find<ItemKeyProvider>(gem)!;
    static string TextOf(SceneObject display) => display.GetComponentInChildren<Label>()!.Text;

    /// <summary>
    /// A target is looked up by the full key of the item, then by its category Gem, then as
    /// DefaultTransform. Under one key the latest registration wins, and removing it uncovers the
    /// one before: without the pouch Ruby flies to the vault again, while Opal falls back to home
    /// once Gem has no target.
    /// </summary>
    [Fact]
    public void An_item_flies_to_the_target_that_was_registered_last()
    {
        var (home, vault, pouch) = (Place("Home"), Place("Vault"), Place("Pouch"));
        targets.DefaultTransform = home;
        Assert.Equal("Home Home", Goals);
        targets.RegisterFlyTargetAsTransform("Gem", vault);
        Assert.Equal("Vault Vault", Goals);
        targets.RegisterFlyTargetAsTransform(Find("Ruby").Key, vault);
        targets.RegisterFlyTargetAsTransform(Find("Ruby").Key, pouch);
        Assert.Equal("Pouch Vault", Goals);
        targets.RemoveFlyTargetAsTransform(Find("Ruby").Key, pouch);
        targets.RemoveFlyTargetAsTransform("Gem", vault);
        Assert.Equal("Vault Home", Goals);
        targets.RemoveFlyTargetAsTransform(Find("Ruby").Key, vault);

        // The counter starts by itself and registers its own transform for Ruby, since its
        // movementTarget is "."; switching it off withdraws that target.
        var counter = Objects.Clone(Assets.Find<SceneObject>("Counter")!);
        Assert.Equal("Counter(Clone) Home", Goals);
        counter.SetActive(false);
        Assert.Equal("Home Home", Goals);

        static Transform Place(string name) => new SceneObject(name).transform;
    }

    /// <summary>
    /// Ruby's goal comes first and Opal's second, looked up anew at each read.
    /// </summary>
    string Goals => $"{targets.GetFlyTransformForItemKey(Find("Ruby")).name} {targets.GetFlyTransformForItemKey(Find("Opal")).name}";

    /// <summary>
    /// The plain counter shortens large numbers, 1234567 to 1.2M, and leaves 999 as it is. Exact
    /// shows all digits.
    /// </summary>
    [Theory]
    [InlineData(999, "999", "999")]
    [InlineData(1234567, "1.2M", "1234567")]
    public void A_counter_follows_the_players_belongings(int count, string brief, string exact)
    {
        var (counter, other) = (Objects.Clone(Assets.Find<SceneObject>("Counter")!), Objects.Clone(Assets.Find<SceneObject>("Exact")!));
        Assert.Equal("0", TextOf(counter));
        bag.SetItemCount(Find("Ruby"), count, false);
        Assert.Equal((brief, exact), (TextOf(counter), TextOf(other)));

        // The count waits half a second and then runs for one second towards 10, with a start
        // below zero shown as 0. At 0.4 seconds it still reads 0. At 1.05 seconds it is 0.55 into
        // the run, so about 5, and the range of 4 to 6 leaves room for the length of a frame.
        counter.GetComponent<IBasicItemDisplay>()!.SetItemCountAnimated(Find("Ruby"), -5, 10, 1, 0.5f);
        game.Seconds(0.4f);
        Assert.Equal("0", TextOf(counter));
        game.Seconds(0.65f);
        Assert.InRange(int.Parse(TextOf(counter)), 4, 6);
        game.Seconds(1);
        Assert.Equal(brief, TextOf(counter)); // the player's actual count, whatever has arrived

        counter.GetComponent<IBasicItemDisplay>()!.SetItemCountAnimated(Find("Ruby"), 0, 10, 1, 0.5f);
        // The run must end although the clock is suspended, or the label would still show a number
        // from the animation.
        Clock.IsSuspended = true; // by a panel: the items fly on
        game.Seconds(2);
        Assert.Equal(brief, TextOf(counter));
    }

    [Fact]
    public void A_panel_keeps_one_display_for_each_item()
    {
        var panel = new DS_ItemDisplays();
        var told = new List<string>();
        // The item is read from the display itself, so the display must still have its data sets
        // when the event is raised.
        panel.onRemoved += display => told.Add(display.GetDataSet<IVar<ItemKeyProvider>>().Value.name);
        panel.onCleared += () => told.Add("cleared");
        panel.onDisplayOrderChanged += () => told.Add("order");
        var (ruby, opal) = (Card("Ruby"), Card("Opal"));
        panel.AddActor(ruby);
        panel.AddActor(opal);
        Assert.Same(opal, panel.ItemKeyMainDictionary[Find("Opal").Key]);
        // Drops whatever was told while the displays were added, so the list below shows Clear
        // alone.
        told.Clear();
        panel.Clear(alsoStopActors: true, alsoDestroyActors: false);
        // Displays are removed from the last added to the first, and the panel tells that it is
        // cleared and reordered after they have gone.
        Assert.Equal(["Opal", "Ruby", "cleared", "order"], told);
        Assert.False(ruby.IsRunning || opal.IsRunning || panel.ItemKeyProviderActorDictionary.Count > 0);
    }

    [Fact]
    public void The_data_of_listed_items_is_saved_on_an_event()
    {
        Content.Load([ContentFile.FromText("events.json", """{ "list": "EventKey", "assets": ["Leave"] }"""),
            ContentFile.FromText("Saver.json", """
            { "blueprint": { "components": ["StatelessActor",
                { "type": "SaveRepresentationListDatasetsOnEvent", "representationLists": ["all"], "event": { "key": "Leave", "address": "Global" } }] } }
            """)], typeof(Actor).Assembly);
        var saver = Objects.Clone(Assets.Find<SceneObject>("Saver")!);
        List<string> saved = [];
        // The handler notes the gem's name in place of real saving, which shows who was asked and
        // in which order.
        foreach (var gem in new[] { "Ruby", "Opal" }) ((Jewel)Find(gem)).onRequestSaveData += context => saved.Add(context.name);
        var state = saver.GetComponent<SaveRepresentationListDatasetsOnEvent>()!;
        state.CheckoutEnter(saver.GetComponent<IActor>()!);
        EventRegistry.Raise("Leave");
        // Leaving the state ends the listening. If it did not, the second Leave would add both
        // names again.
        state.CheckoutExit();
        EventRegistry.Raise("Leave");
        Assert.Equal(["Ruby", "Opal"], saved);
    }

    [Fact]
    public void States_begin_and_stop_the_displays_of_a_panel()
    {
        Content.Load([ContentFile.FromText("Shelf.json", """
            { "blueprint": { "components": ["StatelessActor", { "type": "State_En_BeginItemDisplays" }, { "type": "State_En_StopItemDisplays" }] } }
            """)], typeof(Actor).Assembly);
        var shelf = Objects.Clone(Assets.Find<SceneObject>("Shelf")!);
        var actor = shelf.GetComponent<IActor>()!;
        var panel = new DS_ItemDisplays();
        actor.SetDataSet(panel);
        Actor[] cards = [Card("Ruby"), Card("Opal")];
        foreach (var card in cards)
        {
            // Card hands out running actors. They are stopped here, so that a running card further
            // down proves that the state began it.
            card.StopIfNot();
            panel.AddActor(card);
        }
        var begin = shelf.GetComponent<State_En_BeginItemDisplays>()!;
        begin.CheckoutEnter(actor);
        Assert.All(cards, card => Assert.True(card.IsRunning));
        begin.CheckoutExit();
        Assert.All(cards, card => Assert.False(card.IsRunning));
        // The cards are begun again because leaving the state has just stopped them, and the stop
        // state needs something to stop.
        begin.CheckoutEnter(actor);
        shelf.GetComponent<State_En_StopItemDisplays>()!.CheckoutInstant(actor);
        Assert.All(cards, card => Assert.True(card.IsAlive() && !card.IsRunning));
        // The stop state also takes the cards out of the panel, yet does not destroy them.
        Assert.Empty(panel.DisplayOrder);
    }

    /// <summary>
    /// The options are pasted behind the animator entry and so start with a comma. With a delay of
    /// 0.5 the trigger is not yet set after 0.3 seconds but is after 0.6; without one it must be
    /// set at once, with no time passing.
    /// </summary>
    [Theory]
    [InlineData("", 0, true)]
    [InlineData(""", "triggerDelay": 0.5""", 0.3f, false)]
    [InlineData(""", "triggerDelay": 0.5""", 0.6f, true)]
    public void An_animator_is_triggered_when_the_count_changes(string options, float seconds, bool isTriggered)
    {
        Content.Load([ContentFile.FromText("Bell.json", $$"""
            { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, { "type": "Item", "value": "Ruby" }, "Animator"],
              "children": [{ "name": "Run", "components": [{ "type": "OnItemCountChangeTriggerAnimatorState", "animator": "/" {{options}} }] }] } }
            """)], typeof(Actor).Assembly, GetType().Assembly);
        var bell = Objects.Clone(Assets.Find<SceneObject>("Bell")!).GetComponent<CoreActor>()!;
        bell.InitializeIfNot();
        bell.BeginIfNot();
        // The bell holds Ruby, so a change of Opal must not ring it.
        bag.AddItem(Find("Opal"), 1, false);
        Assert.False(bell.GetComponent<Animator>()!.GetBool("Play"));
        bag.AddItem(Find("Ruby"), 1, false);
        if (seconds > 0) game.Seconds(seconds);
        Assert.Equal(isTriggered, bell.GetComponent<Animator>()!.GetBool("Play"));
    }

    [Fact]
    public void A_display_shows_its_item_and_how_many_there_are()
    {
        var card = Card("Ruby");
        bag.SetItemCount(Find("Ruby"), 3, false);
        bag.SetItemCount(Find("Opal"), 7, false);
        Assert.Equal("x3", TextOf(card.sceneObject));
        // The running card has to switch to the new item. It then shows Opal's 7, and the later
        // change of Ruby to 4 must not reach it.
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = Find("Opal");
        bag.SetItemCount(Find("Ruby"), 4, false);
        Assert.Equal("x7", TextOf(card.sceneObject));
    }

    [Fact]
    public void A_simple_row_holds_the_icon_only_while_it_is_active()
    {
        var icon = Find("Ruby").GetDataSet<DS_ItemIconGetter>();
        icon.IconGetter = new IconGetter_DirectSprite();
        var row = Objects.Clone(Assets.Find<SceneObject>("Row")!).GetComponent<BasicItemDisplayer>()!;
        row.DisplayItem(Find("Opal"));
        row.DisplayItem(Find("Ruby"));
        // Showing Ruby after Opal leaves one request on Ruby's icon, made by the row itself.
        Assert.Equal(("Ruby", row), (row.ItemNameText.Text, Assert.Single(icon.Requests)));
        row.sceneObject.SetActive(false);
        Assert.Empty(icon.Requests);
        // The row asks for the icon again when it is switched on, without another DisplayItem.
        row.sceneObject.SetActive(true);
        Assert.Single(icon.Requests);
    }

    /// <summary>
    /// The order matters: the item variable can be looked up once the actor is initialized, and it
    /// is set before the actor begins, so that the states start with the right gem.
    /// </summary>
    static CoreActor Card(string gem)
    {
        var card = Objects.Clone(Assets.Find<SceneObject>("Card")!).GetComponent<CoreActor>()!;
        card.InitializeIfNot();
        card.GetDataSet<IVar<ItemKeyProvider>>().Value = Find(gem);
        card.BeginIfNot();
        return card;
    }
}
