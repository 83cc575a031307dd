/*
 * Tests how an overlap finds actors inside a box or a sphere and reports who enters and leaves.
 * Watched writes the events into told as +name and -name, and Told returns that list and empties
 * it, so a check sees only what has happened since the one before. The first test lets the state
 * look for actors while the game runs, and the second calls Overlap itself.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class OverlapTests : Yard
{
    readonly List<string> told = [];

    /// <summary>Creates an actor with a ball at each of the given positions, relative to its own.</summary>
    static StatelessActor Visitor(string name, float x, params float[] balls)
    {
        var visitor = new SceneObject(name).AddComponent<StatelessActor>();
        visitor.transform.Position = new(x, 0, 0);
        visitor.sceneObject.AddComponent<Body3D>();
        foreach (var place in balls) visitor.sceneObject.AddComponent<SphereCollider3D>().Center = new(place, 0, 0);
        return visitor;
    }

    DS_En_Overlap Watched(IActor watcher)
    {
        var overlap = watcher.GetDataSet<DS_En_Overlap>();
        overlap.OnActorEnter += actor => told.Add("+" + actor.name);
        overlap.OnActorExit += actor => told.Add("-" + actor.name);
        return overlap;
    }

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    /// <summary>
    /// A has two balls in the box and still counts once, while B, at 9, is far outside the extents
    /// of 2. The waits of 0.2 s are long enough for both settings of overlapInUpdate.
    /// </summary>
    [Theory]
    [InlineData("true")]
    [InlineData("false")]
    public void Each_object_in_an_overlap_is_reported_once_when_it_enters_and_leaves(string byFrames)
    {
        var watcher = Unit(
            states: $$""" { "type": "State_En_OverlapControl", "overlapInUpdate": {{byFrames}} } """,
            components: """ { "type": "MNF_En_Overlap", "overlap": { "OverlapLayer": "Everything", "OverlapBounds": { "Extents": [2, 2, 2] }, "OverlapBox": true } }, """);
        Watched(watcher);
        var first = Visitor("A", 0, -0.5f, 0.5f);
        Visitor("B", 9, 0);
        game.Seconds(0.2f);
        var last = Visitor("C", 1, 0);
        game.Seconds(0.2f);
        Assert.Equal("+A +C", Told());
        first.transform.Position = new(9, 0, 0);
        game.Seconds(0.2f);
        Assert.Equal("-A", Told());
        first.transform.Position = default;
        game.Seconds(0.2f);
        // Stopping counts as leaving for the actors still inside, and later movements are not
        // reported.
        watcher.StopIfNot();
        Assert.Equal("+A -A -C", Told());
        last.transform.Position = default;
        game.Seconds(0.2f);
        Assert.Empty(told);
    }

    // Twice as wide as authored, and enlarged by the offset of 1, in proportion to the scale: 0.82 to the side and 0.41 upwards. The centre
    // is at 1, and the visitor has a radius of 0.5.
    [Theory]
    [InlineData("OverlapBox", 4.3f, 0, true)]
    [InlineData("OverlapBox", 1, 1.9f, true)]
    [InlineData("OverlapBox", 4.35f, 0, false)]
    [InlineData("OverlapBox", 1, 1.95f, false)]
    [InlineData("OverlapSphere", 1, 3.3f, true)]
    [InlineData("OverlapSphere", 1, 3.35f, false)]
    [InlineData("HasFilter", 1, 0, false)] // without a shape, nothing can be inside
    public void The_shape_grows_with_the_scale(string shape, float x, float y, bool isInside)
    {
        // To the side, the box reaches 1 + 2.82 + 0.5 = 4.32, so a visitor at 4.3 touches it and
        // one at 4.35 does not. Upwards the limit is 1.41 + 0.5 = 1.91. The sphere uses the
        // longest half side as its radius in each direction, so it reaches 2.82 + 0.5 = 3.32
        // upwards.
        var watcher = Unit(components: $$"""
            { "type": "MNF_En_Overlap", "overlap": { "OverlapLayer": "Everything", "OverlapBounds": { "Center": [1, 0, 0], "Extents": [1, 1, 1] }, "SizeOffset": 1, "{{shape}}": true } },
            """);
        watcher.transform.LocalScale = new(2, 1, 1);
        Visitor("A", 0, 0).transform.Position = new(x, y, 0);
        var overlap = watcher.GetDataSet<DS_En_Overlap>();
        overlap.Overlap();
        Assert.Equal(isInside, overlap.InteractingActors.Count > 0);
    }
}
