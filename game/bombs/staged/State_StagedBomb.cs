namespace Blastrix;

/// <summary>Base class for the largest bombs: the unit stops and charges in a close-up before the blast.</summary>
public abstract class State_StagedBomb : State_SpecialBomb
{
    /// <summary>How long the close-up camera stays active after the distant one has been requested.</summary>
    const float CameraOverlap = 0.1f;
    /// <summary>How far above the unit the blast can be centred, and the precision of the search.</summary>
    const float Reach = 1.5f, Step = 0.25f;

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

    /// <summary>
    /// Returns the centre of the blast. If the rock is too hard at the unit, but not just above it, the blast is centred there. Otherwise, the
    /// bomb would be wasted although most of its blast is in softer rock.
    /// </summary>
    protected Vector3 FindCenter()
    {
        var unit = Actor.MovementTransform.Position;
        for (var up = 0f; up <= Reach; up += Step)
            if (ExplodeService.GetRadiusMultiplierAtDepth(unit + up * Vector3.UnitY) >= DS_PlayerLogic.LeastRadiusShare) return unit + up * Vector3.UnitY;
        return unit;
    }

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
        Explode(finishAfterExplosion: false, customPosition: FindCenter());
        yield return Wait.Seconds(_afterExplosionDuration);
    }
}
