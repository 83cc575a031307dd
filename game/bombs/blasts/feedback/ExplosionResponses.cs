namespace Blastrix;

/// <summary>Base class for reactions to an explosion. Ignores blasts that only shape the map before the run.</summary>
public abstract class ExplosionResponseState : MonoStateComponent, IEventResponseState<ExplosionSignalArgs>
{
    public const string ShapeGeneratorTag = "ShapeGenerator";

    public void OnNotify() { }

    public void OnNotify(ExplosionSignalArgs args)
    {
        if (args.RequestingActor is { } requester && !requester.ContainsTag(ShapeGeneratorTag)) Answer(args, requester);
    }

    protected abstract void Answer(in ExplosionSignalArgs explosion, IActor requester);
}

/// <summary>Shakes the camera in the direction of the bomb's up axis, more strongly for larger blasts.</summary>
public class ScreenShakeOnExplosionState : ExplosionResponseState
{
    const float WeakestShake = 0.01f;

    [Authored] ImpulseSource _cameraRigImpulse;
    // The strength by blast radius.
    [Authored] AnimationCurve _shakeXImpulseCurve = AnimationCurve.Constant(0, 1, 0);
    [Authored] AnimationCurve _shakeYImpulseCurve = AnimationCurve.Linear(0, 0, 1, 1);

    protected override void Answer(in ExplosionSignalArgs explosion, IActor requester)
    {
        if (explosion.ShakeScreen <= float.Epsilon || Camera.Main is not { } camera) return;
        var shake = explosion.ShakeScreen
            * new Vector2(_shakeXImpulseCurve.Evaluate(explosion.ExplosionRadius), _shakeYImpulseCurve.Evaluate(explosion.ExplosionRadius));
        if (shake.X <= WeakestShake && shake.Y <= WeakestShake) return;
        var up = requester.MovementTransform.Up;
        var angle = MathF.Atan2(-up.X, up.Y) * HMath.RadiansToDegrees;
        _cameraRigImpulse.RaiseAt(camera.transform.Position, shake.Rotate(angle).XYZ());
    }
}

/// <summary>Vibrates at the player's own explosions.</summary>
public class VibrateOnExplosionState : ExplosionResponseState
{
    [Authored] float _minVibrateInterval = 0.1f;
    [Authored] GenericKey[] _excludedList = [];
    [Authored] GenericKey _playerTag;
    float _lastVibratedTime;

    protected override void Answer(in ExplosionSignalArgs explosion, IActor requester)
    {
        if (!explosion.HapticVibrate || !requester.FinalUser.ContainsTag(_playerTag.ID)
            || Clock.Now - _lastVibratedTime < _minVibrateInterval) return;
        foreach (var excluded in _excludedList)
            if (requester.ContainsTag(excluded.ID)) return;
        _lastVibratedTime = Clock.Now;
        BlastrixHaptic.PlayPreset(BlastrixHapticType.Light);
    }
}

/// <summary>Shakes the camera from side to side when the player's bomb was too weak for the depth.</summary>
public class State_ExplosionDeniedFeedback : MonoStateComponent, IEventResponseState<ExplosionSignalArgs>
{
    const float MinInterval = 0.25f;

    [Authored] ImpulseSource _cameraRigImpulse;
    [Authored] Vector2 _explosionDeniedShake = new(0.1f, 0.05f);
    [Authored] TextAsset? _explosionNeededHaptic;
    [Authored] GenericKey _playerTag;
    DS_PlayerLogic? _playerLogic;
    Buzzwell? _haptic;
    float _lastDeniedFeedbackTime = float.NegativeInfinity;

    protected override void OnGetData()
    {
        base.OnGetData();
        DataSetRegistry<DS_PlayerLogic>.TryGetGlobalData(out _playerLogic);
        // Not in the frame of the blast, because the parser's first use takes 10 ms.
        _haptic ??= BuzzwellsPlayer.Parse(_explosionNeededHaptic?.Text);
    }

    public void OnNotify() { }

    public void OnNotify(ExplosionSignalArgs args)
    {
        if (args.RequestingActor?.FinalUser.ContainsTag(_playerTag.ID) is true && _playerLogic?.IsUpgradeNeededExplosion(args) is true)
            Deny();
    }

    void Deny()
    {
        if (Clock.Now - _lastDeniedFeedbackTime < MinInterval) return;
        _lastDeniedFeedbackTime = Clock.Now;
        BuzzwellsPlayer.PlayBuzzwell(_haptic);
        if (Chance.Range(0, 2) == 0) _explosionDeniedShake.X = -_explosionDeniedShake.X;
        if (Chance.Range(0, 2) == 0) _explosionDeniedShake.Y = -_explosionDeniedShake.Y;
        if (Camera.Main is { } camera) _cameraRigImpulse.RaiseAt(camera.transform.Position, _explosionDeniedShake.XYZ());
    }
}
