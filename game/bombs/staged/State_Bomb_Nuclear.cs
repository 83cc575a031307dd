namespace Blastrix;

/// <summary>
/// Stops the unit and arms the warhead in a close-up, shows a warning from afar, then blasts a cavern with a mushroom cloud.
/// </summary>
public class State_Bomb_Nuclear : State_StagedBomb
{
    const float BlastShake = 15, FarCameraMargin = 4.5f;

    static readonly Vector3 _cloudOffset = new(0, 0.5f, -0.1f);

    [Authored, Resolved] DSGetter<DS_BombExplosionVFX> _explosionVFXDataSet = new();
    [Authored] float _secondStateDuration;
    [Authored] ParticleSystem _secondVFX;
    /// <summary>Seconds from the appearance of the cloud to the end.</summary>
    [Authored] float _explosionStateDuration;
    [Authored] EventField<ExplosionSignalArgs> _nuclearBombEffectEvent = new();

    protected override IEnumerator BlastRoutine()
    {
        Lease.ChangeCamera(_farCameraKey, _secondStateDuration + _afterExplosionDuration + _explosionStateDuration + FarCameraMargin);
        _firstVFX.Stop();
        Show(_secondVFX);
        yield return Wait.Seconds(_secondStateDuration);
        yield return null;

        Lease.Shake(BlastShake);
        _nuclearBombEffectEvent.Raise(Actor, Explode(finishAfterExplosion: false));
        Lease.ReleaseBody();
        _firstVFX.sceneObject.SetActive(false);
        _secondVFX.sceneObject.SetActive(false);
        yield return Wait.Seconds(_afterExplosionDuration);

        MoveToUnit();
        ExplosionVFX(ExplodeService.GetCalculatedRadius(Actor.MovementTransform.Position));
        yield return null;
        yield return Wait.Seconds(_explosionStateDuration);
    }

    void ExplosionVFX(float explosionRadius)
    {
        var looks = _explosionVFXDataSet.Required;
        var cloud = Actor.GOPool!.Retrieve(looks.BaseExplosionVFX!, Actor.MovementTransform.Position + _cloudOffset, Quaternion.Identity)!;
        cloud.transform.LocalScale = new(looks.BaseVFXScaleMultiplier * explosionRadius);
        cloud.SetActive(true);
    }
}
