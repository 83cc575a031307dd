using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The controllers with which slopes are tested by hand.</summary>
public class SlopeWalkTests : Yard
{
    [Theory]
    [InlineData("CustomMovementController", "D", 1, 1)]
    [InlineData("CustomMovementController", "A", -1, -1)]
    [InlineData("SlopeMovementController", "D", 1, 1)]
    public void A_body_walks_where_the_keys_point_along_the_slope(string controller, string key, int across, int up)
    {
        var unit = Unit(components: $$"""{ "type": "{{controller}}", "groundLayer": ["ForeGround"] },""", others: [
            GameFile("layers/Layers.json"),
            // Rises to the right, just below the unit.
            ContentFile.FromText("Ramp.json", """
                { "blueprint": { "layer": "ForeGround", "position": [0.55, -0.95], "rotation": 30, "components": [{ "type": "BoxCollider", "size": [40, 1] }] } }
                """)]);
        Objects.Clone(Assets.Find<SceneObject>("Ramp")!);
        game.Frames(2);
        PlayScript.Parse("down " + key).Start();
        game.Seconds(0.3f);
        var way = unit.transform.Position;
        Assert.Equal((across, up), (Math.Sign(MathF.Round(way.X, 1)), Math.Sign(MathF.Round(way.Y, 1))));
    }
}
