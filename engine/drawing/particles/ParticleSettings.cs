namespace Engine;

/// <summary>A range from which a random number is picked each time. Content files write <c>2</c> or <c>[1, 3]</c>.</summary>
public record struct FloatRange(float From, float To) : IContentValue<FloatRange>
{
    public float From = From, To = To;

    public FloatRange(float value) : this(value, value) { }

    public readonly float At(float share) => From + (To - From) * share;
    public static implicit operator FloatRange(float value) => new(value);

    static FloatRange IContentValue<FloatRange>.Read(ContentNode node) =>
        node.Kind == NodeKind.List && node.AsNumbers(2, 2) is [var from, var to] ? new(from, to) : new(node.AsFloat());
}

/// <summary>A range from which a random colour is picked each time. Content files write <c>"#ff9a2e"</c> or a list of two.</summary>
public record struct ColorRange(Color From, Color To) : IContentValue<ColorRange>
{
    public Color From = From, To = To;

    public ColorRange(Color color) : this(color, color) { }

    public readonly Color At(float share) => Color.Lerp(From, To, share);
    public static implicit operator ColorRange(Color color) => new(color);

    static ColorRange IContentValue<ColorRange>.Read(ContentNode node)
    {
        if (node.Kind != NodeKind.List) return new(node.AsColor());
        return node.AsList() is [var from, var to] ? new(from.AsColor(), to.AsColor()) : throw node.Wrong("Expected one colour or two.");
    }
}

/// <summary>Emits many particles at a given time of the system's duration.</summary>
public sealed class ParticleBurst
{
    [Authored] float _time;
    [Authored] FloatRange _count = 10;

    public float Time { get => _time; set => _time = value; }
    public FloatRange Count { get => _count; set => _count = value; }
}

public enum ParticleShapeKind { Point, Circle, Line, Box }

/// <summary>Where particles start, and in which direction they move.</summary>
public sealed class ParticleShape
{
    [Authored] ParticleShapeKind _kind;
    [Authored] float _radius = 0.5f;
    [Authored] Vector2 _size = Vector2.One;
    [Authored] float _fill = 1;
    [Authored] float _angle = 90;
    [Authored] float _spread = 360;

    public ParticleShapeKind Kind { get => _kind; set => _kind = value; }
    /// <summary>The radius of the circle, or half the length of the line.</summary>
    public float Radius { get => _radius; set => _radius = value; }
    /// <summary>The width and height of the box.</summary>
    public Vector2 Size { get => _size; set => _size = value; }
    /// <summary>How much of the circle is filled: from 0 for only its edge to 1 for all of it.</summary>
    public float Fill { get => _fill; set => _fill = value; }
    /// <summary>The main direction in degrees, counter-clockwise from the right. Circles emit outwards.</summary>
    public float Angle { get => _angle; set => _angle = value; }
    /// <summary>The full angle over which the directions are spread.</summary>
    public float Spread { get => _spread; set => _spread = value; }
}

public enum ParticleStopAction { None, Deactivate, Destroy }
