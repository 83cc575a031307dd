namespace Blastrix;

/// <summary>Explodes a bomb: calculates the radius, the damage and the delay, and requests the blast.</summary>
public interface IBlastrixBombExplodeService
{
    /// <summary>
    /// Explodes after the bomb's own delay plus the extra one, at the given position or wherever the bomb is by then. A delayed request
    /// replaces the previous one. Returns the blast as calculated now.
    /// </summary>
    /// <param name="onExplosionEnded">Called when the blast is requested. Not called if the bomb stops before that.</param>
    /// <param name="shakeScreen">Ignored: the bomb's own setting applies.</param>
    ExplosionSignalArgs Explode(float extraDelay = 0, Vector3? customPosition = null, Action? onExplosionEnded = null,
        bool shakeScreen = true, bool isUrgent = false, float radiusMultiplier = 1, float? customDamage = null);

    /// <summary>Calculates a blast without requesting it.</summary>
    ExplosionSignalArgs Create(Vector3 position, float rotation, Action<ExplosionCalculatedArgs>? onExplosionCalculated, bool isUrgent,
        IActor? main, float radiusMultiplier = 1, bool vibrate = true, bool giveScore = true, float? customDamage = null);

    /// <summary>Returns the radius of a blast at a position.</summary>
    float GetCalculatedRadius(Vector3 position);
    /// <summary>Returns the share of the bomb's radius that is left under the pressure at a position.</summary>
    float GetRadiusMultiplierAtDepth(Vector3 position);
    /// <summary>The Power of the unit that threw the bomb; 1 if there is none.</summary>
    float BlastrixPower { get; }
    float BlastrixRadiusMultiplier { get; }
    /// <summary>Requests a blast that the caller has calculated, with this bomb as the requester.</summary>
    void Explode(ExplosionSignalArgs explosionSignalArgs);
    BombProperties GetBombProperties();
}
