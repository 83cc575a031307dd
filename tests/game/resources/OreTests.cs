/*
 * Plays the first level of the real game and checks how its ore appears, is taken, is damaged and
 * is saved. A test first calls StartLevel, which starts the game and pins the unit, and then reads
 * the ground through Ores, the running actors, and Packs, the records behind them. Ore has an
 * actor only near the view, so tests move the unit and let game time pass to make ore come and go.
 * Several tests end one session and start another to see what was saved.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Ore in the first map of the real game, from the ground to the player's inventory.</summary>
public class OreTests : GameStart
{
    Actor unit = null!;

    /// <summary>Starts the first level with the unit fixed in the ground, and with the map's ore or the test's own.</summary>
    void StartLevel(string? ownOre = null)
    {
        // The test's ore is spliced in as bare JSON members, without braces around them, and
        // replaces the map's own. The map's finds are emptied too. The bounds reach from height 0
        // down to -100, and 24 to either side.
        if (ownOre is null) Start();
        else Start(null, ContentFile.FromText("rewards/finds/maps/FirstMapFinds.json", """{ "blueprint": { } }"""),
            ContentFile.FromText("resources/FirstMapOre.json",
            $$"""{ "blueprint": { "extends": "MapOre", "set": { "GOIDDefiner.id": "Ore", "MNF_Bounds.bounds.value": { "Center": [0, -50, 0], "Extents": [24, 50, 1] }, {{ownOre}} } } }"""));
        // The actor is read only once the mode has started and a few frames have run. Static
        // physics keeps it from falling, so the view stays where a test puts it, and the last wait
        // gives ore time to appear.
        Until("GameModeStarted");
        game.Frames(5);
        unit = BRIXPlayerHelper_Blastrix.BlastrixActor!;
        unit.GetDataSet<BasePhysicsDataSet>().IsStatic = true;
        unit.transform.Position = new(0, -5, 0);
        game.Seconds(2.5f);
    }

    /// <summary>
    /// This must be a constant, since tenCopper is one. Density 0.1 puts the pieces below 1 apart:
    /// from depth 2 over a range of 9.5 they lie at 2, 3 and so on to 11, so ID n is at depth n +
    /// 2.
    /// </summary>
    const string placements = "MNF_TerrainSpawnedResourcePlacementMinesCombined";
    /// <summary>Ten single pieces, at depths from 2 to 11, all in view.</summary>
    const string tenCopper = $$"""
        "{{placements}}.horizontalBoundWidth": 2,
        "{{placements}}.ResourcePlacementDataset": { "HasPockets": false, "ResourcePlacements": [{ "id": 3, "ItemKeyProvider": "Copper", "startDepth": 2, "range": 9.5, "Density": 0.1, "AnimationCurve": "Flat1" }] }
        """;

    /// <summary>
    /// Actors that have stopped can still be found among the objects, so IsRunning separates ore in
    /// the ground from leftovers.
    /// </summary>
    static List<CoreActor> Ores() =>
        Objects.FindAll<CoreActor>().FindAll(actor => actor is { IsRunning: true } && actor.TryGetDataSet<DS_MineResource>(out _));
    static List<DS_TerrainSpawnedItemPack> Packs() =>
        [.. Objects.FindAll<CoreActor>().Select(actor => actor.TryGetDataSet<DS_TerrainSpawnedItemPack>())
            .OfType<DS_TerrainSpawnedItemPack>()];
    static int Haul(string ore = "Copper") => GlobalDataSets.GetDataSet<IInventory>("CollectedItems").GetItemCount(Item(ore));

    static bool IsRock(Vector2 place) => ImportantBuryPositionSetter.TestPosition(place) == 1;

    /// <summary>
    /// Blasts in the unit's name and then waits, so that the haul and the ground have settled when
    /// the caller checks them.
    /// </summary>
    void Blast(Vector3 place, float radius)
    {
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(place, radius, 0, Color.White, 0, null, 0, requestingActor: unit));
        game.Seconds(0.5f);
    }

    [Fact]
    public void Ore_that_was_taken_is_in_the_haul_and_no_longer_in_the_ground()
    {
        StartLevel(tenCopper);
        Assert.Equal(10, Ores().Count);
        var found = new List<string>();
        EventRegistry<ItemKeyProvider>.Register("NewResourceFound", (_, item) => found.Add(item.name));
        // The positions are copied before the first blast, because taken ore drops out of Ores.
        var taken = Ores().Take(3).Select(ore => ore.transform.Position).ToArray();
        // Neighbours lie at least 1 apart, so this radius reaches a single piece.
        foreach (var place in taken) Blast(place, 0.01f);
        Assert.Equal(3, Haul());
        // Three pieces were taken, but the event came once for their kind.
        Assert.Equal(["Copper"], found);
        // Its pieces are lying around, and a second explosion finds nothing more.
        Assert.NotEqual(0, MineFracturedParts.BrokenFragmentCount);
        Blast(taken[0], 0.01f);
        game.Seconds(6);
        Assert.Equal((3, 0), (Haul(), MineFracturedParts.BrokenFragmentCount));

        // Whenever the inventory is saved, the ground must be saved too, with ore and holes, even if the game is killed immediately
        // afterwards.
        var hole = new Vector2(12, -5);
        Assert.True(IsRock(hole));
        Blast(hole.XYZ(), 2);
        DefaultPlayerInventory.SaveData();
        GlobalDataSets.GetDataSet<IInventory>("CollectedItems").SaveData(null);
        game.Frames(2);
        SaveStore.Local.Flush();
        // Dispose without Quit plays the kill: the next session has only what was stored up to the
        // flush.
        game.Dispose();

        StartLevel(tenCopper);
        Assert.Equal((3, 7, false), (Haul(), Ores().Count, IsRock(hole)));
        Assert.DoesNotContain(Ores(), ore => taken.Contains(ore.transform.Position));

        // A reset refills the ground to ten pieces but leaves the haul alone.
        EventRegistry<ResetMapRequestArgs>.Raise("ResetMap", default);
        game.Seconds(1);
        Assert.Equal((3, 10), (Haul(), Ores().Count));
        Assert.Empty(errors);
    }

    [Fact]
    public void The_ground_is_full_where_the_player_is_and_costs_nothing_elsewhere()
    {
        StartLevel();
        Assert.InRange(Ores().Count, 50, 250);
        unit.transform.Position = new(0, 60, 0); // the view follows it
        game.Seconds(2.5f);
        Assert.Empty(Ores());

        unit.transform.Position = new(0, -5, 0);
        game.Seconds(1.5f);
        Assert.NotEmpty(Ores());
        var global = DS_TerrainSpawnedResourcesGlobal.GlobalSingle;
        // Ore is withdrawn while the list holds the unit, and returns once it is removed.
        global.MineSpawnBlockingList.Add(unit);
        game.Frames(7); // immediately, without the second that packs normally wait
        Assert.Empty(Ores());
        global.MineSpawnBlockingList.Remove(unit);
        game.Seconds(2);
        Assert.NotEmpty(Ores());
        Assert.Empty(errors);
    }

    [Fact]
    public void A_falling_player_sees_no_ore_appear()
    {
        const float topSpeed = 12;
        StartLevel();
        var packs = Packs();
        var late = new List<string>();
        // Ten frames at 60 a second and speed 12 make steps of 2, from height -5 down to -123.
        for (var frame = 0; frame < 600; frame += 10)
        {
            unit.transform.Position = new(0, -5 - frame * topSpeed / 60, 0);
            game.Frames(10);
            var eye = Camera.Main!.transform.Position.XY();
            // A piece is late if it is within 9 by 6 of the camera, neither buried nor dead, and
            // still has no actor. Its index is its ID and links Positions, Healths and
            // SpawnedActors.
            foreach (var pack in packs)
                foreach (var (id, place) in pack.SpawnedItemsSave.Positions.Index())
                    if (MathF.Abs(place.X - eye.X) < 9 && MathF.Abs(place.Y - eye.Y) < 6 && !pack.IsIDBuried(id)
                        && pack.SpawnedItemsSave.Healths[id] > 0 && pack.SpawnedActors[id] is null)
                        late.Add($"{pack.TerrainSpawnedItemPlacement.KeyPlacement.name} {pack.TerrainSpawnedItemPlacement.ID} at {place}, seen from {eye}");
        }
        Assert.Empty(late);
    }

    [Fact]
    public void Ore_that_was_moved_far_from_its_placement_is_there_when_the_player_comes()
    {
        const float depth = -45;
        StartLevel(tenCopper);
        // This writes into the record itself, so Quit stores it. ID 9 lay at depth 11; at 45 it is
        // far from the other nine, which is why a single piece is found there later.
        Packs().Single().SpawnedItemsSave.Positions[9].Y = depth;
        Quit();

        StartLevel(tenCopper);
        unit.transform.Position = new(0, depth, 0);
        game.Seconds(2.5f);
        Assert.Equal(depth, Assert.Single(Ores()).transform.Position.Y);
    }

    [Fact]
    public void Pooled_ore_that_comes_back_as_another_kind_looks_like_it()
    {
        StartLevel();
        var kinds = new HashSet<string>();
        // The trip to 400 and back swaps the ore in view, so pooled actors return with other keys.
        // Sprite and value class must follow the new key.
        foreach (var depth in new[] { 10, 400, 10 })
        {
            unit.transform.Position = new(0, -depth, 0);
            game.Seconds(4);
            foreach (var ore in Ores())
            {
                var (kind, look) = (ore.GetDataSet<DS_TerrainSpawned>().ItemKey, ore.GetDataSet<DS_MineResource>());
                Assert.Equal(kind.name, ((SpriteRenderer)look.StableRenderer).Sprite!.name);
                Assert.Equal(kind.GetDataSet<DS_MineResourceItem>().ValueClass, look.ValueClass);
                kinds.Add(kind.name);
            }
        }
        Assert.InRange(kinds.Count, 3, 18);
    }

    [Fact]
    public void Buried_ore_stays_hidden_until_it_is_found_and_then_stays_found()
    {
        // The leading dot confines the replacement to the dataset's key, which moves all ten
        // pieces to the buried set.
        var buried = tenCopper.Replace(".ResourcePlacementDataset", ".BuriedResourcePlacementDataset");
        StartLevel(buried);
        Assert.Empty(Ores());
        var pack = Packs().Single();
        Assert.Equal(10, DS_TerrainSpawnedResourcesGlobal.GlobalSingle.BuriedMines[pack].Count);

        // Cancelling the burial gives ID 4 an actor, but its scene object stays inactive until it
        // is detected.
        pack.OnBuryCancelRequested!(4);
        var ore = Ores().Single();
        var look = ore.GetDataSet<DS_TerrainSpawned>().StableSceneObject;
        Assert.False(look.ActiveSelf);
        ore.GetDataSet<DS_RadarDetectable>().IsDetected = true;
        Assert.True(look.ActiveSelf);
        Assert.Equal(9, DS_TerrainSpawnedResourcesGlobal.GlobalSingle.BuriedMines[pack].Count);
        Quit();

        StartLevel(buried);
        Assert.Equal(4, Ores().Single().GetDataSet<DS_TerrainSpawned>().ID);
        Assert.Empty(errors);
    }

    [Fact]
    public void Ore_is_lost_where_the_ground_comes_down_while_nobody_sees_it()
    {
        StartLevel(tenCopper);
        var record = Packs().Single().SpawnedItemsSave;
        unit.transform.Position = new(0, -150, 0);
        game.Seconds(1.5f);
        var areas = new ListDataSet<Rect>();
        GlobalDataSets.SetDataSet(areas);
        // The area spans heights -6.5 to -3.5 and so hits depths 4, 5 and 6, which are IDs 2, 3
        // and 4. The unit is far below at this moment.
        areas.Add(new(-30, -6.5f, 60, 3));
        unit.transform.Position = new(0, -5, 0);
        game.Seconds(1.5f);
        Assert.Equal([1, 1, 0, 0, 0, 1, 1, 1, 1, 1], record.Healths);

        // Ground that has settled takes no more damage.
        areas.Add(new(-30, -8.5f, 60, 2));
        // An area can end by clearing the list or by Remove. If they still counted, the one from
        // -8.5 would hit IDs 5 and 6, and the one from -2.5 would hit ID 0.
        areas.List.Clear();
        areas.Add(new(-30, -2.5f, 60, 1));
        areas.Remove(areas[0]);
        // Stopping the actors and emptying their slots makes the pack spawn its pieces again,
        // which would show damage from a leftover area.
        foreach (var ore in Packs().Single().SpawnedActors) ore?.StopIfNot();
        Array.Clear(Packs().Single().SpawnedActors);
        game.Seconds(1);
        Assert.Equal([1, 1, 0, 0, 0, 1, 1, 1, 1, 1], record.Healths);
        Assert.Empty(errors);
    }

    [Fact]
    public void Records_that_do_not_fit_the_map_are_sorted_out()
    {
        ExpectError("Duplicate ID in save data");
        ExpectError("Placement not found");
        StartLevel(tenCopper);
        var records = Records();
        var good = records[0];
        // The dead piece marks the good record. The duplicate goes in front of it with arrays of 4
        // instead of 10, so keeping simply the first record would fail.
        good.SetHealthAtIndex(0, 0);
        records.Insert(0, new() { PlacementID = 3, Positions = new Vector2[4], Healths = new float[4] });
        records.Add(new() { PlacementID = 77 });
        Quit();

        StartLevel(tenCopper);
        Assert.Equal(2, errors.Count);
        Assert.Contains(errors, error => error.StartsWith("Duplicate ID in save data, fixing sir!, ID 3 "));
        Assert.Contains("Placement not found in dataset, removing save data, ID 77, DebugKey Direct", errors);
        Assert.Equal(good.Positions, Assert.Single(Records()).Positions);
        Assert.Equal(9, Ores().Count);

        // Other ore at the same place starts without damage.
        Quit();
        // A range of 5.5 leaves depths 2 to 7, six pieces, with ID 0 among them although its old
        // record had no health.
        StartLevel(tenCopper.Replace("9.5", "5.5"));
        Assert.Equal(6, Ores().Count);

        // The test edits this list in place, so it must be the one that the game saves.
        static List<TerrainSpawnedItemsSave> Records() =>
            Objects.FindAll<CoreActor>().Select(actor => actor.TryGetDataSet<MineResourcePlacementPersistentDataset>())
                .OfType<MineResourcePlacementPersistentDataset>().Single().PlacementSaveStatus;
    }
}
