/*
 * Checks that object graphs survive being written to JSON, stored in a set and cloned field by
 * field. Step supplies the plain objects, which refer to each other in circles, and Mark the
 * engine objects, which must stay shared instead of being copied. The tests build such a graph,
 * send it through a serializer or cloner and compare identities as well as values.
 */
namespace Norvane.Tests;

public class GraphTests
{
    interface IStep;

    class Step : IStep
    {
        public string Name = "";
        public IStep? Next;
        public Mark? Mark;
        public object? Extra;
        public List<Step> Others = [];
    }

    class Mark : DataAsset
    {
        public List<int> Numbers = [];
        public Step Plain = new();
        public Dictionary<string, Step> Named = [];
        public Step[] Row = [];
        public Mark? Friend;
        public Action? Call;
    }

    [Fact]
    public void A_graph_comes_back_with_its_circles_and_engine_objects()
    {
        var mark = DataAsset.Make<Mark>("mark");
        var first = new Step { Name = "first", Mark = mark, Extra = new Vector2(1, 2) };
        var second = new Step { Name = "second", Next = first, Mark = mark, Extra = 3 };
        first.Next = second;
        first.Others.Add(second);

        // The mark hangs on both steps but comes out once in objects, while the steps go into
        // json; reading needs both halves.
        HSerialization.GraphSerialize(new Dictionary<string, IStep> { ["a"] = first }, out var objects, out var json);
        HSerialization.GraphDeserialize<Dictionary<string, IStep>>(out var graph, objects, json);

        Assert.Equal(mark, Assert.Single(objects));
        var copy = (Step)graph!["a"];
        Assert.Equal("first", copy.Name);
        Assert.Same(mark, copy.Mark);
        Assert.Equal(new Vector2(1, 2), copy.Extra);
        // The second step was reachable by two paths, so both must lead to one copy, not to two
        // equal ones.
        Assert.Same(copy.Next, copy.Others[0]);
        Assert.Same(copy, copy.Others[0].Next);
        Assert.Equal(3, copy.Others[0].Extra);
    }

    /// <summary>
    /// FileInfo exists but is no IStep, Mark lies in this very class but is no IStep either, and
    /// Nothing names no type.
    /// </summary>
    [Theory]
    [InlineData("System.IO.FileInfo")]
    [InlineData("Norvane.Tests.GraphTests+Mark")]
    [InlineData("Nothing")]
    public void Text_cannot_ask_for_a_type_that_does_not_belong(string type) =>
        Assert.Throws<System.Text.Json.JsonException>(
            () => HSerialization.GraphDeserialize<IStep>(out _, [], $$"""{"$type":"{{type}}"}"""));

    [Fact]
    public void A_set_returns_to_what_was_stored()
    {
        var (one, two) = (DataAsset.Make<Mark>("one"), DataAsset.Make<Mark>("two"));
        var set = new SerializableHashSet<Mark> { one };
        // This stores only one, so Deserialize must drop the later two instead of merging it.
        set.Serialize();
        set.Add(two);
        set.Deserialize();
        Assert.True(set.SetEquals([one]));
    }

    [Fact]
    public void Copying_fields_shares_engine_objects_and_keeps_callbacks()
    {
        var called = 0;
        var step = new Step { Name = "x", Mark = DataAsset.Make<Mark>() };
        // The step follows itself, so a cloner without a record of finished copies would never
        // end.
        step.Next = step;
        var from = new Mark { name = "from", Numbers = [1, 2], Plain = step, Named = { ["a"] = step }, Row = [step], Friend = step.Mark };
        // The source has no Call, so the callback survives only if the cloner leaves that field of
        // the target alone.
        var to = new Mark { name = "to", Call = () => called++ };
        step.Extra = "text";
        LazyCloner.CopyEngineObject(from, to, typeof(Mark));

        to.Call!();
        Assert.Equal(1, called);
        Assert.Equal("to", to.name);
        Assert.Equal([1, 2], to.Numbers);
        Assert.NotSame(from.Numbers, to.Numbers);
        Assert.Same(step.Mark, to.Friend);
        Assert.Same(step.Mark, to.Plain.Mark);
        Assert.NotSame(step, to.Plain);
        Assert.Same(to.Plain, to.Plain.Next);
        Assert.Equal("x", to.Named["a"].Name);
        Assert.Equal("x", to.Row[0].Name);
        Assert.NotSame(step, to.Row[0]);

        from.Plain = null!;
        var error = Assert.Throws<InvalidOperationException>(() => LazyCloner.CopyEngineObject(from, to, typeof(Mark)));
        Assert.Equal("Plain could not be cloned!", error.Message);
    }
}
