/*
 * Tests how occupiers compete for the slots of a body. The constructor loads four occupiers with
 * different slots, priorities and optional flags, and turns the events of an OccupiableSlotDataSet
 * into short texts in told. The test begins and releases occupations and compares these texts, so
 * the order of the events matters as well.
 */
namespace Norvane.Tests;

public class SlotTests : GameTest
{
    readonly List<string> told = [];
    readonly OccupiableSlotDataSet body;
    public SlotTests()
    {
        Content.Load(
            [ContentFile.FromText("slots.json", """{ "list": "GenericKey", "assets": ["Hand", "Leg", "Head"] }"""),
             Occupier("Walk", """{ "slot": "Leg", "Priority": 1 }, { "slot": "Head", "IsOptional": true }"""),
             Occupier("Kick", """{ "slot": "Leg", "Priority": 1 }"""),
             Occupier("Yawn", """{ "slot": "Leg" }"""),
             Occupier("Nod", """{ "slot": "Leg", "IsOptional": true }""")], typeof(Actor).Assembly);
        body = new();
        body.onClaimSlot += (_, intent, now) => told.Add($"{Name(now)} claims {intent.ID}");
        body.onOverrideClaimSlot += (_, intent, old, now) => told.Add($"{Name(now)} takes {intent.ID} from {Name(old)}");
        body.onReleaseSlot += (_, old) => told.Add($"{Name(old)} leaves {old.ID}");
        body.onSlotOccupationChanged += (_, old, now) => told.Add($"{Name(old)}>{Name(now)}");
        body.onOccupierAdded += (_, occupier) => told.Add("+" + occupier.BlueprintID);
        body.onOccupierRemoved += (_, occupier) => told.Add("-" + occupier.BlueprintID);
    }

    static ContentFile Occupier(string name, string slots) => ContentFile.FromText(name + ".json", $$"""
        { "blueprint": { "components": ["StatelessActor", "GOIDDefiner", { "type": "SlotOccupierManifest", "occupiedSlots": [{{slots}}] }] } }
        """);

    /// <summary>
    /// An empty slot has no occupier and gives null, which prints as nothing: "&gt;Walk" means that
    /// Walk came into a free slot.
    /// </summary>
    static string? Name(OccupationInfo info) => info.Occupier?.BlueprintID;
    static Actor Make(string name) => Objects.Clone(Assets.Find<SceneObject>(name)!).GetComponent<Actor>()!;

    [Fact]
    public void An_equal_takes_over_and_a_weaker_one_does_not()
    {
        var (walk, kick, yawn, nod) = (Make("Walk"), Make("Kick"), Make("Yawn"), Make("Nod"));
        body.BeginOccupation(walk);
        Assert.Equal(["Walk claims Leg", ">Walk", "+Walk", "Walk claims Head", ">Walk"], told);

        told.Clear();
        // Both want the Leg that Walk holds with priority 1, and have no priority set. Yawn needs
        // it and Nod would do without, but neither becomes an occupier.
        body.BeginOccupation(yawn);
        body.BeginOccupation(nod);
        Assert.Empty(told);

        body.BeginOccupation(kick);
        // Equal priority is enough to take a slot. There is no "-Walk", because Walk still holds
        // Head.
        Assert.Equal(["Kick takes Leg from Walk", "Walk>Kick", "+Kick"], told);

        // A slot that was lost stays with its new owner.
        told.Clear();
        body.ReleaseOccupation(walk);
        Assert.Equal(["Walk leaves Head", "Walk>", "-Walk"], told);
        told.Clear();
        body.BeginOccupation(walk);
        // Kick had nothing but the Leg, so losing it removes Kick altogether, before Walk is
        // added.
        Assert.Equal(["Walk takes Leg from Kick", "Kick>Walk", "-Kick", "+Walk", "Walk claims Head", ">Walk"], told);
        Assert.Equal(["Walk"], body.OccupierList.Select(occupier => occupier.BlueprintID));
    }
}
