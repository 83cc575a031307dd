namespace Engine;

/// <summary>A number drawn anew each time from between two ends.</summary>
public record struct FloatRange(float From, float To)
{
    public float From = From, To = To;

    public FloatRange(float value) : this(value, value) { }

    public readonly float At(float share) => From + (To - From) * share;
    public static implicit operator FloatRange(float value) => new(value);
}

/// <summary>A colour drawn anew each time from between two.</summary>
public record struct ColorRange(Color From, Color To)
{
    public Color From = From, To = To;

    public ColorRange(Color color) : this(color, color) { }

    public readonly Color At(float share) => Color.Lerp(From, To, share);
    public static implicit operator ColorRange(Color color) => new(color);
}

/// <summary>Many particles at one moment of the system's duration.</summary>
public sealed class ParticleBurst
{
    public float Time;
    public FloatRange Count = 10;
}

public enum ParticleShapeKind { Point, Circle, Line, Box }

/// <summary>Where particles begin and in which direction they leave.</summary>
public sealed class ParticleShape
{
    public ParticleShapeKind Kind;
    /// <summary>Radius of the circle; half the length of the line.</summary>
    public float Radius = 0.5f;
    public Vector2 BoxSize = Vector2.One;
    /// <summary>For a circle: how much of it is filled, from 0, only the rim, to 1.</summary>
    public float Fill = 1;
    /// <summary>The middle direction in degrees, counter-clockwise from the right; circles send outwards.</summary>
    public float Angle = 90;
    /// <summary>The full angle over which directions spread.</summary>
    public float Spread = 360;
}

public enum ParticleStopAction { None, Deactivate, Destroy }
