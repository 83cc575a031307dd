namespace Blastrix;

/// <summary>Shakes the camera with the impulse source on its object when it is enabled.</summary>
[Toolkit]
public class ImpulseSourceActivateOnEnable : Component
{
    protected override void WhenEnabled() => GetComponent<ImpulseSource>()!.Raise();
}

/// <summary>Shakes the camera when the particles on its object start.</summary>
public class ParticleCameraShake : Component
{
    [Authored] EventField<CameraRigImpulseArgs> _impulseEvent = new();
    [Authored] CameraRigImpulseArgs _impulse;
    ParticleSystem _particleSystem = null!;

    protected override void WhenCreated() => _particleSystem = GetComponent<ParticleSystem>()!;
    protected override void WhenEnabled() => StartRoutine(Shake());

    IEnumerator Shake()
    {
        while (!_particleSystem.IsPlaying) yield return null;
        for (var delay = _particleSystem.StartDelay; delay > 0; delay -= Clock.Delta) yield return null;
        _impulseEvent.Raise(null, _impulse);
    }
}

/// <summary>Logs the active camera of the rig and its position, for debugging.</summary>
[Toolkit]
public class CameraRigActiveCameraLog : Component
{
    public void OnCameraActivated(CameraRig brain)
    {
        var camera = brain.ActiveCamera;
        Log.Info($"Activated Camera : {camera?.name} position {camera?.transform.Position} brain position {brain.transform.Position}",
            this);
    }
}
