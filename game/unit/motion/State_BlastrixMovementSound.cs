namespace Blastrix;

/// <summary>Plays a bump when the unit hits something, the louder the harder.</summary>
public class State_BlastrixMovementSound : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataSet = new();
    [Authored] AudioClip _hitSound;
    [Authored] Vector2 _hitImpactVolumeRange = new(0.5f, 1);
    /// <summary>The speeds of the softest and the loudest bump; slower ones are silent.</summary>
    [Authored] Vector2 _hitImpactSpeedRange = new(2, 10);
    /// <summary>A unit with this tag makes no sound.</summary>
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
        // Only the speed into the surface counts: on its way along a flat floor, the unit touches new ground all the time.
        var speed = MathF.Abs(Vector2.Dot(contact.RelativeVelocity, contact.Normal));
        var (softest, loudest) = (_hitImpactSpeedRange.X, _hitImpactSpeedRange.Y);
        if (speed < softest || _physicsDataSet.Required.Actor!.Tags.Contains(_blastrixSoundBlockerKey.ID)) return;
        var share = softest == loudest ? 0 : ((speed - softest) / (loudest - softest)).Clamp01();
        PlaySoundExtension.Play(_hitSound, contact.Point.XYZ(), float.Lerp(_hitImpactVolumeRange.X, _hitImpactVolumeRange.Y, share));
    }
}
