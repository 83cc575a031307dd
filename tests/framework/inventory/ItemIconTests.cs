/*
 * Checks how pictures of items are loaded, shared and chosen. Requesters turn to a
 * DS_ItemIconGetter, which loads through its IIconGetter at the first request, passes the picture
 * to those who wait and releases it when the last has gone. SlowIcon takes the place of a real
 * getter, so that a test can decide when a load ends, and notes the calls in heard. Other tests
 * set the sprites of real getters through FieldTable and look at what arrives.
 */
namespace Norvane.Tests;

public sealed class ItemIconTests : GameTest
{
    readonly List<string> heard = [];

    /// <summary>An icon whose loading time the test controls.</summary>
    sealed class SlowIcon(List<string> heard) : IIconGetter
    {
        /// <summary>
        /// Holds the callback of the latest load and is null before the first. A new load
        /// overwrites it, so a test that needs an older callback must keep it.
        /// </summary>
        public Action? Finish;
        public void Initialize(string itemKey, IDataSetContext? context) { }
        public void LoadItemIcon(Action? onLoaded) { heard.Add("load"); Finish = onLoaded; }
        public void ReleaseItemIcon() => heard.Add("release");
        /// <summary>
        /// The picture is null because these tests watch who is called, not what is shown.
        /// </summary>
        public void HandleIconRequester(IIconRequester requester) => requester.OnIconReceived(null);
    }

    [Fact]
    public void A_picture_is_loaded_once_for_all_who_show_it()
    {
        var slow = new SlowIcon(heard);
        var icon = new DS_ItemIconGetter { IconGetter = slow };
        IconRequester_Sprite Viewer(string name) => new(name, 1, _ => heard.Add(name));
        IconRequester_Sprite a = Viewer("a"), b = Viewer("b"), c = Viewer("c");

        a.Request(icon);
        b.Request(icon);
        // Asking twice counts once: b is heard a single time after the load.
        b.Request(icon);
        slow.Finish!();
        // The picture is already there, so c gets it at once and no second load is heard.
        c.Request(icon);
        Assert.Equal("load a b c", Heard());

        foreach (var viewer in (IconRequester_Sprite[])[a, b, c]) viewer.Release();
        a.Request(icon);
        // Keeps the callback of a load that is given up before it ends. Releasing a drops that
        // load, and b starts another. When the old callback then comes in, b must not be served by
        // it, and hears its name only after the new load finishes.
        var late = slow.Finish!;
        a.Release();
        b.Request(icon);
        late();
        Assert.Equal("release load release load", Heard());  // the late icon has already been released
        slow.Finish!();
        Assert.Equal("b", Heard());

        string Heard()
        {
            var text = string.Join(' ', heard);
            heard.Clear();
            return text;
        }
    }

    [Fact]
    public void An_obtained_item_hands_out_its_displays()
    {
        Content.Load([ContentFile.FromText("Card.json", """{ "blueprint": {} }"""),
            ContentFile.FromText("Medal.json",
                """{ "type": "SOContext_ObtainedItem", "obtainedItem": { "SingleDisplayedBlueprint": "Card" } }""")],
            typeof(Actor).Assembly);
        var context = Assets.Find<SOContext_ObtainedItem>("Medal")!;
        context.PrepareDataIfNot();
        var medal = ((IDataSetContext)context).GetDataSet<IObtainedItem>();
        medal.RequestSingleDisplayedBlueprint("Panel", context, (_, card) => heard.Add(card!.name));
        // The medal has no blueprint for the summary panel. The callback is still called, with
        // null, so a caller is not left waiting.
        medal.RequestObtainedSummaryPanelDisplayBlueprint("Panel", context, (_, card) => heard.Add(card?.name ?? "none"));
        Assert.Equal(["Card", "none"], heard);
    }

    /// <summary>
    /// The three sources give different numbers, 3 written in the content, 5 from the bag and 7
    /// from the card's variable, so the result shows which one was read.
    /// </summary>
    [Theory]
    [InlineData(""" "directItemCount": 3 """, 3)]
    [InlineData(""" "itemCountFetch": "InventoryGetter" """, 5)]
    [InlineData(""" "itemCountFetch": "VariableGetter" """, 7)]
    public void An_actor_shows_the_icon_of_its_item_while_it_runs(string count, int expected)
    {
        var bag = new InventoryData();
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet(bag);
        Content.Load([ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Name"] }"""),
            ContentFile.FromText("Ruby.json",
                """{ "type": "SOContext_CombinedUpgrade", "keywords": [{ "Key": "Name", "StringValue": "Ruby" }] }"""),
            ContentFile.FromText("Card.json", $$"""
                { "blueprint": { "components": [{ "type": "Actor_ItemIcon", "loadedItemKey": { "value": "Ruby" }, "images": ["Look"], {{count}} }],
                  "children": [{ "name": "Look", "rect": [0, 0, 9, 9], "components": ["Image"] }] } }
                """)], typeof(Actor).Assembly);
        var ruby = Assets.Find<ItemKeyProvider>("Ruby")!;
        var icon = ruby.GetDataSet<DS_ItemIconGetter>();
        bag.AddItem(ruby, 5, false);
        var picture = new Sprite(Texture.White);
        icon.IconGetter = new IconGetter_DirectSprite();
        FieldTable.Find(typeof(IconGetter_DirectSprite), "sprite")!.Set(icon.IconGetter, picture);

