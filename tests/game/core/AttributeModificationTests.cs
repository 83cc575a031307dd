/*
 * Checks how requests to change a numeric attribute are tempered, applied, taken back and reset,
 * both where one object is attribute and handler and where a running state links two. The tests
 * call Begin for a started actor, fetch the attribute and the handler from its data sets, and send
 * arguments through RequestHandle and RequestRemove. Where order matters, handler events write
 * short texts to `told`, which is compared as a whole. Begin has to come first, because it
 * replaces the host that the actor lives in.
 */
using Engine;
using Norvane;

namespace Blastrix.Tests;

public class AttributeModificationTests : IDisposable
{
    HeadlessHost game = new();
    readonly List<string> told = [];

    public void Dispose() => game.Dispose();

    /// <summary>Creates an actor with an attribute and a handler that are the same object, or two that a state links.</summary>
    CoreActor Begin(bool inOne, float current, float max)
    {
        // A fresh host lets one test call Begin repeatedly: the same content names are loaded
        // anew, and nothing of the previous actor remains.
        game.Dispose();
        game = new();
        var attribute = $$"""{ "current": {{current}}, "max": {{max}} }""";
        // The same numbers go to both `attributeDataset` and `superClass`, and `useSuperClass`
        // picks the one that counts. Two separate objects need AttributeModificationState to link
        // them, while the single object gets along with an EmptyState. The signal lists both
        // handler types, so "Handle" is raised on the actor in either case.
        Content.Load(
            [ContentFile.FromText("signals.json", """
                { "signals": [{ "key": "Handle", "argument": "AttributeModificationArgs", "raised": {
                    "AttributeModificationHandleDataset.HandleEvent": "Context", "DS_AttributeModificationHandleSuperClass.HandleEvent": "Context" } }] }
                """),
             ContentFile.FromText("Unit.json", $$"""
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "Run" },
                        { "type": "AttributeHandleManifest", "useSuperClass": {{(inOne ? "true" : "false")}}, "attributeDataset": {{attribute}}, "superClass": {{attribute}} }],
                    "children": [{ "name": "Run", "components": ["{{(inOne ? "EmptyState" : "AttributeModificationState")}}"] }] } }
                """)], typeof(Actor).Assembly, typeof(AttributeModificationArgs).Assembly);
        var unit = Objects.Clone(Assets.Find<SceneObject>("Unit")!).GetComponent<CoreActor>()!;
        unit.InitializeIfNot();
        unit.BeginIfNot();
        return unit;
    }

    static AttributeModificationArgs Factor(float amount, bool movesMax = false) => new(amount, null, null, null, isFactor: true, movesMax);

    class Armour(float most) : IAttributeModificationModifier
    {
        /// <summary>
        /// Caps a loss and lets gains pass: with `most` at 10, -30 becomes -10, while -5 and 20
        /// stay as they are.
        /// </summary>
        public void Modify(AttributeModificationArgs args) => args.ModifyValue(Math.Max(args.Modification, -most), this);
    }

    [Theory, InlineData(true), InlineData(false)]
    public void Modifiers_temper_a_request_before_it_is_applied(bool inOne)
    {
        var unit = Begin(inOne, 50, 100);
        var health = unit.GetDataSet<NumericAttributeDataSet>();
        var handler = unit.GetDataSet<IAttributeModificationHandler>();
        // The armour runs before the actor's listener, so -30 becomes -10 and then -11. The other
        // way round it would end at -10.
        handler.AttributeModificationModifiers.Add(new Armour(10));
        handler.AttributeModifierActors.Add(unit);
        EventRegistry<AttributeModificationArgs>.Register(unit, "Handle",
            (args, request) => request.ModifyValue(request.Modification - 1, unit));
        // Health still reads 50 here for the first hit, which shows that this event comes before
        // the value is written.
        handler.onModificationEnded += args => told.Add($"{args.Modification} to {health.Current}");
        handler.onModificationApplied += (_, change) =>
            told.Add($"{change.OldValue}>{change.NewValue} of {change.MinValue}-{change.MaxValue}");

        var hit = new AttributeModificationArgs(-30, null, null, null,
            onModificationChanged: (actor, modifier, old, now) => told.Add($"{(actor is null ? "armour" : "actor")} {old}>{now}"));
        handler.RequestHandle(hit);
        // The arguments keep their tempered value, so the second pass starts from -11, not -30.
        handler.RequestHandle(hit);
        Assert.Equal(["armour -30>-10", "actor -10>-11", "-11 to 50", "50>39 of 0-100",
            "armour -11>-10", "actor -10>-11", "-11 to 39", "39>28 of 0-100"], told);
        // A plain hit is permanent and is not remembered for removal.
        Assert.Empty(handler.Factors);
    }

