namespace Blastrix;

/// <summary>
/// Switches to a wider view when the player can only watch: the unit rests, falls, or has no input for a while. Switches back when
/// something happens.
/// </summary>
public class ResourceWatchCameraControlState : MonoStateComponent
{
    /// <summary>The conditions are only checked every third frame, so the timers count three times as slowly.</summary>
    const int Frames = 3;
    /// <summary>After a short interruption, the timer continues with this share of the full time.</summary>
    const float AfterInterruption = 0.99f;

    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _bombDataset = new();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<Bounds> _baseBoundsDataset = DSVarGetter<Bounds>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<bool> _isAirborneVar = new();
    [Authored] EventField<CameraChangeArgs> _changeCameraEvent = new();
    [Authored] EventField<string> _endCameraEvent = new();
    [Authored] EventField<ExplosionSignalArgs> _explosionEvent = new();
    [Authored] float _maxVelocityToConsiderIdle = 1;
    [Authored] float _minIdleTimeSpanToSwitchFarCamera = 1;
    [Authored] float _minAirborneTimeSpanToSwitchFarCamera = 1;
    [Authored] float _minInputlessTimeSpanToSwitchFarCamera = 1;
    [Authored] GenericKey _resourceWatchCameraKey;
    [Authored] GenericKey _defaultCameraKey;
    Timer _idleTimer = null!, _airborneTimer = null!, _inputlessTimer = null!;
    Routine? _routine;

    string? ActiveCameraKey => _cameraDataset.Required.ActiveCameraKey;
    Body Body => _playerPhysics.Required.Rigidbody!;
    float Speed => Body.Velocity.Length();
    bool IsAirborne => _isAirborneVar.Value;
    bool IsSteered => _inputDataset.Required.HasDirectionalInput;

    protected override void OnEnter()
    {
        base.OnEnter();
        _idleTimer = new(_minIdleTimeSpanToSwitchFarCamera);
        _airborneTimer = new(_minAirborneTimeSpanToSwitchFarCamera);
        _inputlessTimer = new(_minInputlessTimeSpanToSwitchFarCamera);
        RegisterToEventField(_explosionEvent, OnExplosion);
        _routine = StartRoutine(CameraSwitchRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
    }

    void OnExplosion(EventArgs context, ExplosionSignalArgs signal)
    {
        _idleTimer.Reset();
        _airborneTimer.Reset();
        _inputlessTimer.Reset();
        if (ActiveCameraKey == _resourceWatchCameraKey.ID) _endCameraEvent.Raise(Actor, _resourceWatchCameraKey.ID);
    }

    IEnumerator CameraSwitchRoutine()
    {
        while (_tutorialPersistent.Required.InitialStage != InitialTutorialStage.Completed) yield return null;
        while (true)
        {
            if (ActiveCameraKey == _defaultCameraKey.ID) StepBackInTime();
            else if (ActiveCameraKey == _resourceWatchCameraKey.ID && IsSomethingHappening()) ComeNear();
            for (var frame = 0; frame < Frames; frame++) yield return null;
        }
    }

    void StepBackInTime()
    {
        if (_baseBoundsDataset.Value.Contains(Body.Position.XYZ())) return;
        Drive(_idleTimer, Speed < _maxVelocityToConsiderIdle);
        Drive(_airborneTimer, IsAirborne);
        Drive(_inputlessTimer, !IsSteered && _bombDataset.Required.ActiveUsableInstance is null);
        if (_idleTimer.Percentage >= 1 || _airborneTimer.Percentage >= 1 || _inputlessTimer.Percentage >= 1)
            _changeCameraEvent.Raise(Actor, new(_resourceWatchCameraKey, 0, 0));
    }

    // The condition that has caused the wider view decides what ends it.
    bool IsSomethingHappening()
    {
        if (_idleTimer.IsFinished)
        {
            if (Speed <= _maxVelocityToConsiderIdle) return false;
            _inputlessTimer.Reset();
            return true;
        }
        if (_airborneTimer.IsFinished) return !IsAirborne;
        if (!_inputlessTimer.IsFinished || !IsSteered) return false;
        _inputlessTimer.Reset();
        return true;
    }

    void ComeNear()
    {
        _endCameraEvent.Raise(Actor, _resourceWatchCameraKey.ID);
        _idleTimer.Reset();
        _airborneTimer.Reset();
    }

    static void Drive(Timer timer, bool isDue)
    {
        if (isDue) timer.Tick();
        else if (timer.ElapsedTime > 0)
        {
            if (timer.IsFinished)
            {
                timer.Reset();
                timer.Percentage = AfterInterruption;
            }
            timer.Tick(-1);
        }
    }
}
