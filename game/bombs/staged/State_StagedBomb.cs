namespace Blastrix;

/// <summary>The base of the great blasts: the unit stops dead and charges under a close camera before the show goes on.</summary>
public abstract class State_StagedBomb : State_SpecialBomb
{
    /// <summary>Keeps the close camera until the far one takes over.</summary>
    const float CameraOverlap = 0.1f;

    [Authored] GenericKey _cameraKey;
    [Authored] protected GenericKey _farCameraKey;
    [Authored] float _firstStateDuration;
    [Authored] protected ParticleSystem _firstVFX;
    [Authored] protected float _afterExplosionDuration;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (TakeControl()) StartRoutine(ExplosionRoutine());
    }

    /// <summary>Everything after the charge. The state finishes when it ends.</summary>
    protected abstract IEnumerator BlastRoutine();

    /// <summary>Plays an effect, and hides it when the bomb's work ends.</summary>
    protected void Show(ParticleSystem effect)
    {
        effect.sceneObject.SetActive(true);
        effect.Play();
        Lease.OnEnd(() => effect.sceneObject.SetActive(false));
    }

    IEnumerator ExplosionRoutine()
    {
        Lease.ChangeCamera(_cameraKey, _firstStateDuration + CameraOverlap);
        Lease.HoldBody();
        MoveToUnit();
        Actor.MovementTransform.Rotation = Quaternion.Identity;
        Show(_firstVFX);
        yield return Wait.Seconds(_firstStateDuration);
        yield return StartRoutine(BlastRoutine());
        Finish();
    }
}

/// <summary>Bursts right after the charge, and leaves the unit hanging in the middle until the light has gone.</summary>
public class State_Bomb_SuperNova : State_StagedBomb
{
    protected override IEnumerator BlastRoutine()
    {
        Lease.ChangeCamera(_farCameraKey, _afterExplosionDuration);
        _firstVFX.sceneObject.SetActive(false);
        Explode(finishAfterExplosion: false);
        yield return Wait.Seconds(_afterExplosionDuration);
    }
}
