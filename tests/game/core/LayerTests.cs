/*
 * Checks that the numbers in KnownLayers agree with the layers of the loaded content, and that
 * masks and rays built from them hit only what they should.
 */
using System.Numerics;
using Engine;
using static Blastrix.BrixLayersHelper;

namespace Blastrix.Tests;

public class LayerTests
{
    [Fact]
    public void Masks_and_rays_speak_of_the_layers_that_the_content_names()
    {
        using var game = new HeadlessHost();
        GameContent.Load();
        foreach (var layer in Enum.GetValues<KnownLayers>()) Assert.Equal((int)layer, Layers.Number(layer.ToString()));

        // A mask has one bit per layer: 192 is 64 + 128, bits 6 and 7, and 622592 below is bits
        // 15, 16 and 19.
        Assert.Equal(192, GetLayer(KnownLayers.ForeGround, KnownLayers.Player));
        Assert.Equal(622592, GetLayer(KnownLayers.Enemy, KnownLayers.ExplosionEffected, KnownLayers.Fluid));

        Place(new(2, 0), KnownLayers.Fluid);
        var enemy = Place(new(5, 0), KnownLayers.Enemy);
        // The fluid box is nearer on the same ray, so this query has to pass through it. The next
        // one names Fluid and stops at its face, at 2 - 0.5 = 1.5.
        Assert.Same(enemy, RaycastPhysicsInteractables(default, Vector3.UnitX, 10).Collider);
        Assert.Equal(1.5f, Raycast(default, Vector3.UnitX, 10, KnownLayers.Enemy, KnownLayers.Fluid).Distance, 0.01f);
        Assert.False(Raycast(default, Vector3.UnitX, 10, KnownLayers.Player));
        Assert.False(RaycastPhysicsInteractables(default, Vector3.UnitZ, 10));
    }

    static BoxCollider Place(Vector2 position, KnownLayers layer)
    {
        var box = new SceneObject(layer.ToString()) { Layer = (int)layer };
        box.transform.Position = position.XYZ();
        return box.AddComponent<BoxCollider>();
    }
}
