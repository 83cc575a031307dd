namespace Norvane;

/// <summary>
/// Shows a pooled object during windows of the actor's animation. If another window starts while it disappears, it stays.
/// </summary>
public class TarvosMomentWindowBlueprintEffectState : BaseMomentWindowEffectState
{
    [Authored] SceneObject _blueprint;
    SceneObject? _instance;

    protected SceneObject Instance => _instance!;

    /// <summary>Called when the object has been taken from its pool.</summary>
    protected virtual void OnReceivedInstance() { }
    protected virtual void OnBeginDisappear() { }

    protected override void OnBeginStartFX()
    {
        base.OnBeginStartFX();
        _instance = GOPool!.Retrieve(_blueprint);
        OnReceivedInstance();
    }

    protected override void OnBeginStopFX()
    {
        base.OnBeginStopFX();
        OnBeginDisappear();
    }

    protected override void OnFinalizeCurrentFX()
    {
        base.OnFinalizeCurrentFX();
        var instance = _instance;
        _instance = null;
        if (instance.IsAlive()) instance.GetComponent<IGOPoolMember>()!.ReturnToPool();
    }
}

/// <summary>Lets particles follow the end of a weapon. They run out after the window.</summary>
public class TarvosMomentParticleWeaponTrailEffectState : TarvosMomentWindowBlueprintEffectState
{
    [Authored, Resolved] DSGetter<TarvosWeaponTrailEffectData> _trailFXData = new();
    [Authored, Resolved] DSGetter<TarvosWeaponDamagingTransformData> _weaponTransformData = new();
    ParticleSystem _particle = null!;

    public Vector3 MidPoint => _weaponTransformData.Required.DamageEndPoint!.Position;

    protected override void OnReceivedInstance()
    {
        base.OnReceivedInstance();
        _particle = Instance.GetComponent<ParticleSystem>()!;
        // Otherwise the first particles would appear where the object was used last.
        _particle.transform.Position = MidPoint;
        _particle.Play();
    }

    protected override bool DecideEffectAppeared() => _particle.IsPlaying;

    protected override void UpdateStaying()
    {
        base.UpdateStaying();
        _particle.transform.Position = MidPoint;
    }

    protected override void OnBeginDisappear()
    {
        base.OnBeginDisappear();
        _particle.Stop();
    }

    protected override bool DecideEffectDisappeared() => !_particle.IsPlaying;

    protected override void OnFinalizeCurrentFX()
    {
        _particle.Stop();
        base.OnFinalizeCurrentFX();
    }
}
