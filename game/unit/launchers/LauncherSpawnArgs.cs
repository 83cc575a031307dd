namespace Blastrix;

/// <summary>A request to a launcher. Null values are taken from the launcher: its next spawn point, its direction, its actor.</summary>
/// <param name="OnSpawned">Called for each missile just before it begins.</param>
public record struct LauncherSpawnArgs(Action<IActor>? OnSpawned, IActor? User, Vector3? Position, Quaternion? Rotation, bool UseAmmo)
{
    public LauncherSpawnArgs(Action<IActor>? onSpawned, IActor? user, bool useAmmo) : this(onSpawned, user, null, null, useAmmo) { }
}