    /// <summary>
    /// Only what really took effect is given back. From 90, a factor of 20 gains 10 up to the
    /// maximum, so removal returns to 90; from 10, a factor of -30 loses 10, so removal returns to
    /// 10. With `movesMax` the maximum shifts along, so 100 can rise to 120.
    /// </summary>
    [Theory]
    [InlineData(100, 20, false, 100, 100, 100)]  // the part beyond the maximum is not removed again
    [InlineData(90, 20, false, 100, 90, 100)]
    [InlineData(100, 20, true, 120, 100, 100)]
    [InlineData(100, -20, true, 80, 100, 100)]
    [InlineData(10, -30, false, 0, 10, 100)]
    [InlineData(50, 20, false, 70, 50, 100)]
    public void Removing_a_factor_restores_the_attribute(float current, float amount, bool movesMax, float during, float after,
        float maxAfter)
    {
        foreach (var inOne in new[] { true, false })
        {
            var unit = Begin(inOne, current, 100);
            var (health, handler) = (unit.GetDataSet<NumericAttributeDataSet>(), unit.GetDataSet<IAttributeModificationHandler>());
            var factor = Factor(amount, movesMax);
            handler.RequestHandle(factor);
            Assert.Equal((during, true), (health.Current, handler.IsFactorApplied(factor)));
            // The second removal must change nothing.
            for (var i = 0; i < 2; i++) handler.RequestRemove(factor);
            Assert.Equal((after, maxAfter, false), (health.Current, health.CurrentMax, handler.IsFactorApplied(factor)));
        }
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_reset_takes_factors_back_newest_first_and_fills(bool inOne)
    {
        var unit = Begin(inOne, 40, 100);
        var (health, handler) = (unit.GetDataSet<NumericAttributeDataSet>(), unit.GetDataSet<IAttributeModificationHandler>());
        handler.onModificationRemoved += (args, _) => told.Add($"{args.Modification} {handler.IsResetting}");
        handler.onResetApplied += () => told.Add($"reset {handler.IsResetting}");
        // The factors 1, 2 and 3 raise the maximum to 106, so ending at 100 needs both the
        // removals and the refill.
        for (var i = 1; i <= 3; i++) handler.RequestHandle(Factor(i, movesMax: true));
        handler.ResetToDefault();
        Assert.Equal(["3 True", "2 True", "1 True", "reset False"], told);
        Assert.Equal((100f, 100f), (health.Current, health.CurrentMax));
    }

    [Fact]
    public void An_attribute_factor_applies_while_its_state_runs()
    {
        // The values go from 40 to 45 to 75. At the first 45 the listener asks to remove a factor
        // that is not applied yet, which must have no effect.
        var unit = Begin(false, 40, 100);
        var (health, handler) = (unit.GetDataSet<NumericAttributeDataSet>(), unit.GetDataSet<IAttributeModificationHandler>());
        // A listener that responds to the lost factor may remove it a second time.
        var factor = Factor(30);
        health.onCurrentChanged += (_, _, now) => { if (now == 45) handler.RequestRemove(factor); };
        handler.RequestHandle(Factor(5));
        handler.RequestHandle(factor);
        Assert.Equal(75, health.Current);
        // Stopping takes both factors back, and the request that follows is ignored, so health
        // ends at 40 and not at 45.
        unit.StopIfNot();
        handler.RequestHandle(Factor(5));
        Assert.Equal(40, health.Current);
    }
}
