using Engine;

namespace Blastrix.Tests;

/// <summary>A unit with room for 50 pieces, which the next levels increase to 51, 52 and 80.</summary>
public class CargoTests : Yard
{
    readonly InventoryData bag = new(), haul = new() { Key = "Haul", InstallType = DataSetInstallType.Key };
    readonly List<int> taken = [];
    CoreActor unit = null!;

    void Start(int carried = 0)
    {
        GlobalDataSets.SetDataSet(new InventoryRepresentationKeeper());
        GlobalDataSets.SetDataSet(bag);
        GlobalDataSets.SetDataSet("Haul", haul);
        ContentFile[] files = [
            GameFile("signals/Resources.json"), GameFile("signals/GameStates.json"),
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind", "Cargo", "Item", "Haul", "Boost"] }"""),
            ContentFile.FromText("Room.json", """
                { "type": "SOContext_BlastrixAttribute", "keywords": [{ "Key": "Kind", "StringValue": "Room" }], "numericAttributeItems": [{ "upgradeLevelAttributeValue": [50, 51, 52, 80] }] }
                """),
            ContentFile.FromText("ores.json", """
                { "list": "ItemContext_Currency", "assets": [{ "name": "Tin", "keywords": [{ "Key": "Kind", "StringValue": "Tin" }] }, { "name": "Zinc", "keywords": [{ "Key": "Kind", "StringValue": "Zinc" }] }] }
                """),
            ContentFile.FromText("lists.json",
                """{ "list": "ItemRepresentationList", "assets": [{ "name": "Ores", "pairs": ["Tin", "Zinc"] }] }""")];
        if (carried > 0) haul.SetItemCount("Kind=Tin", carried, false);
        unit = Unit("""
            { "type": "State_ControlResourceCargo", "attribute": "Cargo", "handle": "Cargo", "inventory": { "address": "Global" }, "mineInventory": { "address": "Global", "key": "Haul" },
              "cargoKey": "Item", "mines": "Ores", "infiniteCargoBoost": "Boost" }
            """, """
            { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "Key": "Cargo" } },
            { "type": "BrixItemKeyManifest", "Key": "Item", "value": "Room" },
            { "type": "ACS_BlastrixAttributeProvider", "resourceCargoAttribute": "Cargo", "resourceCargoAttributeHandler": "Cargo" }
            """, "", files);
        EventRegistry<TerrainSpawnedItemCollectArgs>.Register(unit, "ResourceTaken", (_, collect) => taken.Add(collect.Count));
    }

    (float, float) Room => (unit.GetDataSet<INumericAttribute>("Cargo").Current, unit.GetDataSet<INumericAttribute>("Cargo").CurrentMax);

    /// <summary>Returns whether the cargo has room for them.</summary>
    bool Collect(int count)
    {
        taken.Clear();
        EventRegistry<TerrainSpawnedItemCollectArgs>.Raise(unit, "ResourceCollected", new(Item("Zinc"), count, unit, unit));
        return taken.Count > 0;
    }

    [Fact]
    public void Ore_takes_room_until_there_is_none()
    {
        Start(carried: 12);
        Assert.Equal((38f, 50f), Room);
        haul.AddItem("Kind=Zinc", 37, false);
        Assert.Equal((1f, 50f), Room);
        Assert.True(Collect(5)); // accepts pieces as soon as they fit
        haul.AddItem("Kind=Zinc", 5, false);
        Assert.Equal((0f, 50f), Room);
        Assert.False(Collect(1));

        unit.AddTag("Boost");
        Assert.True(Collect(1));
        haul.AddItem("Kind=Zinc", 1, false);
        unit.RemoveTag("Boost");
        haul.RemoveItem("Kind=Tin", 12, false); // sold
        Assert.Equal((8f, 50f), Room); // it was overfilled by 4; the piece collected under the boost takes no room
        Assert.True(Collect(1));

        unit.AddTag("Boost");
        haul.SetItemCount("Kind=Zinc", 0, false);
        Assert.Equal((50f, 50f), Room);
    }

    [Fact]
    public void A_larger_cargo_keeps_its_load()
    {
        Start(carried: 10);
        bag.SetItemCount("Kind=Room", 1, false);
        Assert.Equal((40f, 50f), Room); // a single piece too few does not help
        bag.SetItemCount("Kind=Room", 2, false);
        Assert.Equal((42f, 52f), Room);
        bag.SetItemCount("Kind=Room", 3, false);
        Assert.Equal((70f, 80f), Room);

        var rune = new AttributeModificationTarget { TargetAttribute = new(BlastrixAttributeType.Cargo), Multiplication = 1.5f };
        var provider = unit.GetDataSet<IBlastrixAttributeProvider>();
        provider.AddPersistentModifier(rune);
        Assert.Equal((110f, 120f), Room);
        provider.RemovePersistentModifier(rune);
        Assert.Equal((70f, 80f), Room);
        unit.StopIfNot();
        haul.AddItem("Kind=Tin", 5, false);
        Assert.Equal((70f, 80f), Room);
    }
}
