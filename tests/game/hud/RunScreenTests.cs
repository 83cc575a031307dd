/*
 * Plays a run on a small map and checks what its screen shows: cargo and finds, notices, the bag
 * with its bombs, and the buttons for chain bombs and for going home. StartRun comes first in a
 * test, because it sets unit and screen, on which the helpers rely. It also holds the unit still,
 * so that nothing but the test changes what is collected. The tests then click buttons or play
 * scripts, let game time pass and read labels, active objects and the global inventory of the
 * haul.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The screen of a run in the real game, with ten pieces of copper around the unit.</summary>
public class RunScreenTests : GameStart
{
    Actor unit = null!;
    Transform screen = null!;

    /// <summary>
    /// Pass false to start again after Quit. The stock is then not filled up a second time, and the
    /// haul of the earlier run is sold before digging.
    /// </summary>
    void StartRun(bool isFirst = true)
    {
        Start(null, ContentFile.FromText("resources/FirstMapOre.json", """
            { "blueprint": { "extends": "MapOre", "set": {
                "GOIDDefiner.id": "Ore", "MNF_Bounds.bounds.value": { "Center": [0, -50, 0], "Extents": [24, 50, 1] },
                "MNF_TerrainSpawnedResourcePlacementMinesCombined.horizontalBoundWidth": 2,
                "MNF_TerrainSpawnedResourcePlacementMinesCombined.ResourcePlacementDataset": { "HasPockets": false,
                  "ResourcePlacements": [{ "id": 3, "ItemKeyProvider": "Copper", "startDepth": 2, "range": 9.5, "Density": 0.1, "AnimationCurve": "Flat1" }] } } } }
            """));
        if (isFirst) StockUp();
        Until("GameModeStarted");
        if (!isFirst) Play("push Sell\npush Dig"); // the last run has left a haul
        Assert.True(game.Until(() => BrixGameStateProvider.IsPlayerReleased, 5));
        unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        // A static unit stays where the next line puts it, so distances and the depth reading do
        // not change during a test.
        unit.GetDataSet<BasePhysicsDataSet>().IsStatic = true;
        unit.transform.Position = new(0, -5, 0);
        game.Seconds(2.5f);
        screen = Objects.FindAll<ToggleableActor>().Single(panel => panel.name == "InGamePanel").transform.Find("Look")!;
        // Notes the name of each newly found resource. The list belongs to the test and outlives
        // Quit, so a second StartRun needs it cleared.
        EventRegistry<ItemKeyProvider>.Register("NewResourceFound", (_, item) => found.Add(item.name));
    }

    readonly List<string> found = [];

    /// <summary>
    /// Paths start at the panel's Look child. A missing object or label fails the test.
    /// </summary>
    string Text(string path) => screen.Find(path)!.GetComponent<Label>()!.Text;
    /// <summary>
    /// Counts the pieces on their way to the cargo by the data set for curved movement that their
    /// running actors have.
    /// </summary>
    static int Flying => Objects.FindAll<CoreActor>().Count(actor => actor.IsRunning && actor.TryGetDataSet<UICurvedMovingDataset>(out _));
    static string News => string.Join(' ', Objects.FindAll<FloatingScoreText>().Select(text => text.GetComponent<WorldText>()!.Text));
    static IInventory Haul => GlobalDataSets.GetDataSet<IInventory>("CollectedItems");

    /// <summary>Frees this many pieces at once.</summary>
    void Free(int pieces)
    {
        // Takes only pieces that are running and still visible in the ground, and fewer than asked
        // if there are not enough. ToArray fixes the choice before the explosions change what the
        // filter would match.
        var ores = Objects.FindAll<CoreActor>().Where(actor => actor is { IsRunning: true } && actor.TryGetDataSet<DS_MineResource>(out _)
            && actor.GetDataSet<DS_TerrainSpawned>() is { StableSceneObject.ActiveSelf: true }).Take(pieces).ToArray();
        foreach (var ore in ores)
            EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest",
                new(ore.transform.Position, 0.01f, 0, Color.White, 0, null, 0, requestingActor: unit));
    }

    [Fact]
    public void A_new_notice_is_shown_as_long_as_the_one_that_it_replaces()
    {
        StartRun();
        foreach (var notice in new[] { "first", "second", "third" })
        {
            // Each notice arrives 1.8 seconds after the last and must still show 1.8 seconds
            // later. If the replacement inherited the remaining time of the first, it would vanish
            // too early. Single also demands that just one plate is showing.
            Play($"notice {notice}\nwait 1.8");
            Assert.Contains(notice, OnScreen.FindShowing("TextNotice/Look/Plate/Count").Single().GetComponent<Label>()!.Text,
                StringComparison.Ordinal);
        }
    }

    [Fact]
    public void Ore_flies_to_the_cargo_until_it_is_full()
    {
        StartRun();
        Play("unlock MiniMapAbility\nwait 0.1"); // the depth gauge is unlocked with the map
        Assert.Equal(("0", "100 m", "0", $"{2 * GameContent.DefaultBombsPerRun}"),
            (Text("Coins/Count"), Text("Gauge/Depth/Text"), Text("Top/Cargo/Bar/Text"), Text("BombCount/Badge/Count")));

        Free(3);
        Assert.True(game.Until(() => Flying == 3, 2), $"{Flying} fly, {Haul.TotalItemCount} are taken. {string.Join('\n', errors)}");
        // The cargo counts the pieces as soon as they take off, but the find is announced only on
        // landing.
        Assert.Equal(("3", 0), (Text("Top/Cargo/Bar/Text"), found.Count));
        Assert.True(game.Until(() => Flying == 0, 2));
        // Three pieces of one kind make one find, and a single text sums them up as +3.
        Assert.Equal(["Copper"], found);
        game.Until(() => News != "", 1);
        Assert.Equal("Copper+3", News);

        // The next pieces are no longer new, and the last one does not fit.
        var capacity = (int)BRIXPlayerHelper_Upgrade.CargoKey.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(0);
        // Leaves room for one piece. Of the two freed next, only one may fly, which brings the
        // haul to exactly its capacity.
        Haul.SetItemCount("ItemType=Ore,ItemTypeCount=Copper", capacity - 1, false);
        // Lets the Copper+3 text disappear, so that an empty News later means that no new text has
        // come.
        game.Seconds(2);
        Free(2);
        Assert.True(game.Until(() => Flying == 1, 2));
        game.Seconds(1);
        Assert.Equal((capacity, "", true), (Haul.TotalItemCount, News, screen.Find("Top/Cargo/Bar/Full")!.sceneObject.ActiveSelf));
        Assert.Empty(errors);
    }

    /// <summary>
    /// Cuts each name at the first bracket or space and appends the text of its first label. A card
    /// whose label reads 2 gives OreCard2, and a place without a label gives just UiSlot.
    /// </summary>
    static string Lying(Transform shelf) =>
        string.Join(' ', shelf.Children.Select(card => card.name.Split('(', ' ')[0] + card.GetComponentInChildren<Label>()?.Text));
    static void Click(Component at) => at.GetComponentInChildren<Button>()!.Click();

    [Fact]
    public void The_player_chooses_among_the_bombs_that_he_carries()
    {
        StartRun();
        var (bag, data) = (screen.Parent!.Parent!.Find("RunInventory/Look")!, BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!);
        var mode = unit.GetDataSet<DS_PlayerBlastrix>();
        // Set to the other mode on purpose, so that the check after the choice can tell that
        // picking DynamiteLauncher switches it.
        mode.ExplodeInputState = PlayerBlastrixExplodeInputState.AutoExplodeWhileHasInput;
        Haul.SetItemCount("ItemType=Ore,ItemTypeCount=Gold", 7, false);
        Haul.SetItemCount("ItemType=Ore,ItemTypeCount=Copper", 2, false);
        // The bag and the run's screen take turns: opening one hides the other.
        void Open()
        {
            Click(screen.Find("Inventory")!);
            game.Seconds(0.5f);
            Assert.Equal((true, false), (bag.sceneObject.IsActive, screen.sceneObject.IsActive));
        }

        Open();
        var bombs = bag.Find("Bombs/View/Content")!;
        Assert.Equal("1:DefaultBomb 2:TripleExplosion 3:DynamiteLauncher 4:C4Planter", Carried(bombs));
        Assert.Equal(10, bombs.ChildCount);
        // Copper comes first though gold was added first, so the shelf does not follow the order
        // of adding. Two cards and eight empty slots make ten places.
        Assert.Equal("OreCard2 OreCard7" + string.Concat(Enumerable.Repeat(" UiSlot", 8)), Lying(bag.Find("Ore/View/Content")!));
        // Children count from 0, so this is the card numbered 3. Choosing it also closes the bag.
        Click(bombs.GetChild(2));
        game.Seconds(0.5f);
        Assert.Equal((false, true, "DynamiteLauncher", "4"),
            (bag.sceneObject.IsActive, screen.sceneObject.IsActive, data.SelectedBombKey!.name, Text("BombCount/Badge/Count")));
        Assert.Equal(PlayerBlastrixExplodeInputState.ExplodeOnInputRelease, mode.ExplodeInputState);

        var zone = new SceneObject("Zone");
        zone.transform.Position = unit.transform.Position;
        zone.transform.LocalScale = new(4, 4, 1);
        var area = zone.AddComponent<UsableItemModificationArea>();
        // The area is switched off while its rules are set, so that it already blocks
        // TripleExplosion when it becomes active around the unit.
        zone.SetActive(false);
        (area.AllUsageBlocked, area.BlockedItems) = (false, [Item("TripleExplosion")]);
        zone.SetActive(true);
        Open();
        Assert.Equal([false, true, false], bombs.Children.Take(3).Select(card => card.Find("Locked")!.sceneObject.ActiveSelf));
        // A click on the locked card must not select it. The bag stays open and shows the NotHere
        // hint instead.
        Click(bombs.GetChild(1));
        game.Seconds(1);
        Assert.Equal((true, true, "DynamiteLauncher"),
            (bag.sceneObject.IsActive, bag.Find("NotHere")!.sceneObject.ActiveSelf, data.SelectedBombKey.name));
        // The hint was still up 1 second after the click and must be gone after 2.6.
        game.Seconds(1.6f);
        Assert.False(bag.Find("NotHere")!.sceneObject.ActiveSelf);
        Click(bag.Find("Close")!);
        game.Seconds(0.5f);
        Assert.Equal((false, true), (bag.sceneObject.IsActive, screen.sceneObject.IsActive));
        Assert.Empty(errors);
    }

    /// <summary>
    /// Lists the places whose button can be pressed, as number and key, for example
    /// 3:DynamiteLauncher. Empty places are left out.
    /// </summary>
    static string Carried(Transform bombs) =>
        string.Join(' ', bombs.Children.Where(place => place.GetComponent<Button>() is { IsInteractable: true })
            .Select(card => card.Find("Number/Text")!.GetComponent<Label>()!.Text + ":"
                + card.GetComponent<IActor>()!.GetVariable<ItemKeyProvider>().Value.name));

    [Fact]
    public void Chain_bombs_have_a_button_as_long_as_one_waits()
    {
        StartRun();
        var button = screen.Find("Detonator/SetOff")!;
        // Selecting the chain bomb is not enough for the button. It appears only after Space has
        // set one.
        BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.SelectedBombKey = Assets.Find<ItemKeyProvider>("C4Planter");
        game.Seconds(0.5f);
        Assert.False(button.sceneObject.ActiveSelf);
        PlayScript.Parse("tap Space").Start();
        game.Seconds(2);
        Assert.True(button.sceneObject.ActiveSelf);

        // Also after opening the bag.
        Click(screen.Find("Inventory")!);
        game.Seconds(0.5f);
        Click(screen.Parent!.Parent!.Find("RunInventory/Look/Close")!);
        game.Seconds(0.5f);
        Assert.True(button.sceneObject.IsActive);

        // Counts explosion requests from here on, so the button has to cause exactly one.
        var blasts = 0;
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, _) => blasts++);
        Click(button);
        game.Seconds(1);
        Assert.Equal((1, false), (blasts, button.sceneObject.ActiveSelf));

        // This bomb is still waiting when H ends the run, and the next run must offer the button
        // for it. The HUD is loaded anew for each run, so the button is sought on the screen and
        // not through the old reference.
        Play("bomb C4Planter\ntap Space\nwait 1\ntap H\npush Sell\nstate Base\nraise RequestRelease\nstate Release\nwait 0.5");
        Assert.NotEmpty(OnScreen.FindShowing("Detonator/SetOff"));
        Assert.Empty(errors);
    }

    [Theory]
    [InlineData("Tab")]
    [InlineData("M")]
    public void H_goes_home_at_once_when_a_panel_closes(string panel)
    {
        StartRun();
        // A single frame lies between closing the panel and H, so the key must not be swallowed
        // while the panel is still closing.
        Play($"tap {panel}\nwait 1\ntap Escape\nwait 1 frames\ntap H");
        Assert.False(BrixGameStateProvider.IsPlayerReleased);
    }

    [Fact]
    public void The_button_calls_when_another_bomb_could_go_on()
    {
        StartRun();
        var data = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        var (sticky, call) = (Item("DynamiteLauncher"), screen.Find("Inventory/Call")!.sceneObject);
        // The call needs both conditions: the bomb just used has run out, and the unit has power
        // left for another one.
        Assert.False(Calls(power: 50, left: 1));
        Assert.False(Calls(power: 0, left: 0)); // nothing could dig here
        Assert.True(Calls(power: 50, left: 0));
        // Choosing another bomb answers the call, so it goes out without a further use.
        data.SelectedBombKey = Assets.Find<ItemKeyProvider>("C4Planter");
        Assert.False(call.ActiveSelf);

        // Power and count are set before the callback is raised, because the call is decided when
        // a bomb is reported as used. Raising it directly saves throwing a bomb.
        bool Calls(float power, int left)
        {
            unit.GetDataSet<NumericAttributeDataSet>("Power").SetCurrentOverflowing(power);
            DefaultPlayerInventory.SetItemCount(sticky, left, false);
            data.onBlastrixUsedUsableItem!(new() { UsedBombItemKeyProvider = sticky });
            return call.ActiveSelf;
        }
    }

    [Fact]
    public void A_find_that_is_still_flying_when_the_run_ends_counts_all_the_same()
    {
        StartRun();
        Free(2);
        Assert.True(game.Until(() => Flying == 2, 2));
        Assert.Empty(found);
        screen.Find("Home/GoHome")!.GetComponent<Button>()!.Click();
        // Two frames are too few for the flight to end, so the find is credited by leaving the run
        // and not by landing.
        game.Frames(2);
        Assert.Equal(["Copper"], found);
        game.Seconds(1);
        // The count is still 1 after the flights are over, so the same find is not announced
        // twice.
        Assert.Equal((0, 1), (Flying, found.Count));

        // Finds are remembered permanently.
        Quit();
        found.Clear();
        // Starts from the progress that was saved. The copper is collected as before, but it is no
        // longer a find.
        StartRun(isFirst: false);
        Free(1);
        game.Seconds(2);
        Assert.Equal((1, 0), (Haul.TotalItemCount, found.Count));
        Assert.Empty(errors);
    }
}
