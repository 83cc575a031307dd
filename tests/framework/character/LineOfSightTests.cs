namespace Norvane.Tests;

/// <summary>An eye that looks forward along z, up to five units.</summary>
public class LineOfSightTests : GameTest
{
    LineOfSightCaster Eye(string settings = "")
    {
        Content.Load([ContentFile.FromText("Eye.json", $$"""
            { "blueprint": { "components": ["MeshRenderer", { "type": "LineOfSightCaster", "layerMask": "Everything" {{settings}} }] } }
            """)], typeof(Actor).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Eye")!).GetComponent<LineOfSightCaster>()!;
    }

    static Mesh Shown(LineOfSightCaster eye) => eye.GetComponent<MeshRenderer>()!.Mesh!;

    [Theory]
    [InlineData("", 60)]
    [InlineData(", \"viewAngle\": 5", 2)]     // 2.5 rays
    [InlineData(", \"meshResolution\": 0", 0)]
    public void The_fan_has_a_point_for_each_ray(string settings, int rays)
    {
        var eye = Eye(settings);
        game.Frames(2);
        Assert.Equal(rays + 1, Shown(eye).Vertices.Count);
        Assert.All(Shown(eye).Vertices.Skip(1), point => Assert.Equal(5, point.Length(), 0.001f));
        Assert.False(eye.IsHitting);
    }

    [Fact]
    public void Each_collider_in_sight_is_reported_once()
    {
        var eye = Eye();
        List<string> seen = [];
        eye.OnRaycastHitColliders = colliders => seen.AddRange(colliders.Select(collider => collider.name));
        Ball("front", 3);
        Ball("hidden", 4);
        Ball("behind", -2);
        Ball("far", 7);
        game.Frames();
        Assert.Equal(["front"], seen);
        Assert.Equal(2.5f, Shown(eye).Vertices[31].Z, 0.01f);

        // A new fan in the same frame discards the old rays.
        seen.Clear();
        eye.SetViewAngle(40);
        game.Frames(2);
        Assert.Equal(["front"], seen.Distinct());
        Assert.Equal(21, Shown(eye).Vertices.Count);

        // It goes on after a rest.
        eye.sceneObject.SetActive(false);
        game.Frames(2);
        seen.Clear();
        eye.transform.Rotation = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
        eye.sceneObject.SetActive(true);
        game.Frames(2);
        Assert.Equal(["behind"], seen.Distinct());

        static void Ball(string name, float z)
        {
            var ball = new SceneObject(name);
            ball.transform.Position = new(0, 0, z);
            ball.AddComponent<SphereCollider3D>();
        }
    }
}
