namespace Blastrix;

/// <summary>Shakes the camera with the impulse beside it as soon as it is there.</summary>
public class ImpulseSourceActivateOnEnable : Component
{
    protected override void WhenEnabled() => GetComponent<ImpulseSource>()!.Raise();
}

/// <summary>Shakes the camera at the moment when the particles beside it burst out.</summary>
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

/// <summary>Notes which camera the rig shows and from where, for whoever looks for a wrong view.</summary>
public class CameraRigActiveCameraLog : Component
{
    public void OnCameraActivated(CameraRig brain)
    {
        var camera = brain.ActiveCamera;
        Log.Info($"Activated Camera : {camera?.name} position {camera?.transform.Position} brain position {brain.transform.Position}", this);
    }
}
