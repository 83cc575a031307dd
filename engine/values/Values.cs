/*
 * Small value types for colours, rectangles, boxes and whole-number vectors, with the conversions
 * between them. They are structs, so assignment copies them, and their methods return a new value
 * instead of changing the one they are called on. Color calculates in floats and Color32 stores
 * bytes; each converts implicitly to the other, and text is parsed by way of Color32. The borders
 * differ: Rect leaves out its upper and right edges, while Bounds includes its whole surface.
 */
using System.Globalization;

namespace Engine;

/// <summary>A colour with components from 0 to 1. Content files write it as "#rrggbb" or "#rrggbbaa".</summary>
public record struct Color(float R, float G, float B, float A = 1)
{
    /// <summary>
    /// These initialisers do not run for default(Color), which therefore has alpha 0 despite the
    /// default of 1 above.
    /// </summary>
    public float R = R, G = G, B = B, A = A;

    public static readonly Color White = new(1, 1, 1), Black = new(0, 0, 0), Clear = new(0, 0, 0, 0);

    public readonly Color WithAlpha(float alpha) => this with { A = alpha };
    /// <summary>
    /// Blends alpha as well. A share outside 0 to 1 gives one of the two ends.
    /// </summary>
    public static Color Lerp(Color from, Color to, float share) => (Color)Vector4.Lerp(from, to, Math.Clamp(share, 0, 1));

    public static Color operator *(Color a, Color b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);
    /// <summary>
    /// Scales alpha too: half of opaque white is half transparent. Nothing is clamped, so
    /// components can exceed 1.
    /// </summary>
    public static Color operator *(Color a, float b) => new(a.R * b, a.G * b, a.B * b, a.A * b);
    public static implicit operator Vector4(Color color) => new(color.R, color.G, color.B, color.A);
    public static explicit operator Color(Vector4 v) => new(v.X, v.Y, v.Z, v.W);

    public static bool TryParse(string text, out Color color)
    {
        color = default;
        var digits = text.AsSpan().TrimStart('#');
        // The length is checked first, because a shorter text could also be a valid hexadecimal
        // number.
        if (digits.Length is not (6 or 8) || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out var bits))
            return false;
        // Moves red to the top byte, as with eight digits, and adds full alpha: ffcc00 becomes
        // ffcc00ff.
        if (digits.Length == 6) bits = bits << 8 | 0xff;
        color = new Color32((byte)(bits >> 24), (byte)(bits >> 16), (byte)(bits >> 8), (byte)bits);
        return true;
    }

    public static Color Parse(string text) => TryParse(text, out var color) ? color : throw new FormatException($"{text} is no colour.");
}

/// <summary>A colour with four bytes, as stored in pixels.</summary>
public record struct Color32(byte R, byte G, byte B, byte A = 255)
{
    public byte R = R, G = G, B = B, A = A;

    public static implicit operator Color(Color32 c) => new(c.R / 255f, c.G / 255f, c.B / 255f, c.A / 255f);
    public static implicit operator Color32(Color c) => new(ToByte(c.R), ToByte(c.G), ToByte(c.B), ToByte(c.A));

    /// <summary>
    /// Clamps before the cast, since a byte cannot hold values beyond 255. Rounding instead of
    /// truncating lets a byte survive the way to float and back.
    /// </summary>
    static byte ToByte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}

/// <summary>A rectangle, defined by its lower left corner and its size.</summary>
public record struct Rect(float X, float Y, float Width, float Height)
{
    public float X = X, Y = Y, Width = Width, Height = Height;

    public Rect(Vector2 min, Vector2 size) : this(min.X, min.Y, size.X, size.Y) { }

    public static Rect FromCenter(Vector2 center, Vector2 size) => new(center - size / 2, size);

    public readonly Vector2 Min => new(X, Y);
    public readonly Vector2 Max => new(X + Width, Y + Height);
    public readonly Vector2 Size => new(Width, Height);
    public readonly Vector2 Center => new(X + Width / 2, Y + Height / 2);

