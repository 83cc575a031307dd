/*
 * Clones a figure from inline content and puts the same hat on it through slot keys, to check how
 * many objects a slot keeps and where their parts end up. The constructor loads the content and
 * makes the figure; both tests then dress it through Wear. They use a key twice in a row, so that
 * the second hat meets a slot that is already taken.
 */
namespace Norvane.Tests;

/// <summary>A figure with hats in a fixed, a replacing and a skinned slot.</summary>
public sealed class CustomizationSlotTests : GameTest
{
    readonly CustomizationSlotHandler figure;

    public CustomizationSlotTests()
    {
        Content.Load([
            ContentFile.FromText("slots.json", """{ "list": "SlotKey", "assets": ["Fixed", "Replacing", "Skinned", "Missing"] }"""),
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["HatKey"] }"""),
            ContentFile.FromText("Hat.json", """
                { "blueprint": { "components": [{ "type": "CustomizationObject", "customizationKey": "HatKey" }],
                  "children": [{ "name": "Head" }, { "name": "Brim", "components": [{ "type": "SkinnedMeshRenderer", "bones": ["Head"] }] }] } }
                """),
            ContentFile.FromText("Figure.json", """
                { "blueprint": { "components": [{ "type": "CustomizationSlotHandler", "keySlotPairList": [
                      { "Key": "Fixed", "Slot": "A" }, { "Key": "Fixed", "Slot": "B" }, { "Key": "Replacing", "Slot": "B" }, { "Key": "Skinned", "Slot": "C" } ] }],
                  "children": [
                    { "name": "A", "position": [1, 2], "components": ["BasicCustomizationSlot"] },
                    { "name": "B", "components": [{ "type": "BasicCustomizationSlot", "autoReplace": true }] },
                    { "name": "C", "components": [
                        { "type": "SkinnedObjectCustomizationSlot", "autoReplace": true, "rigParent": "Rig", "rootBoneTransform": "Rig/Hips" } ] },
                    { "name": "Rig", "children": [{ "name": "Hips", "children": [{ "name": "Head" }] }] } ] } }
                """)], typeof(Actor).Assembly);
        figure = Objects.Clone(Assets.Find<SceneObject>("Figure")!).GetComponent<CustomizationSlotHandler>()!;
    }

    /// <summary>
    /// The search runs after game.Frames() and covers the whole figure, so the result is null when
    /// the key has no pair, as with Missing.
    /// </summary>
    CustomizationObject? Wear(string slot)
    {
        Assets.Find<SlotKey>(slot)!.ApplyItemCustomizationToSlot(figure, Assets.Find<SceneObject>("Hat")!);
        game.Frames();
        return figure.GetComponentInChildren<CustomizationObject>();
    }

    [Theory]
    [InlineData("Fixed", "A", true)]  // the first pair of a key is used
    [InlineData("Replacing", "B", false)]
    [InlineData("Skinned", "C", false)]
    public void A_slot_holds_one_object(string key, string slot, bool keepsFirst)
    {
        // Slot A leaves autoReplace unset and keeps its first hat, so worn is the same object as
        // first. B and C set it, so the second call yields a new object.
        var first = Wear(key);
        var worn = Wear(key)!;
        Assert.Equal(keepsFirst, worn == first);
        Assert.Single(Objects.FindAll<CustomizationObject>());
        Assert.Equal(slot, worn.transform.Parent!.name);
        Assert.Equal(worn.transform.Parent.Position, worn.transform.Position);

        Assert.True(figure.TryUnbindCustomizationObject(Assets.Find<SlotKey>(key)!, "", out var unbound));
        Assert.Same(worn, unbound);
        // The first call emptied the slot, so a second one finds nothing to hand out.
        Assert.False(figure.TryUnbindCustomizationObject(Assets.Find<SlotKey>(key)!, "", out _));
    }

    [Fact]
    public void Skinned_parts_move_to_the_bones_of_the_figure()
    {
        Assert.Null(Wear("Missing"));
        Wear("Skinned");
        Wear("Skinned");
        var brim = Assert.Single(figure.GetComponentsInChildren<SkinnedMeshRenderer>());
        // The hat brings a Head of its own as the brim's bone. The figure's bone of the same name,
        // two levels down in the rig, has to take its place.
        Assert.Same(figure.transform.Find("Rig/Hips/Head"), brim.Bones[0]);
    }
}
