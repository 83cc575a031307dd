/*
 * Checks how bodies and queries meet ground colliders, both plain boxes and cells whose outline
 * follows a destructible pixel field. The tests lay 6-unit squares side by side, cut them with
 * stamps through Blast or CutMinRGB, and step a headless game in frames of 0.02 seconds. They then
 * look at seams, at agreement with the pixels, at fresh holes, at bodies caught in rock and at
 * contact events.
 */
namespace Engine.Tests;

public class GroundTests
{
    const float Step = 0.02f;

    /// <summary>Creates a cell of rock, 6 units wide.</summary>
    static DestructibleRenderer Cell(Vector2 center)
    {
        var cell = new SceneObject("cell");
        cell.transform.Position = center.XYZ();
        cell.AddComponent<SpriteRenderer>().Sprite = white;
        // The pixel field is built before the collider is added, so the collider finds rock to
        // follow.
        var rock = cell.AddComponent<DestructibleRenderer>();
        rock.RebuildFast(0);
        cell.AddComponent<GroundCollider>();
        return rock;
    }

    /// <summary>
    /// Six pixels at one pixel per unit give the 6 units that the tests count on when they place
    /// cells.
    /// </summary>
    static readonly Sprite white = new(new Texture(6, 6), 1);

    static GroundCollider Uncut(Vector2 center)
    {
        var cell = new SceneObject("uncut");
        cell.transform.Position = center.XYZ();
        // There is no pixel field here, so the size has to be given by hand.
        var ground = cell.AddComponent<GroundCollider>();
        ground.Size = new(6, 6);
        return ground;
    }

    /// <summary>A round hole with a soft, dark edge.</summary>
    static readonly Color32[] hole = MakeHole();
    /// <summary>
    /// This must stay a constant: the field above is initialised first, and MakeHole would read a
    /// static field declared here as 0.
    /// </summary>
    const int HoleSize = 90;

    static Color32[] MakeHole()
    {
        var stamp = new Color32[HoleSize * HoleSize];
        for (var i = 0; i < stamp.Length; i++)
        {
            var away = new Vector2(i % HoleSize + 0.5f, i / HoleSize + 0.5f) / HoleSize * 2 - Vector2.One;
            // The distance from the middle is 1 at the rim. The depth is 1 up to 0.9, 0.5 at 0.95
            // and 0 from the rim outwards, corners included.
            var depth = Math.Clamp((1 - away.Length()) * 10, 0, 1);
            stamp[i] = new Color(depth, depth, depth, depth);
        }
        return stamp;
    }

    static void Blast(Vector2 at, float radius, params ReadOnlySpan<DestructibleRenderer> rocks)
    {
        // A hole across a seam is complete just when the rocks on both sides are passed, as one
        // request list goes to each given rock.
        List<PaintRequest> requests = [new(PaintRequest.StampMatrix(at, new(2 * radius), 30), hole, new(HoleSize, HoleSize), Color.White)];
        foreach (var rock in rocks) rock.CutMinRGB(requests);
    }

    [Theory]
    [InlineData("uncut boxes")]
    [InlineData("whole cells")]
    [InlineData("boxes and cells")]
    [InlineData("low steps")]
    [InlineData("cut")]
    public void A_ball_rolls_over_the_seams_as_if_there_were_none(string kind)
    {
        using var game = new HeadlessHost();
        for (var i = 0; i < 6; i++)
        {
            // The tops lie at 0, or at -0.02 for the even cells of the low steps. The six squares
            // span X from -3 to 33, with seams at 3, 9, 15, 21 and 27.
            var center = new Vector2(6 * i, kind == "low steps" && i % 2 == 0 ? -3.02f : -3);
            if (kind == "uncut boxes" || kind == "boxes and cells" && i % 2 == 0) Uncut(center);
            else Cell(center);
        }
        var floor = 0f;
        if (kind == "cut")
        {
            // A flat tunnel through all cells, cut by a square stamp.
            Color32[] square = [new(0, 0, 0, 255)];
            // The stamp covers X from -5 to 35 and Y from -2 to 0, which takes the upper 2 units
            // off all cells and puts the floor at -2.
            List<PaintRequest> tunnel = [new(PaintRequest.StampMatrix(new(15, -1), new(40, 2), 0), square, new(1, 1), Color.White)];
            foreach (var rock in Objects.FindAll<DestructibleRenderer>()) rock.CutMinRGB(tunnel);
            floor = -2;
        }
        var ball = Scenery.Ball(new(-2, floor + 0.205f));
        ball.AngularDrag = 0;
        game.Frames(2, Step);
        ball.Velocity = new(8, 0);
        // This is rolling without slipping: 8 units per second over a radius of 0.2 is 40 radians
        // per second, negative because the ball rolls to the right. A wrong spin would cost speed
        // through friction and blur the check below.
        ball.AngularVelocity = -8 / 0.2f * (180 / MathF.PI);
        var (highest, lowest) = (-99f, 99f);
        while (ball.Position.X < 31)
        {
            game.Frames(1, Step);
            (highest, lowest) = (Math.Max(highest, ball.Position.Y), Math.Min(lowest, ball.Position.Y));
            // The 33 units take about 4 seconds, so a ball that gets stuck fails here instead of
            // looping forever.
            Assert.True(Clock.Now < 10);
        }
        // The low steps are themselves 0.02 high, so they are allowed more.
        Assert.InRange(highest - lowest, 0, kind == "low steps" ? 0.05f : 0.02f);
        Assert.InRange(ball.Velocity.X, 7.85f, 8.01f);
    }

