/*
 * Checks the geometry that lines and trails put into the batcher. The tests set up a renderer,
 * call Drawing.Collect and examine the vertices, which form triangles in groups of three. The
 * trail also needs frames from the host, because its points come from movement and disappear with
 * time.
 */
namespace Engine.Tests;

public sealed class LineTests : IDisposable
{
    readonly HeadlessHost host = new();
    readonly Camera camera = new SceneObject("Camera").AddComponent<Camera>();
    readonly Batcher batcher = new();

    public LineTests() => camera.transform.Position = new(0, 0, -40);

    public void Dispose() => host.Dispose();

    /// <summary>
    /// Both end points have alpha 0, so without an extra vertex at the middle key the line would be
    /// invisible. The key (1, 0.5f) means full alpha halfway, which is X 5.
    /// </summary>
    [Fact]
    public void Alpha_keys_count_also_between_the_points()
    {
        var line = new SceneObject("Beam").AddComponent<LineRenderer>();
        line.SetPoints(new(0, 0, 0), new(10, 0, 0));
        line.Style.Colors.AlphaKeys = [new(0, 0), new(1, 0.5f), new(0, 1)];

        Drawing.Collect(camera, batcher);
        var brightest = batcher.Vertices.ToArray().MaxBy(vertex => vertex.Color.A);
        Assert.Equal((255, 5f), (brightest.Color.A, brightest.Position.X));
    }

    /// <summary>
    /// A width of 8 reaches 4 units from the middle and a hollow of 6 leaves the band from 3 to 4.
    /// The first three points lie nearer than 3, on the line, in the round end and by the bend, so
    /// they depend on the hollow. The next three are about 3.5 away and always covered; the last,
    /// at 4.5, is outside.
    /// </summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(6, false)]
    public void A_hollow_line_has_the_same_outline_and_nothing_in_its_middle(float hollowWidth, bool isFilled)
    {
        var line = new SceneObject("Crust").AddComponent<LineRenderer>();
        line.SetPoints(new(-9, 0, 0), new(0, 0, 0), new(4, 6, 0));
        (line.Style.StartWidth, line.Style.EndWidth, line.Style.HasRoundEnds, line.Style.HollowWidth) = (8, 8, true, hollowWidth);

        Drawing.Collect(camera, batcher);
        Assert.Equal((isFilled, isFilled, isFilled), (Covers(-5, 0.1f), Covers(-11, 0.1f), Covers(0, 2.5f)));
        Assert.Equal((true, true, true, false), (Covers(-5, 3.5f), Covers(-5, -3.5f), Covers(-12.5f, 0.1f), Covers(-5, 4.5f)));

        bool Covers(float x, float y)
        {
            var corners = batcher.Vertices.ToArray().Select(vertex => vertex.Position.XY() - new Vector2(x, y)).ToArray();
            // With the corners taken relative to the point, it is inside a triangle when all three
            // turns go the same way. This holds for either winding.
            return corners.Chunk(3).Any(triangle => Turn(triangle[0], triangle[1]) == Turn(triangle[1], triangle[2])
                && Turn(triangle[1], triangle[2]) == Turn(triangle[2], triangle[0]));
        }

        static bool Turn(Vector2 from, Vector2 to) => from.X * to.Y > from.Y * to.X;
    }

    /// <summary>
    /// The line turns back at X 10 at an angle of about 22 degrees. Extending its edges until they
    /// meet would make a tip some 5 units long; the limit of 11.6 leaves room for little more than
    /// half the width.
    /// </summary>
    [Fact]
    public void A_sharp_bend_has_no_spike()
    {
        var line = new SceneObject("Trail").AddComponent<LineRenderer>();
        line.SetPoints(new(0, 0, 0), new(10, 0, 0), new(0, 4, 0));
        (line.Style.StartWidth, line.Style.EndWidth) = (2, 2);

        Drawing.Collect(camera, batcher);
        Assert.InRange(batcher.Vertices.ToArray().Max(vertex => vertex.Position.X), 10, 11.6f);
    }

    /// <summary>
    /// The middle of the line runs at X 100, but at its widest it reaches 110 to each side, to X
    /// -10. Visibility must therefore consider the widest key and not the 4 at the ends.
    /// </summary>
    [Fact]
    public void A_line_with_a_course_of_widths_is_drawn_while_only_its_edge_is_in_view()
    {
        var line = new SceneObject("Crust").AddComponent<LineRenderer>();
        line.SetPoints(new(100, -50, 0), new(100, 50, 0));
        line.Style.WidthCurve = new(new Keyframe(0, 4), new Keyframe(0.5f, 220), new Keyframe(1, 4));

        Drawing.Collect(camera, batcher);
        Assert.NotEqual(0, batcher.VertexCount);
    }

    [Fact]
    public void A_trail_marks_the_way_and_an_object_used_again_shows_none()
    {
        var trail = new SceneObject("Missile").AddComponent<TrailRenderer>();
        trail.Time = 0.25f;
        Fly(30);
        // At 60 frames a second, 0.25 seconds of movement by 0.2 make 3 units. The object has
        // flown 6, so the older half must be gone.
        Assert.Equal(0.25f * 60 * 0.2f, trail.Bounds.Size.X, 0.5f);

        trail.IsEmitting = false;
        // Longer than the trail's Time, so what was left has run out.
        host.Seconds(0.3f);
        Drawing.Collect(camera, batcher);
        Assert.Equal(0, batcher.VertexCount);

        trail.IsEmitting = true;
        Fly(10);
        // The object jumps back to the start while it is off. Had the trail kept its old points,
        // it would now stretch across the whole jump.
        trail.sceneObject.SetActive(false);
        trail.transform.Position = default;
        trail.sceneObject.SetActive(true);
        host.Frames();
        Assert.True(trail.Bounds.Size.X < 0.3f);

        void Fly(int frames)
        {
            for (; frames > 0; frames--)
            {
                // Moves before the frame runs, so the frame sees the new position.
                trail.transform.Position += new Vector3(0.2f, 0, 0);
                host.Frames();
            }
        }
    }
}
