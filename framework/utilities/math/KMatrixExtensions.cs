/*
 * Packs position, rotation and scale into one matrix and reads them back. The setters return a
 * changed copy; a new rotation means extracting position and scale and rebuilding everything in
 * Build.
 */
namespace Norvane;

/// <summary>Reads and creates matrices of position, rotation and scale.</summary>
public static class KMatrixExtensions
{
    public static Matrix4x4 GetTransformMatrix(this Transform transform) =>
        Build(transform.Position, transform.Rotation, transform.WorldScale);

    public static Matrix4x4 SetPositionGet(this Matrix4x4 matrix, Vector3 pos) => matrix with { Translation = pos };
    public static Matrix4x4 SetQuaternionGet(this Matrix4x4 matrix, Quaternion quaternion) =>
        Build(matrix.ExtractPosition(), quaternion, matrix.ExtractScale());
    public static Matrix4x4 SetEulerGet(this Matrix4x4 matrix, Vector3 euler) => matrix.SetQuaternionGet(euler.ToQuaternion());

    public static Vector3 ExtractPosition(this Matrix4x4 matrix) => matrix.Translation;
    /// <summary>
    /// Row lengths carry no sign, so a scale of -2 is read as 2.
    /// </summary>
    public static Vector3 ExtractScale(this Matrix4x4 matrix) => new(matrix.X.Length(), matrix.Y.Length(), matrix.Z.Length());
    public static Quaternion ExtractRotation(this Matrix4x4 matrix) =>
        Rotations.Look(new(matrix.M31, matrix.M32, matrix.M33), new(matrix.M21, matrix.M22, matrix.M23));

    /// <summary>
    /// The with binds tighter than the product, so the position joins the rotation matrix; scale on
    /// the left leaves it unscaled.
    /// </summary>
    static Matrix4x4 Build(Vector3 position, Quaternion rotation, Vector3 scale) =>
        Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(rotation) with { Translation = position };
}
