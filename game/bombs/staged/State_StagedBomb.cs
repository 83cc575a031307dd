namespace Blastrix;

/// <summary>Base class for the largest bombs: the unit stops and charges in a close-up before the blast.</summary>
public abstract class State_StagedBomb : State_SpecialBomb
{
    /// <summary>How long the close-up camera stays active after the distant one has been requested.</summary>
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

/// <summary>Explodes right after charging, and holds the unit in the middle until the light has faded.</summary>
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
