/*
 * Checks that the GoHome event puts a group of units back and holds them still. Three moving units
 * share two places, so the first two land on the spots at 1 and 2 while the third stays where it
 * is. With the option that only resets the local position, the spots are ignored and the units
 * return to 10, 20 and 30.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class RepositionTests : Yard
{
    [Theory]
    [InlineData("", "1 2 30")]                                   // more units than places: the last one is only stopped
    [InlineData("\"onlyResetLocalPosition\": true,", "10 20 30")]
    public void Units_are_put_back_to_the_base_and_held_there(string option, string places)
    {
        GlobalDataSets.SetDataSet(new ListDataSet<Transform> { List = { Spot(1), Spot(2) } });
        Unit($$"""
            { "type": "State_AddToGroupWhileRunning", "groupKey": "Units" },
            { "type": "State_RepositionBlastrixs", {{option}} "blastrixGenericKey": "Units", "repositionRequest": { "key": "GoHome", "address": "Global" } }
            """,
            others: [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["GoHome"] }"""),
                ContentFile.FromText("groups.json", """{ "list": "GenericKey", "assets": ["Units"] }""")])
            .StopIfNot();
        var units = new[] { Place(10), Place(20), Place(30) };
        var bodies = Array.ConvertAll(units, unit => unit.GetComponent<Body>()!);
        // Speed and spin are set so that the zeros expected at the end prove something.
        foreach (var body in bodies) (body.Velocity, body.AngularVelocity) = (new(3, 0), 90);
        game.Seconds(0.2f);

        // The units have moved, but their objects stay at the start position.
        foreach (var unit in units)
            unit.transform.Position = unit.transform.Position with { X = MathF.Floor(unit.transform.Position.X / 10) * 10 };
        EventRegistry.Raise("GoHome");
        Assert.Equal(places, string.Join(' ', bodies.Select(body => body.Position.X)));
        Assert.All(bodies,
            body => Assert.Equal((BodyType.Static, Vector2.Zero, 0, 0), (body.Type, body.Velocity, body.AngularVelocity, body.Rotation)));
    }

    static Transform Spot(float x)
    {
        var spot = new SceneObject("Spot").transform;
        spot.Position = new(x, 0, 0);
        return spot;
    }
}
