/*
 * Checks components that create, arrange or scale objects below their own transform. Load builds a
 * "Thing" with the components under test at height 10, so world positions differ from local ones
 * and a mix-up of the two shows. Tests then call the placer's methods directly and compare the
 * children, in their order, as text made by Places.
 */
namespace Norvane.Tests;

public class ObjectPlacerTests : GameTest
{
    /// <summary>
    /// Stone is loaded every time because the placers refer to it by name. Clone returns a new
    /// Thing whose components may already have placed their children.
    /// </summary>
    static SceneObject Load(string components, string children = "")
    {
        Content.Load(
            [ContentFile.FromText("Stone.json", """{ "blueprint": { "components": ["EmptyState"] } }"""),
             ContentFile.FromText("Thing.json",
                 $$"""{ "blueprint": { "position": [0, 10], "components": [{{components}}], "children": [{{children}}] } }""")],
            typeof(Actor).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("Thing")!);
    }

    /// <summary>
    /// The caller picks world or local positions. Rounding to one decimal hides small float errors,
    /// so finer differences need their own assertions.
    /// </summary>
    static string Places(SceneObject thing, Func<Transform, Vector3> place) =>
        string.Join(' ', thing.transform.Children.Select(child => place(child)).Select(at => $"{at.X:0.#},{at.Y:0.#},{at.Z:0.#}"));

    /// <summary>
    /// Places are centred on the object: width 3 at a spacing of 2 gives x = -2, 0, 2 at height 10.
    /// In the second case x runs fastest, then z, then y, each half a unit to either side.
    /// </summary>
    [Theory]
    [InlineData(""" "width": 3, "gridSize": 2 """, "-2,10,0 0,10,0 2,10,0")]
    [InlineData(""" "width": 2, "depth": 2, "height": 2 """,
        "-0.5,9.5,-0.5 0.5,9.5,-0.5 -0.5,9.5,0.5 0.5,9.5,0.5 -0.5,10.5,-0.5 0.5,10.5,-0.5 -0.5,10.5,0.5 0.5,10.5,0.5")]
    public void A_grid_is_full_when_its_blueprint_is_loaded(string size, string places)
    {
        var grid = Load($$"""{ "type": "GridObjectPlacer", "objectBlueprint": "Stone", "objectScale": 0.5, {{size}} }""");
        Assert.Equal(places, Places(grid, child => child.Position));
        Assert.All(grid.transform.Children, child => Assert.Equal(new Vector3(0.5f), child.LocalScale));

        // When the grid is placed again, the old objects are removed immediately.
        var placer = grid.GetComponent<GridObjectPlacer>()!;
        placer.randomizePosition = true;
        placer.randomizedPositionVector = new(0.25f, 0, 0);
        // Creating and positioning are separate steps, and no frame runs between them and the
        // count below. Leftover old children would therefore make the count too high.
        placer.InstantiateObjects();
        placer.SetPositions();
        // The same places without the random part serve as the reference, matched to the children
        // by index.
        var even = placer.ConstructLocalPositions(randomize: false);
        Assert.Equal(even.Length, grid.transform.ChildCount);
        for (var i = 0; i < even.Length; i++)
        {
            var shift = grid.transform.GetChild(i).LocalPosition - even[i];
            // The lower bound shows that x really was moved; the upper one is the allowed 0.25
            // plus a little for rounding.
            Assert.InRange(MathF.Abs(shift.X), 0.00001f, 0.2501f);
            Assert.Equal(0, shift.Y, 0.0001f);
        }
    }

