/*
 * Tests the numeric attribute, a value with a maximum, a minimum, base values and named factors on
 * top. Most tests create the data set directly, with the current value, maximum and minimum in
 * that order, and follow it through a series of changes. The last one loads an actor from JSON,
 * reads its attributes by key and checks that they leave the registry with it.
 */
namespace Norvane.Tests;

public class AttributeTests : GameTest
{
    [Fact]
    public void Limits_are_told_once_and_before_the_change()
    {
        var health = new NumericAttributeDataSet(10, 10, 0);
        List<string> told = [];
        health.onMinimumReached += (_, old, now) => told.Add($"empty {old}>{now}");
        health.onMaximumReached += (_, old, now) => told.Add($"full {old}>{now}");
        health.onCurrentChanged += (_, old, now) => told.Add($"{old}>{now}");
        health.onAnyCurrentChanged += _ => told.Add("any");

        // 12 is cut to 10, so "full" is told without a change, and the second 12 is silent. -5 is
        // cut to 0 and tells "empty" before the change; its repetition is silent too. 4 is an
        // ordinary change.
        foreach (var value in new[] { 12f, 12, -5, -5, 4 }) health.Current = value;
        Assert.Equal(["full 10>10", "empty 10>0", "10>0", "any", "0>4", "any"], told);

        // Lowering the maximum does not change the value until its next change.
        health.CurrentMax = 3;
        Assert.True(health is { Current: 4, IsMaximum: true });
        health.onDelegateValue += (_, _, proposed) => proposed + 100;
        health.Current = 9;
        // The value is limited first and then passed to the listener: 9 becomes 3, plus 100 gives
        // 103. The result is not limited again.
        Assert.Equal(103, health.Current);
    }

    [Fact]
    public void A_handler_may_change_the_value_inside_the_event_of_its_end()
    {
        var health = new NumericAttributeDataSet(10, 10, 0);
        var deaths = 0;
        health.onMinimumReached += (_, _, _) =>
        {
            // The refill has to survive the change that raised the event. If the value ended at 0
            // anyway, setting 0 again would be silent and deaths would stay at 1. The third time
            // nothing refills it, so it ends at 0.
            if (++deaths < 3) health.SetCurrentMaximum();
        };
        for (var i = 0; i < 3; i++) health.Current = 0;
        Assert.Equal((3, 0f), (deaths, health.Current));
    }

    [Fact]
    public void Factors_leave_nothing_behind()
    {
        var speed = new NumericAttributeDataSet(100, 100, 0);
        speed.SetFactor("boost", 50);
        speed.SetFactor("mud", -30);
        // 100 with factors of 50 and -30 would be 120, but the maximum holds it at 100. The
        // factors still add up to 20, so removing the boost gives 70 and not 50.
        Assert.Equal((100f, 20f), (speed.Current, speed.FactorCurrent));
        speed.RemoveFactor("boost");
        Assert.Equal(70, speed.Current);
        speed.ChangeCurrentKeepingFactors(60);
        // The new value is the one without factors: 60 with the mud of -30 gives 30.
        Assert.Equal(30, speed.Current);
        speed.SetFactorToForceCurrentValue("boost", 45);
        speed.SetFactorToForceCurrentValue("boost", 80);
        // The factor is replaced, not added to: with 30 left by the others, reaching 45 takes 15,
        // and reaching 80 takes 50.
        Assert.Equal((80f, 50f), (speed.Current, speed.GetFactor("boost")));
        speed.RemoveFactor("mud");
        speed.RemoveFactor("boost");
        speed.RemoveFactor("boost");
        Assert.Equal((60f, 0f), (speed.Current, speed.FactorCurrent));

        // Listeners of the removal can set the factor again; setting the value removes all factors.
        speed.SetFactor("mud", -10);
        speed.onCurrentChanged += Renew;
        speed.RemoveFactor("mud");
        Assert.Equal((40f, -20f), (speed.Current, speed.FactorCurrent));
        speed.Current = 70;
        Assert.Equal((70f, 0f, 0f), (speed.Current, speed.FactorCurrent, speed.GetFactor("mud")));

        void Renew(IActor? actor, float old, float now)
        {
            // Unsubscribing must come first, because SetFactor changes the value and would call
            // this listener again.
            speed.onCurrentChanged -= Renew;
            speed.SetFactor("mud", -20);
        }
    }

    [Theory]
    [InlineData(5, 10, 0, 100)]  // half full stays half full
    [InlineData(7, 7, 7, 200)]   // an empty range counts as full
    public void Base_values_come_back_at_the_same_share(float current, float max, float min, float expected)
    {
        // The share is taken from the current range and applied to the base range: 5 of 10 is a
        // half, and half of 200 is 100. The range from 7 to 7 has no width to divide by.
        var fuel = new NumericAttributeDataSet(current, max, min) { BaseMax = 200, BaseMin = 0 };
        fuel.ReturnToBaseValuesByCurrentPercentage();
        Assert.Equal((expected, 200f), (fuel.Current, fuel.CurrentMax));
    }

    [Fact]
    public void An_actor_gets_its_attributes_from_a_list()
    {
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Health", "Fuel"] }"""),
             ContentFile.FromText("Unit.json", """
                { "blueprint": { "components": ["StatelessActor", { "type": "NumericAttributeListManifest", "attributeList": [
                    { "Key": "Health", "current": 40, "max": 80 },
                    { "Key": "Fuel", "current": 5, "max": 5, "baseMax": 9 } ] }] } }
                """)], typeof(Actor).Assembly);
        var unit = Objects.Clone(Assets.Find<SceneObject>("Unit")!).GetComponent<IActor>()!;
        var health = unit.GetDataSet<INumericAttribute>("Health");
        health.Current -= 10;
        // Base values that are not given come from the start values: 40 and 80 here, while Fuel
        // names its own baseMax of 9. Lowering the current value leaves Base alone.
        Assert.Equal((30f, 40f, 80f, 0f), (health.Current, health.Base, health.BaseMax, health.BaseMin));
        Assert.Equal((5f, 9f),
            (unit.GetDataSet<NumericAttributeDataSet>("Fuel").Base, unit.GetDataSet<NumericAttributeDataSet>("Fuel").BaseMax));
        Objects.DestroyNow(unit.sceneObject);
        Assert.False(DataSetRegistry<INumericAttribute>.ContainsData(unit, "Health"));
    }
}
