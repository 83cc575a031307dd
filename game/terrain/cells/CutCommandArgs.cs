/*
 * Describes one stamp as a value that can serve as a hash key. Both operators and the untyped
 * overload defer to the typed Equals, while the hash is coarser and only narrows the search. The
 * fields are mutable, so a cut must not change while it is a key in a hashed collection.
 */
namespace Blastrix;

/// <summary>One cut into the ground. Tiles compare cuts by value, including all fields.</summary>
public struct CutCommandArgs(Vector2 position, Vector2 cutSize, int cutShapeIndex, Color cutColor, float rotation)
    : IEquatable<CutCommandArgs>
{
    /// <summary>The centre of the stamp in world space.</summary>
    public Vector2 Position = position;
    public Vector2 CutSize = cutSize;
    public Color CutColor = cutColor;
    /// <summary>In degrees.</summary>
    public float Rotation = rotation;
    public int CutShapeIndex = cutShapeIndex;

    public readonly bool Equals(CutCommandArgs other) =>
        Position == other.Position && CutSize == other.CutSize && CutColor == other.CutColor && Rotation == other.Rotation
            && CutShapeIndex == other.CutShapeIndex;

    public override readonly bool Equals(object? other) => other is CutCommandArgs cut && Equals(cut);
    public static bool operator ==(CutCommandArgs one, CutCommandArgs other) => one.Equals(other);
    public static bool operator !=(CutCommandArgs one, CutCommandArgs other) => !one.Equals(other);

    /// <summary>Uses rounded values and ignores the colour.</summary>
    public override readonly int GetHashCode()
    {
        // The products can overflow; they must wrap, even in a build that checks arithmetic.
        unchecked
        {
            var hash = 17;
            hash = hash * 31 + PairHash(Position);
            hash = hash * 31 + PairHash(CutSize);
            // Rotations of 45.01 and 45.04 both count as 45 here, and Equals then tells them
            // apart.
            hash = hash * 31 + ToDecimal(Rotation, 1).GetHashCode();
            return hash * 31 + CutShapeIndex;
        }
    }

    public override readonly string ToString() => $"a cut of {CutSize.X} at {Position.X}, {Position.Y}";

    public static float ToDecimal(float value, int decimals) => (float)Math.Round(value, decimals);

    /// <summary>
    /// The shift binds before the XOR, so swapped coordinates usually differ and equal ones do not
    /// cancel to zero.
    /// </summary>
    static int PairHash(Vector2 pair) => ToDecimal(pair.X, 3).GetHashCode() ^ ToDecimal(pair.Y, 3).GetHashCode() << 2;
}
