namespace Blastrix;

/// <summary>Converts depths from world units to the metres that the player sees.</summary>
public static class Metres
{
    public const int PerUnit = 20;
}
