/*
 * Passes each velocity write through one check, Moves, which the Vector2 and angular setters make
 * themselves and the other methods reach by calling them.
 */
namespace Blastrix;

/// <summary>Sets velocities. Missing and static bodies are ignored.</summary>
public static class Rigidbody2DExtensions
{
    public static void SetVelocity(this Body? body, float x, float y) => body.SetVelocity(new(x, y));

    public static void SetVelocity(this Body? body, Vector2 velocity)
    {
        if (Moves(body)) body.Velocity = velocity;
    }

    /// <summary>In degrees per second, counter-clockwise.</summary>
    public static void SetAngularVelocity(this Body? body, float angularVelocity)
    {
        if (Moves(body)) body.AngularVelocity = angularVelocity;
    }

    public static void ResetVelocities(this Body? body)
    {
        body.SetVelocity(default);
        body.SetAngularVelocity(0);
    }

    /// <summary>
    /// IsAlive comes first, so IsStatic is not read on a null body. The attribute lets the setters
    /// use the body without a null check of their own.
    /// </summary>
    static bool Moves([NotNullWhen(true)] Body? body) => body.IsAlive() && !body.IsStatic;
}