        var card = Objects.Clone(Assets.Find<SceneObject>("Card")!).GetComponent<Actor_ItemIcon>()!;
        card.InitializeIfNot();
        // The variable is set after the card is initialized and before it begins, when the count
        // is fetched. It is present in all three cases, though one of them uses it.
        card.SetDataSet<IVar<int>>(new IntVar { Value = 7 });
        card.BeginIfNot();
        Assert.Equal((picture, expected, card),
            (card.GetComponentInChildren<Image>()!.Sprite, card.RequestedItemCount, Assert.Single(icon.Requests)));
        card.StopIfNot();
        Assert.Empty(icon.Requests);
    }

    /// <summary>
    /// Count windows include both ends: 3 lies in 1 to 4, and 5 opens the next window. A count of
    /// 100 is in no window and gets the picture of the first pack. Wishes must match exactly, so
    /// "big" and an empty wish fall back to the Default entry.
    /// </summary>
    [Theory]
    [InlineData("IconGetter_ItemCountSprite", "", 0, "None")]
    [InlineData("IconGetter_ItemCountSprite", "", 3, "Some")]
    [InlineData("IconGetter_ItemCountSprite", "", 5, "Many")]
    [InlineData("IconGetter_ItemCountSprite", "", 100, "None")]
    [InlineData("IconGetter_RequestMapSprite", "Big", 1, "Many")]
    [InlineData("IconGetter_RequestMapSprite", "big", 1, "None")]
    [InlineData("IconGetter_RequestMapSprite", "", 1, "None")]
    public void A_picture_follows_the_count_or_the_wish(string getter, string wish, int count, string expected)
    {
        Sprite? shown = null;
        var pictures =
            new Dictionary<string, Sprite> { ["None"] = new(Texture.White), ["Some"] = new(Texture.White), ["Many"] = new(Texture.White) };
        IIconGetter icon = getter == "IconGetter_ItemCountSprite" ? new IconGetter_ItemCountSprite() : new IconGetter_RequestMapSprite();
        if (icon is IconGetter_ItemCountSprite)
            FieldTable.Find(icon.GetType(), "countSpritePacks")!.Set(icon, new CountSpritePack[]
                { new()
                {
                    ItemCountWindow = new(0, 0),
                    Sprite = pictures["None"]
                }, new() { ItemCountWindow = new(1, 4), Sprite = pictures["Some"] },
                    new() { ItemCountWindow = new(5, 99), Sprite = pictures["Many"] } });
        else
            FieldTable.Find(icon.GetType(), "requestSpritePacks")!.Set(icon, new RequestSpritePack[]
                { new() { Request = "Default", Sprite = pictures["None"] }, new() { Request = "Big", Sprite = pictures["Many"] } });
        // The picture arrives within the Request call, so shown can be checked right after it.
        new IconRequester_Sprite(wish, count, sprite => shown = sprite).Request(new DS_ItemIconGetter { IconGetter = icon });
        Assert.Same(pictures[expected], shown);
    }

    [Fact]
    public void Each_request_gets_a_random_picture()
    {
        Sprite[] pictures = [new(Texture.White), new(Texture.White), new(Texture.White)];
        var (icon, shown) = (new IconGetter_RandomFromSpriteList(), new HashSet<Sprite?>());
        FieldTable.Find(icon.GetType(), "sprites")!.Set(icon, pictures.ToList());
        // With an even choice, one given picture stays out of 100 draws with a chance of
        // (2/3)^100, about 2.5 in 10^18, so a failure is hardly ever bad luck.
        for (var i = 0; i < 100; i++)
            new IconRequester_Sprite("", 1, sprite => shown.Add(sprite)).Request(new DS_ItemIconGetter { IconGetter = icon });
        Assert.Equal(pictures.ToHashSet(), shown!);
    }
}
