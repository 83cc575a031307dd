using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class AIUnitTests : Yard
{
    [Theory]
    [InlineData(0, 0.3f)]
    [InlineData(30, 0.3f)]
    [InlineData(30, 0)]   // must not hang
    public void Steering_wobbles_within_its_angle_and_lets_go_on_exit(float angle, float duration)
    {
        var unit = Unit("""
            "State_BrixAI_SetDirectionToDown", "State_BrixAI_DirectedMove"
            """, $$"""
            "MNF_Input", { "type": "MNF_BrixAI_DirectedMoving", "randomMoving": { "DirectableAngle": {{angle}}, "DirectionChangeDuration": {{duration}} } }
            """);
        var input = unit.GetDataSet<DS_InputDataset>();
        var widest = 0f;
        for (var frame = 0; frame < 240; frame++)
        {
            game.Frames();
            widest = MathF.Max(widest, MissileSteps.AngleBetween(input.InputDirection.XYZ(), -Vector3.UnitY));
        }
        Assert.InRange(widest, angle / 3, angle + 0.1f);
        Assert.True(input.HasInput && input.HasDirectionalInput);

        unit.StopIfNot();
        game.Frames(2);
        Assert.False(input.HasInput || input.HasDirectionalInput || input.Input != 0);
    }

    [Fact]
    public void The_unit_heads_for_the_closest_target_and_keeps_its_way_without_one()
    {
        var unit = Unit("""{ "type": "State_BrixAI_SetDirectionToClosest", "distanceAxisMultiplier": [1, 3, 1] }""",
            "\"MNF_TransformList\"");
        var targets = unit.GetDataSet<ListDataSet<Transform>>().List;
        targets.AddRange([Place(0, -2).transform, Place(5, 0).transform]); // height counts three times
        game.Frames(2);
        Assert.Equal(Vector3.UnitX, unit.MoveDirection);
        targets.Clear();
        game.Frames(2);
        Assert.Equal(Vector3.UnitX, unit.MoveDirection);
    }

    [Fact]
    public void Only_a_trigger_that_passes_the_filter_sets_the_flag_and_leaving_clears_it()
    {
        var unit = Unit(components: "\"Trigger2DEnterCollector\", \"BrixBoolManifest\"", children: """
            { "name": "Seeking", "components": [
                { "type": "State_Brix_SetBoolOnTrigger", "filter": { "anyTags": ["Goal"] } }, "OnExitSetBoolState" ] }
            """, others: [
                ContentFile.FromText("Goal.json", """{ "type": "GenericKey" }"""),
                ContentFile.FromText("Area.json", """
                    { "blueprint": { "components": ["CoreActor", "CoreManifest", { "type": "CircleCollider", "isTrigger": true }] } }
                    """)]);
        unit.GetDataSet<BasePhysicsDataSet>().Trigger2DCollector = unit.GetComponent<Trigger2DEnterCollector>();
        var (states, flag) = (unit.transform.Find("Seeking")!.GetComponentsInChildren<MonoStateComponent>(), unit.GetDataSet<BoolVar>());
        foreach (var state in states) state.CheckoutEnter(unit);
        Touch("Bystander");
        Assert.False(flag.Value);
        Touch("Goal");
        Assert.True(flag.Value);
        foreach (var state in states) state.CheckoutExit();
        Assert.False(flag.Value);

        void Touch(string tag)
        {
            var area = Objects.Clone(Assets.Find<SceneObject>("Area")!).GetComponent<CoreActor>()!;
            area.InitializeIfNot();
            area.AddTag(tag);
            game.Seconds(0.1f);
        }
    }

    [Theory]
    [InlineData(true, 18, 22)]
    [InlineData(false, 0, 0)] // without a fixed list, nothing is selected either
    public void A_kit_gives_its_fixed_items_and_one_of_the_random_ones(bool hasFixed, int least, int most)
    {
        static string Pack(string item) => $$"""{ "countPack": { "ItemKey": "{{item}}", "count": 10 } }""";
        static ContentFile Item(string name) => ContentFile.FromText(name + ".json",
            $$"""{ "type": "ItemKeyProvider", "keywords": [{ "Key": "ItemType", "StringValue": "{{name}}" }] }""");

        var unit = Unit("\"State_BrixAI_InitialDictionary\"", $$"""
            "MNF_InventoryData", { "type": "MNF_BrixAI_InitialInventory", "installer": { "Multiplier": 2,
                "InitialInventory": [{{(hasFixed ? Pack("Plain") : "")}}], "RandomGivenInventory": [{{Pack("Saw")}}, {{Pack("Worm")}}] } }
            """, others: [ContentFile.FromText("ItemType.json", """{ "type": "GenericKey" }"""), Item("Plain"), Item("Saw"), Item("Worm")]);
        Assert.InRange(Count("Plain"), least, most);
        Assert.InRange(Count("Saw") + Count("Worm"), least, most);

        int Count(string item) => unit.GetDataSet<IInventory>().GetItemCount(Assets.Find<ItemKeyProvider>(item)!.Key);
    }

    [Fact]
    public void A_patrol_goes_left_pauses_and_goes_right()
    {
        var unit = Unit("""{ "type": "State_BrixAI_Patroll", "patrollMoveDuration": 1, "waitDurationBeforeChangeDirection": 1 }""",
            "\"MNF_Input\"");
        game.Seconds(0.5f);
        foreach (var side in (float[])[-1, 0, 1, 0, -1])
        {
            Assert.Equal(side, unit.GetDataSet<DS_InputDataset>().InputDirection.X);
            game.Seconds(1);
        }
    }
}
