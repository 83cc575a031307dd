/*
 * Tests the 2D physics queries in a headless game, from the methods of a single collider to casts
 * and overlaps over the whole scene. Make builds four shapes that agree near the origin, so one
 * theory can hold them to the same numbers. Each test starts a HeadlessHost before it creates
 * colliders and disposes it at the end. Changes are often checked without running a frame in
 * between, so a query has to see the current state and not that of the last step.
 */
namespace Engine.Tests;

public class QueryTests
{
    /// <summary>
    /// All four shapes have their left side at x = -1 near y = 0.1, and the expected distances rest
    /// on that. The circle is at -0.995 there, which the tolerance of 0.01 allows.
    /// </summary>
    static Collider Make(string shape)
    {
        var made = new SceneObject(shape);
        switch (shape)
        {
            case "circle": made.AddComponent<CircleCollider>().Radius = 1; break;
            case "box": made.AddComponent<BoxCollider>().Size = new(2, 2); break;
            case "capsule": made.AddComponent<CapsuleCollider>().Size = new(2, 4); break;
            case "polygon":
                made.AddComponent<PolygonCollider>().Points = [new(-1, -1), new(3, -1), new(3, 3), new(2, 3), new(2, 0), new(1, 0),
                    new(1, 1), new(-1, 1)];
                break;
        }
        return made.GetComponent<Collider>()!;
    }

    [Theory]
    [InlineData("circle")]
    [InlineData("box")]
    [InlineData("capsule")]
    [InlineData("polygon")]
    public void Queries_return_the_same_for_every_shape(string shape)
    {
        using var game = new HeadlessHost();
        var collider = Make(shape);
        var point = new Vector2(-3, 0.1f);
        foreach (var isOn in (bool[])[true, false])
        {
            // The collider's own methods have to answer alike when it is disabled. The loop ends
            // with false, so the scene raycast after it must miss.
            collider.enabled = isOn;
            Assert.Equal(-1, collider.Bounds.Min.X, 4);
            Assert.True(collider.Contains(new(-0.5f, 0.2f)));
            Assert.False(collider.Contains(point));
            Assert.Equal(-1, collider.ClosestPoint(point).X, 0.01f);
            Assert.Equal(new(0.1f, 0.2f), collider.ClosestPoint(new(0.1f, 0.2f)));
        }
        Assert.False(Physics.Raycast(point, Vector2.UnitX, 9, 1));
        collider.enabled = true;

        // The direction is not of unit length, yet the distance is 2 world units (from -3 to -1),
        // so the length of the direction must not scale the result.
        var ray = Physics.Raycast(point, new(5, 0), float.PositiveInfinity, 1);
        Assert.Equal(collider, ray.Collider);
        Assert.Equal(2, ray.Distance, 0.01f);
        Assert.Equal(-1, ray.Normal.X, 0.01f);
        // The circle stops when its edge arrives: 2 - 0.5 = 1.5, which is 0.15 of the 10 allowed
        // and puts its centre at -3 + 1.5 = -1.5.
        var ball = Physics.CircleCast(point, 0.5f, Vector2.UnitX, 10, 1);
        Assert.Equal(new(1.5f, 0.15f, -1.5f), new Vector3(ball.Distance, ball.Fraction, ball.Center.X),
            (a, b) => Vector3.Distance(a, b) < 0.02f);
        Assert.Equal(1.5f, Physics.BoxCast(point, new(1, 0.1f), 0, Vector2.UnitX, 9, 1).Distance, 0.02f);
        Assert.Null(Physics.Raycast(point, Vector2.UnitX, 1.9f, 1).Collider);
        Assert.Null(Physics.Raycast(point, default, 9, 1).Collider);

        // A ray that starts inside a collider hits it at distance 0, with a normal against the
        // ray's direction.
        var inside = Physics.Raycast(new(-0.5f, 0), Vector2.UnitY, 9, 1);
        Assert.Equal((collider, 0f, -Vector2.UnitY), (inside.Collider, inside.Distance, inside.Normal));

        // With a scale of 0 it disappears, and it reappears when scaled back.
        collider.transform.LocalScale = Vector3.Zero;
        Assert.Null(Physics.OverlapCircle(default, 9, 1));
        game.Frames(2);
        // The negative scale mirrors the shape as well as doubling it. The circle now reaches x =
        // 2, so 1.5 is inside, which it was not at radius 1.
        collider.transform.LocalScale = new(-2, 2, 1);
        Assert.NotNull(Physics.OverlapPoint(new(1.5f, 0.1f), 1));
    }

    [Fact]
    public void A_rounded_box_reaches_beyond_its_bounds()
    {
        using var game = new HeadlessHost();
        var box = Scenery.Box(default, new(2, 2));
        // The radius is added around the box but not to its bounds. The side moves to 1.5, while
        // (1.4, 1.4) is 0.57 from the corner (1, 1) and so outside.
        box.EdgeRadius = 0.5f;
        Assert.Equal(1, box.Bounds.Extents.X, 3);
        Assert.True(box.Contains(new(1.4f, 0)));
        Assert.False(box.Contains(new(1.4f, 1.4f)));
        Assert.Equal(3.5f, Physics.Raycast(new(-5, 0), Vector2.UnitX, 9, 1).Distance, 3);
    }

    [Fact]
    public void Hollows_of_a_polygon_are_empty()
    {
        using var game = new HeadlessHost();
        var hook = Make("polygon");
        Assert.False(hook.Contains(new(1.5f, 1)));
        Assert.True(hook.Contains(new(2.5f, 2)));
    }

    [Fact]
    public void Hits_come_in_order_and_full_buffers_drop_the_farthest()
    {
        using var game = new HeadlessHost();
        var far = Scenery.Box(new(8, 0), new(1, 1));
        var near = Scenery.Box(new(4, 0), new(1, 1));
        var trigger = Scenery.Box(new(2, 0), new(1, 1), isTrigger: true);
        // There is room for one hit only, so the nearer box must win although the farther one was
        // created first.
        var one = new CastHit[1];
        Assert.Equal(1, Physics.Raycast(default, Vector2.UnitX, 99, 1, one));
        Assert.Equal((near, 3.5f), (one[0].Collider, one[0].Distance));
        Physics.Raycast(default, Vector2.UnitX, 99, new QueryFilter(1, WithTriggers: true), one);
        Assert.Equal(trigger, one[0].Collider);

        var all = new List<Collider>();
        Assert.Equal(3, Physics.OverlapBox(new(5, 0), new(10, 1), 0, QueryFilter.Everything, all));
        Assert.Equal([far, near, trigger], all);

        // Movements and scales in the current frame are included.
        trigger.transform.Position = new(3.2f, 0, 0);
        Assert.Equal(1, Physics.OverlapCollider(trigger, 1, all));
        near.transform.LocalScale = new(0.1f, 1, 1);
        Assert.Equal(0, Physics.OverlapCollider(trigger, 1, all));
    }

    /// <summary>
    /// The boxes are 1 wide, so the gap is the distance less 1, and overlapping boxes give 0 rather
    /// than a negative number.
    /// </summary>
    [Theory]
    [InlineData(1.5f, 0.5f)]
    [InlineData(1, 0)]
    [InlineData(0.3f, 0)]
    public void The_distance_between_touching_colliders_is_0(float distance, float gap)
    {
        using var game = new HeadlessHost();
        var a = Scenery.Box(default, Vector2.One);
        var b = Scenery.Box(new(distance, 0.2f), Vector2.One);
        Assert.Equal(gap, a.DistanceTo(b), 4);
        Assert.Equal(gap == 0, b.Touches(a));
    }
}
