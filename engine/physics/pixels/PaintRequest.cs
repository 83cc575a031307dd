namespace Engine;

/// <summary>A stamp that cuts into the ground.</summary>
/// <param name="Matrix">Converts the stamp's unit square to world space.</param>
/// <param name="Shape">
/// The stamp's pixels, row by row from the bottom. The alpha is what they remove, and the colour how dark the rest becomes.
/// </param>
/// <param name="ShapeSize">Width and height of the stamp in pixels.</param>
/// <param name="Color">The colour of the explosion, for code that reads the requests. The cut itself doesn't use it.</param>
/// <param name="Shades">Replaces the 256 shades of a greyscale stamp; null to keep them.</param>
public readonly record struct PaintRequest(Matrix4x4 Matrix, Color32[] Shape, Vector2Int ShapeSize, Color Color, Color32[]? Shades = null)
{
    /// <summary>Returns the matrix for a stamp with this size and centre, rotated by the angle in degrees.</summary>
    public static Matrix4x4 StampMatrix(Vector2 position, Vector2 size, float degrees) =>
        Matrix4x4.CreateTranslation(-0.5f, -0.5f, 0)
        * Matrix4x4.CreateScale(size.X, size.Y, 1)
        * Matrix4x4.CreateFromQuaternion(Rotations.AboutZ(degrees))
        * Matrix4x4.CreateTranslation(position.X, position.Y, 0);
}
