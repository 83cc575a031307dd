namespace Blastrix;

/// <summary>Blows a bomb up: works out how wide, how strong and when, and asks the world for the blast.</summary>
public interface IBlastrixBombExplodeService
{
    /// <summary>
    /// Explodes after the bomb's own delay and the extra one, at the given place or where the bomb is by then. A new delayed
    /// order takes the place of one that still waits. Gives the blast as it stands now.
    /// </summary>
    /// <param name="onExplosionEnded">Called as soon as the blast is asked for; not if the bomb stops before.</param>
    /// <param name="shakeScreen">The screen shakes as the bomb says, whatever stands here.</param>
    ExplosionSignalArgs Explode(float extraDelay = 0, Vector3? customPosition = null, Action? onExplosionEnded = null, bool shakeScreen = true,
        bool isUrgent = false, float radiusMultiplier = 1, float? customDamage = null);

    /// <summary>Works a blast out without asking for it.</summary>
    ExplosionSignalArgs Create(Vector3 position, float rotation, Action<ExplosionCalculatedArgs>? onExplosionCalculated, bool isUrgent, IActor? main,
        float radiusMultiplier = 1, bool vibrate = true, bool giveScore = true, float? customDamage = null);

    /// <summary>The radius that a blast would have at a place.</summary>
    float GetCalculatedRadius(Vector3 position);
    /// <summary>The share of its radius that the pressure leaves the bomb at a place.</summary>
    float GetRadiusMultiplierAtDepth(Vector3 position);
    /// <summary>Of the unit that threw the bomb; 1 without one.</summary>
    float BlastrixPower { get; }
    float BlastrixRadiusMultiplier { get; }
    /// <summary>Asks for a blast that the caller worked out, in the bomb's name.</summary>
    void Explode(ExplosionSignalArgs explosionSignalArgs);
    BombProperties GetBombProperties();
}