    /// <summary>
    /// Five slices give 5 × 5 = 25 separate places, and a depth of 0 leaves a single ring of 5.
    /// Four slices would make 4 × 4 = 16, but just 6 of those places differ.
    /// </summary>
    [Theory]
    [InlineData(5, 360, 25)]
    [InlineData(4, 360, 6)]   // rings at a quarter turn share all their places
    [InlineData(5, 0, 5)]
    [InlineData(1, 360, 2)]   // a ring with a single place is ignored
    public void Rings_never_put_two_in_one_place(int slices, float depth, int count)
    {
        var sphere =
            Load($$"""{ "type": "SphereObjectPlacer", "objectBlueprint": "Stone", "SliceCount": {{slices}}, "DepthDegree": {{depth}} }""");
        Assert.Equal(count, sphere.transform.ChildCount);
        sphere.GetComponent<SphereObjectPlacer>()!.SetRotations();
        foreach (var child in sphere.transform.Children)
        {
            Assert.Equal(5, child.LocalPosition.Length(), 0.001f);
            // Dividing by the distance of 5 gives a direction of length one, so a dot product of 1
            // means that the child's up axis points straight away from the centre.
            Assert.Equal(1, Vector3.Dot(child.Up, child.LocalPosition / 5), 0.001f);
        }
    }

    [Fact]
    public void Colliders_stand_on_the_corners_once()
    {
        var mesh = Load("""{ "type": "MeshRenderer", "size": [2, 2] }, { "type": "PlaceColliderOnVertices", "PrimitiveType": "Cube", "Scale": [0.1, 0.1, 0.1] }""");
        var placer = mesh.GetComponent<PlaceColliderOnVertices>()!;
        // Eight colliders are placed for a flat square with four corners, so each corner appears
        // twice until the duplicates are cleared.
        placer.PlaceColliders(destroyOld: false);
        Assert.Equal(8, placer.PlacedColliders.Count);
        placer.ClearDuplicates();
        Assert.Equal(4, placer.PlacedColliders.Count);
        Assert.Equal("-1,-1,0 1,-1,0 -1,1,0 1,1,0", Places(mesh, child => child.LocalPosition));
        // The corner at local (1, 1) lies at height 11 in the world. Finding one collider there
        // shows that the duplicate has left the physics too, not just the list.
        Assert.Equal(1, Physics3D.OverlapSphere(new(1, 11, 0), 0.01f, QueryFilter.Everything, new Collider3D[8]));
    }

    [Fact]
    public void A_pivot_finds_the_middle_and_leaves_its_children_where_they_are()
    {
        var pivot = Load(""" "CenterPivot" """, """{ "name": "Right", "position": [4, -12] }, { "name": "Left", "position": [0, -10] }""");
        var center = pivot.GetComponent<CenterPivot>()!;
        // The children stand at world (4, -2) and (0, 0), whose middle is (2, -1). The pivot moves
        // there while their world positions stay.
        center.CenterUsingPivots();
        Assert.Equal(new(2, -1, 0), pivot.transform.Position);
        Assert.Equal("4,-2,0 0,0,0", Places(pivot, child => child.Position));
        center.SortByX();
        Assert.Equal("0,0,0 4,-2,0", Places(pivot, child => child.Position));
        center.SortByY();
        center.minY = 0;
        // The limit is measured from the pivot, not from the world. The lower child has local y =
        // -1, is raised to 0 and so ends at world height -1; the other, at local 1, stays.
        center.LimitY();
        Assert.Equal("4,-1,0 0,0,0", Places(pivot, child => child.Position));

        // The pivot's scale is handed down: it returns to 1 and its children take over the 2.
        pivot.transform.LocalScale = new(2);
        center.UniformScale();
        Assert.Equal((Vector3.One, new Vector3(2)), (pivot.transform.LocalScale, pivot.transform.GetChild(0).LocalScale));
    }

    /// <summary>
    /// Only the axes named by Axis are compared and changed. From the scale (1, 3, 2), XY with Max
    /// takes 3 for x and y and leaves z at 2, while YZ with Min takes 2 for y and z.
    /// </summary>
    [Theory]
    [InlineData("XY", "Max", 3, 3, 2)]
    [InlineData("XZ", "Min", 1, 3, 1)]
    [InlineData("YZ", "Min", 1, 2, 2)]
    [InlineData("XYZ", "Min", 1, 1, 1)]
    public void UniformScaled_sets_all_axes_to_one_of_them(string axis, string size, float x, float y, float z)
    {
        var thing = Load($$"""{ "type": "UniformScaled", "Axis": "{{axis}}", "ScaleType": "{{size}}" }""");
        thing.transform.LocalScale = new(1, 3, 2);
        game.Frames();
        Assert.Equal(new(x, y, z), thing.transform.WorldScale);
    }
}
