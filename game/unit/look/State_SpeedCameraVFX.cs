namespace Blastrix;

/// <summary>Shows wind in front of the camera during an effect. The faster the unit, the stronger and the more slanted the wind.</summary>
public class State_SpeedCameraVFX : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<IRigidbodyDataset> _rigidbody = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSGetter<EffectApplierDataset> _applier = new();
    [Authored] SceneObject _windEffectBlueprint;
    /// <summary>Relative to the camera.</summary>
    [Authored] Vector3 _offset;
    [Authored] Vector2 _windVelocityRotationMultiplier;
    [Authored] float _velocitySimulationSpeedMultiplier = 0.1f;
    [Authored] float _baseSimulationSpeed = 1;
    /// <summary>Used if the effect has no timer.</summary>
    [Authored] float _baseDuration = 5;
    [Authored] Gradient _windVelocityColorGradient = new();
    /// <summary>The speed for the end of the gradient.</summary>
    [Authored] float _windVelocityGradientRemap = 3;
    ParticleSystem? _instance;
    float _timer, _selectedDuration;

    protected override void OnEnter()
    {
        base.OnEnter();
        _timer = 0;
        _selectedDuration = _applier.Required.DurationDelegation.DelegatingObjects.OfType<TimerDelegation>().FirstOrDefault()?.Duration
            ?? _baseDuration;
        _instance = Objects.Clone(_windEffectBlueprint).GetComponent<ParticleSystem>()!;
        _instance.transform.SetParent(_cameraDataset.Required.GamePlayCamera!.transform, keepWorldPose: false);
        (_instance.transform.LocalPosition, _instance.transform.LocalRotation) = (_offset, Quaternion.Identity);
        RegisterUpdate(UpdateMode.Update, Blow);
        UntilExit(EndWind);
        FinishIfNot();
    }

    void Blow()
    {
        // If the effect has already ended in this frame, the callback still runs once.
        if (_instance.OrNull() is not { } wind) return;
        var slant = HVectorMath.Normalize(_rigidbody.Required.Velocity.XY(), out var speed) * _windVelocityRotationMultiplier;
        wind.transform.Rotation = Quaternion.Slerp(wind.transform.Rotation, Rotations.Look(slant.XYZ(1)), Clock.Delta.Clamp01());
        wind.SimulationSpeed = _baseSimulationSpeed + speed * _velocitySimulationSpeedMultiplier;
        wind.Color = _windVelocityColorGradient.Evaluate(speed / _windVelocityGradientRemap);
        _timer += Clock.Delta;
        if (_timer >= _selectedDuration) EndWind();
    }

    void EndWind()
    {
        UnregisterUpdate(UpdateMode.Update, Blow);
        if (_instance.IsAlive()) Objects.Destroy(_instance.sceneObject);
        _instance = null;
    }
}