    [Fact]
    public void Colliders_match_the_visible_pixels()
    {
        using var game = new HeadlessHost();
        DestructibleRenderer[] rocks = [Cell(default), Cell(new(6, 0)), Cell(new(0, 6)), Cell(new(6, 6))];
        Blast(new(3, 3), 1.2f, rocks);
        Blast(new(1.2f, 0.3f), 1.1f, rocks);
        Blast(new(2.9f, -1.4f), 0.8f, rocks);
        Blast(new(8.5f, 2.1f), 1.6f, rocks);

        // The outline that is used for contacts may differ by this much from the edge of the pixels.
        const float near = 0.035f;
        // The vector has length 1, so distances along the ray are in units.
        var direction = new Vector2(0.6f, -0.8f);
        for (var x = -2.9f; x < 8.9f; x += 0.17f)
            for (var y = -2.9f; y < 8.9f; y += 0.17f)
            {
                var point = new Vector2(x, y);
                var isShown = IsRock(point);
                Assert.Equal(isShown, Physics.OverlapPoint(point, 1) is not null);

                // A ray passes through air only. It ends where the picture shows rock, and immediately if it starts there.
                var ray = Physics.Raycast(point, direction, 20, 1);
                // Around counts solid points among nine: 0 is open air, 9 is deep in rock, and 1
                // to 8 means that the ray ended at an edge.
                if (isShown) Assert.Equal(0, ray.Distance);
                else if (ray) Assert.True(Around(ray.Point) is > 0 and < 9, $"{point} ends at {ray.Point}");
                // A ray that starts in rock has distance 0 and skips this loop. One that hits
                // nothing is followed over its full 20 units.
                for (var way = 0f; way < (ray ? ray.Distance : 20); way += 0.05f)
                    Assert.True(Around(point + direction * way) < 9, $"{point} goes on at {way}");
            }

        bool IsRock(Vector2 point) => rocks.Any(rock => rock.IsSolidAt(point));
        int Around(Vector2 point)
        {
            var count = 0;
            for (var i = 0; i < 9; i++)
                if (IsRock(point + near * new Vector2(i % 3 - 1, i / 3 - 1))) count++;
            return count;
        }
    }

    [Fact]
    public void Bodies_roll_into_a_new_hole_and_none_falls_through_the_ground()
    {
        using var game = new HeadlessHost();
        DestructibleRenderer[] rocks = [Cell(new(0, -3)), Cell(new(6, -3))];
        Uncut(new(-6, -3));
        Uncut(new(12, -3));
        Uncut(new(0, -9));
        Uncut(new(6, -9));
        // The balls stand from X = 1 to 4.99, with gaps of 0.01 between them.
        var balls = Enumerable.Range(0, 20).Select(i => Scenery.Ball(new(1 + i * 0.21f, 0.3f), 0.1f)).ToArray();
        game.Frames(100, Step);
        Assert.All(balls, ball => Assert.InRange(ball.Position.Y, 0.1f, 0.12f));

        // The hole lies on the seam at X = 3 and reaches from 1.5 to 4.5, under 14 of the 20
        // balls, and down to -1.5.
        Blast(new(3, 0), 1.5f, rocks);
        game.Frames(200, Step);
        Assert.True(balls.Count(ball => ball.Position.Y < -0.5f) > 10);
        Assert.All(balls, ball => Assert.True(ball.Position.Y > -1.5f));
    }

    [Fact]
    public void A_body_inside_rock_is_pushed_out_to_the_nearest_surface()
    {
        using var game = new HeadlessHost();
        var rock = Cell(default);
        var cover = rock.GetComponent<GroundCollider>()!;
        Blast(new(0, 1), 0.8f, rock);
        // With the collider off, both balls can be placed inside the rock before it starts to
        // push.
        cover.enabled = false;
        var ball = Scenery.Ball(new(0, -0.2f));
        var side = Scenery.Ball(new(2.5f, -1));
        game.Frames(3, Step);
        cover.enabled = true;
        game.Frames(40, Step);
        // The hole's floor is near 0.2, so a ball of radius 0.2 rests at about 0.4. The other ball
        // leaves through the side at X = 3.
        Assert.InRange(ball.Position.Y, 0.3f, 0.6f);
        Assert.True(side.Position.X > 3.19f);
    }

    [Fact]
    public void A_new_outline_under_a_resting_body_is_no_new_contact()
    {
        using var game = new HeadlessHost();
        var rock = Cell(default);
        var ball = Scenery.Ball(new(2.5f, 3.3f));
        var witness = ball.sceneObject.AddComponent<ContactCounter>();
        game.Frames(60, Step);
        Assert.Equal((1, 0), (witness.Begun, witness.Ended));
        // Both holes change the outline but spare the surface under the ball at X = 2.5: the first
        // ends at X = 0.7, the second at Y = 1.2.
        Blast(new(-0.5f, 3), 1.2f, rock);
        Blast(new(2, 0), 1.2f, rock);
        game.Frames(20, Step);
        Assert.Equal((1, 0), (witness.Begun, witness.Ended));
        Assert.Equal(3.2f, ball.Position.Y, 0.01f);
    }
}
