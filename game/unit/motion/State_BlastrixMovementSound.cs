namespace Blastrix;

/// <summary>Plays a sound when the unit hits something, louder for harder impacts.</summary>
public class State_BlastrixMovementSound : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new();
    [Authored] AudioClip _hitSound;
    [Authored] Vector2 _hitImpactVolumeRange = new(0.5f, 1);
    /// <summary>The speeds for the quietest and the loudest sound. Slower impacts are silent.</summary>
    [Authored] Vector2 _hitImpactSpeedRange = new(2, 10);
    /// <summary>With this tag, the unit makes no sounds.</summary>
    [Authored] GenericKey _blastrixSoundBlockerKey;

    protected override void OnEnter()
    {
        base.OnEnter();
        var collisions = _physicsDataSet.Required.Collision2DCollector!;
        collisions.Register(OnCollision);
        UntilExit(() => collisions.Unregister(OnCollision));
    }

    void OnCollision(Contact contact)
    {
        // Only the speed towards the surface counts, because on a flat floor the unit constantly touches new colliders.
        var speed = MathF.Abs(Vector2.Dot(contact.RelativeVelocity, contact.Normal));
        var (softest, loudest) = (_hitImpactSpeedRange.X, _hitImpactSpeedRange.Y);
        if (speed < softest || _physicsDataSet.Required.Actor!.Tags.Contains(_blastrixSoundBlockerKey.ID)) return;
        var share = softest == loudest ? 0 : ((speed - softest) / (loudest - softest)).Clamp01();
        PlaySoundExtension.Play(_hitSound, contact.Point.XYZ(), float.Lerp(_hitImpactVolumeRange.X, _hitImpactVolumeRange.Y, share));
    }
}
