namespace Engine;

/// <summary>One stamp to cut with.</summary>
/// <param name="Matrix">Lays the stamp's unit square into the world.</param>
/// <param name="Shape">The stamp's pixels, row by row from the lowest. Alpha is what they take away, colour how dark they leave the rest.</param>
/// <param name="ShapeSize">Width and height of the stamp in pixels.</param>
/// <param name="Color">The colour of the explosion, for those who look at requests; the cut itself doesn't use it.</param>
/// <param name="Shades">What the 256 shades of a grey stamp become; null if they stay as they are.</param>
public readonly record struct PaintRequest(Matrix4x4 Matrix, Color32[] Shape, Vector2Int ShapeSize, Color Color, Color32[]? Shades = null)
{
    /// <summary>A stamp of that size about its centre, turned by degrees.</summary>
    public static Matrix4x4 StampMatrix(Vector2 position, Vector2 size, float degrees) =>
        Matrix4x4.CreateTranslation(-0.5f, -0.5f, 0)
        * Matrix4x4.CreateScale(size.X, size.Y, 1)
        * Matrix4x4.CreateFromQuaternion(Rotations.AboutZ(degrees))
        * Matrix4x4.CreateTranslation(position.X, position.Y, 0);
}
