namespace Engine.Tests;

public class SolidTests
{
    public static TheoryData<SolidKind, Vector3> Shapes => new()
    {
        { SolidKind.Box, Vector3.UnitY }, { SolidKind.Wedge, Vector3.UnitY }, { SolidKind.Arch, Vector3.UnitY },
        { SolidKind.Ball, Vector3.UnitY }, { SolidKind.HalfBall, -Vector3.UnitZ }, { SolidKind.HalfBall, -Vector3.UnitY },
        { SolidKind.Cylinder, Vector3.UnitX }, { SolidKind.Cone, Vector3.UnitZ },
    };

    /// <summary>A hole would show the ink behind it, and a triangle that faces inwards is not drawn.</summary>
    [Theory]
    [MemberData(nameof(Shapes))]
    public void A_solid_is_closed_and_has_its_size_and_ink_all_around(SolidKind kind, Vector3 top)
    {
        var size = new Vector3(2, 3, 5);
        var shape = SolidShape.Of(new(kind, size, top, 1, 0.1f));
        var (min, max) = (new Vector3(9), new Vector3(-9));
        var (volume, covered) = (0f, 0f);
        for (var i = 0; i < shape.Triangles.Length; i += 3)
        {
            var (a, b, c) =
                (shape.Corners[shape.Triangles[i]], shape.Corners[shape.Triangles[i + 1]], shape.Corners[shape.Triangles[i + 2]]);
            // Both sums are the same for any origin only if the surface is closed.
            volume += Volume(a.Place, b.Place, c.Place);
            covered += Volume(a.Place + size, b.Place + size, c.Place + size);
            foreach (var corner in (ReadOnlySpan<SolidCorner>)[a, b, c])
                (min, max) = (Vector3.Min(min, corner.Place), Vector3.Max(max, corner.Place));
        }
        Assert.Equal(0, Vector3.Distance(size, max - min), 0.02f);
        Assert.Equal(volume, covered, 0.05f);
        Assert.True(volume < -5, "Its triangles face inwards.");
        Assert.All(shape.Corners, corner => Assert.InRange(Vector3.Distance(corner.Place, corner.Outline), 0.09f, 0.18f));

        static float Volume(Vector3 a, Vector3 b, Vector3 c) => Vector3.Dot(a, Vector3.Cross(b, c)) / 6;
    }
}
