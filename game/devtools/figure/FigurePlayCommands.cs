namespace Blastrix;

/// <summary>Play commands for the training ground. They use the mouse and the keys.</summary>
static class FigurePlayCommands
{
    /// <summary>In degrees per point of mouse movement, and per frame.</summary>
    const float TurnPerPoint = 0.15f, TurnPerFrame = 5;

    /// <summary>Walks to a point of the ground, and runs if it is far away.</summary>
    [PlayCommand("walk-to")]
    static IEnumerator WalkTo(float x, float z)
    {
        while (Way(x, z).Length() is > 0.12f and var distance)
        {
            var isLookingThere = TurnTo(x, z);
            Devices.Set(Key.W, isLookingThere);
            Devices.Set(Key.LeftShift, distance > 1.2f);
            yield return null;
        }
        Devices.Set(Key.W, false);
        Devices.Set(Key.LeftShift, false);
    }

    /// <summary>Turns the view towards a point of the ground.</summary>
    [PlayCommand("look-to")]
    static bool LookTo(float x, float z) => TurnTo(x, z);

    /// <summary>Returns true when it looks there.</summary>
    static bool TurnTo(float x, float z)
    {
        var (way, forward) = (Way(x, z), Camera.Main!.transform.Forward);
        var angle = MathF.IEEERemainder((MathF.Atan2(way.X, way.Y) - MathF.Atan2(forward.X, forward.Z)) * 180 / MathF.PI, 360);
        Devices.Move(Mouse.Position + new Vector2(Math.Clamp(angle, -TurnPerFrame, TurnPerFrame) / TurnPerPoint, 0));
        return MathF.Abs(angle) < TurnPerFrame;
    }

    static Vector2 Way(float x, float z)
    {
        var miner = Objects.FindAll<CoreActor>().Find(actor => actor.name == "Miner")!.transform.Position;
        return new(x - miner.X, z - miner.Z);
    }
}
