using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>What people have built into the caves. When a cave changes its shape, nothing may be left in the air.</summary>
public class MapFittingTests : GameStart
{
    const float Slack = 0.35f, Far = 12;

    static readonly QueryFilter rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.BoundWalls);

    [Theory]
    [InlineData("FirstMap")]
    [InlineData("Dozidirer")]
    [InlineData("Beach")]
    [InlineData("Moon")]
    public void Lanterns_and_balconies_hold_on_to_rock(string map)
    {
        Start();
        Until("GameModeStarted");
        Play("nolevels\nstate Release\npower 1000");
        if (map != "FirstMap") Play($"map {map}");

        List<string> floating = [];
        foreach (var fitting in Assets.Find<SceneObject>($"{map}Fittings")!.transform.Children)
        {
            if (!fitting.name.StartsWith("Lantern") && !fitting.name.StartsWith("Balcony")) continue;
            var place = fitting.Position.XY();
            Play(FormattableString.Invariant($"put {place.X} {place.Y + 0.6f} 0"));
            game.Frames(3);
            if (!Holds(fitting, place)) floating.Add($"{fitting.name} at {place}");
        }
        Assert.Empty(floating);
    }

    static bool Holds(Transform fitting, Vector2 place)
    {
        if (fitting.name.StartsWith("Lantern")) return Way(place, Vector2.UnitY) < Slack;

        var floor = fitting.sceneObject.GetComponentInChildren<BoxCollider>(includeInactive: true)!;
        var half = floor.Size.X / 2;
        if (fitting.Find("LeftChain") is { } chain)
        {
            var length = chain.GetComponent<SpriteRenderer>()!.Size.Y;
            return Way(place - new Vector2(half, 0), Vector2.UnitY) < length && Way(place + new Vector2(half, 0), Vector2.UnitY) < length;
        }
        return Math.Min(Way(place, Vector2.UnitX), Way(place, -Vector2.UnitX)) < half + Slack;
    }

    static float Way(Vector2 from, Vector2 direction) => Physics.Raycast(from, direction, Far, rock) is { IsHit: true } hit ? hit.Distance : Far;
}