    /// <summary>
    /// A point on the border between two adjacent rectangles belongs to just one of them: from 0 to
    /// 10, 0 is inside and 10 is not.
    /// </summary>
    public readonly bool Contains(Vector2 point) => point.X >= X && point.Y >= Y && point.X < X + Width && point.Y < Y + Height;
    /// <summary>
    /// The comparisons are strict, so rectangles that only touch do not overlap.
    /// </summary>
    public readonly bool Overlaps(Rect other) => other.X < X + Width && other.X + other.Width > X && other.Y < Y + Height
        && other.Y + other.Height > Y;
}

/// <summary>An axis-aligned box, defined by its centre and half its size.</summary>
public record struct Bounds(Vector3 Center, Vector3 Extents)
{
    /// <summary>
    /// Extents reach from the centre to each side, so a box of size 2 has extents of 1.
    /// </summary>
    public Vector3 Center = Center, Extents = Extents;

    public static Bounds FromSize(Vector3 center, Vector3 size) => new(center, size / 2);
    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    public readonly Vector3 Size => Extents * 2;
    public readonly Vector3 Min => Center - Extents;
    public readonly Vector3 Max => Center + Extents;

    /// <summary>
    /// The minimum equals Min only if no component of the point lies below it, and likewise for
    /// Max.
    /// </summary>
    public readonly bool Contains(Vector3 point) => Vector3.Min(point, Min) == Min && Vector3.Max(point, Max) == Max;
    /// <summary>
    /// Boxes meet if, on all three axes, their centres are no further apart than both extents
    /// together. Touching counts: centres 3 apart with extents 1 and 2 intersect.
    /// </summary>
    public readonly bool Intersects(Bounds other) =>
        MathF.Abs(Center.X - other.Center.X) <= Extents.X + other.Extents.X &&
        MathF.Abs(Center.Y - other.Center.Y) <= Extents.Y + other.Extents.Y &&
        MathF.Abs(Center.Z - other.Center.Z) <= Extents.Z + other.Extents.Z;
    public readonly Vector3 ClosestPoint(Vector3 point) => Vector3.Clamp(point, Min, Max);
    /// <summary>
    /// A default box already contains the origin: adding (4, 0, 0) to it gives a box from 0 to 4.
    /// To enclose only given points, start with a box of size zero at the first one.
    /// </summary>
    public readonly Bounds Encapsulate(Vector3 point) => FromMinMax(Vector3.Min(Min, point), Vector3.Max(Max, point));
    public readonly Bounds Encapsulate(Bounds other) => FromMinMax(Vector3.Min(Min, other.Min), Vector3.Max(Max, other.Max));
}

public record struct Vector2Int(int X, int Y)
{
    public int X = X, Y = Y;

    public static Vector2Int operator +(Vector2Int a, Vector2Int b) => new(a.X + b.X, a.Y + b.Y);
    public static Vector2Int operator -(Vector2Int a, Vector2Int b) => new(a.X - b.X, a.Y - b.Y);
    public static implicit operator Vector2(Vector2Int v) => new(v.X, v.Y);
}

public record struct Vector3Int(int X, int Y, int Z)
{
    public int X = X, Y = Y, Z = Z;

    public static Vector3Int operator +(Vector3Int a, Vector3Int b) => new(a.X + b.X, a.Y + b.Y, a.Z + b.Z);
    public static Vector3Int operator -(Vector3Int a, Vector3Int b) => new(a.X - b.X, a.Y - b.Y, a.Z - b.Z);
    public static implicit operator Vector3(Vector3Int v) => new(v.X, v.Y, v.Z);
}

/// <summary>Converts between 2D and 3D vectors.</summary>
public static class VectorConversion
{
    public static Vector2 XY(this Vector3 v) => new(v.X, v.Y);
    public static Vector3 XYZ(this Vector2 v, float z = 0) => new(v.X, v.Y, z);
}
