/*
 * Tests a field of view that is drawn as a fan-shaped mesh and the component that reports which
 * colliders come into it. Eye loads and clones an object with both, and Wall places box colliders
 * in its way. The tests run some frames and then check the mesh or the events collected in heard.
 */
namespace Norvane.Tests;

/// <summary>An actor that looks forward along z, up to ten units.</summary>
public class SightTests : GameTest
{
    readonly List<string> heard = [];

    VisualFieldOfView Eye(string settings = "")
    {
        Content.Load([ContentFile.FromText("Eye.json", $$"""
            { "blueprint": { "components": ["MeshRenderer", { "type": "VisualFieldOfView", "viewMeshFilter": ".", "obstacleMask": "Everything", {{settings}} },
                { "type": "VisualFieldOfViewDetection", "visualFieldOfView": "." }] } }
            """)], typeof(Actor).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Eye")!).GetComponent<VisualFieldOfView>()!;
    }

    static SceneObject Wall(string name, Vector3 place, Vector3 size)
    {
        var wall = new SceneObject(name);
        wall.transform.Position = place;
        wall.AddComponent<BoxCollider3D>().Size = size;
        return wall;
    }

    /// <summary>
    /// A fan has one point at the eye and the rest on its rim, so 26 vertices make 24 triangles, or
    /// 72 indices. An edge that is found adds two points: two edges give 30, one gives 28.
    /// </summary>
    [Theory]
    [InlineData("", 0, 26)]
    [InlineData("", 1, 30)]    // two more points, at both edges of the wall
    [InlineData("\"useNonAllocatedRaycast\": true", 1, 30)]
    [InlineData("\"edgeDstThreshold\": 1", 2, 28)]    // where a near wall hides a distant one
    [InlineData("\"fullDetectionEnabled\": false", 2, 26)]
    [InlineData("\"meshResolution\": 0", 0, 3)]
    public void The_picture_is_a_fan_with_more_points_at_edges(string settings, int walls, int vertices)
    {
        var eye = Eye(settings);
        if (walls == 1) Wall("wall", new(0.3f, 0, 5), new(2, 1, 1));
        if (walls == 2)
        {
            // The near wall ends at x = -10.1 + 10 = -0.1, so it hides the left part of the far
            // one and leaves a single edge in view.
            Wall("near", new(-10.1f, 0, 3), new(20, 1, 1));
            Wall("far", new(0, 0, 6), new(40, 1, 1));
        }
        game.Frames(2);
        var mesh = eye.GetComponent<MeshRenderer>()!.Mesh!;
        Assert.Equal((vertices, (vertices - 2) * 3), (mesh.Vertices.Count, mesh.Triangles.Count));
        // The first rim point lies ten units away, 30 degrees to the left, with 0.1 added along z.
        // Two walls would cut this ray short, so it is checked only with fewer.
        var first =
            Vector3.Transform(new(0, 0, 10), Quaternion.CreateFromAxisAngle(Vector3.UnitY, -MathF.PI / 6)) + new Vector3(0, 0, 0.1f);
        if (walls < 2) Assert.Equal(0, Vector3.Distance(first, mesh.Vertices[1]), 0.001f);

        eye.StopIfNot();
        Assert.Null(eye.GetComponent<MeshRenderer>()!.Mesh);
    }

    [Fact]
    public void Objects_that_enter_the_field_of_view_are_detected()
    {
        var detection = Eye().GetComponent<VisualFieldOfViewDetection>()!;
        detection.onSingleEnter += args => heard.Add("+" + args.OtherSceneObject.name);
        detection.onSingleExit += args => heard.Add("-" + args.OtherSceneObject.name);
        SceneObject a = Wall("a", new(0, 0, 5), Vector3.One), b = Wall("b", new(0, 0, -5), Vector3.One);
        detection.BeginIfNot();
        game.Frames(5);
        Assert.Equal(["+a"], heard);
        detection.transform.EulerAngles = new(0, 180, 0);
        game.Frames(5);
        Assert.Equal(["+a", "-a", "+b"], heard);

        // A destroyed object counts as leaving, and so does one still in view when the detection
        // stops.
        Objects.Destroy(b);
        game.Frames(3);
        a.transform.Position = new(0, 0, -5);
        game.Frames(3);
        detection.StopIfNot();
        Assert.Equal(["-b", "+a", "-a"], heard[3..]);
        Assert.Null(detection.GetComponent<VisualFieldOfView>()!.DetectedObstacleColliders);
    }
}
