/*
 * Plays an enemy's animation clips, and calls methods set in content, when states are entered.
 * State_PlayLocomotion also works on every frame: it steers its blend while that is current on its
 * layer, and restarts it after another clip there has run out. The other states act once on entry
 * and leave nothing to undo.
 */
namespace Blastrix;

/// <summary>Blends between idle and walk by the body's forward speed, and returns to that blend when another clip has ended.</summary>
public class State_PlayLocomotion : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsData = new();
    [Authored] LineMixTransitionAsset _asset;
    [Authored] int _layer;
    [Authored] float _interpolationSpeed = 10;
    [Authored] GenericKey? _blockerTag;

    AnimationPlayer _player = null!;

    AnimationState? Current => _player.Layer(_layer).Current;

    protected override void OnEnter()
    {
        base.OnEnter();
        _player = Actor.FinalUser.sceneObject.GetComponentInChildren<AnimationPlayer>(includeInactive: true)!;
        Play();
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // No tick follows the exit, so without this the blend would keep the last speed.
        if (Current is LineMixer mixer) mixer.Parameter = 0;
    }

    void Play()
    {
        // While the tag is present the layer keeps its current clip. Once that clip has ended,
        // Tick tries again on each frame.
        if (!Actor.HasTag(_blockerTag)) _player.Play(_asset, _layer);
    }

    void Tick()
    {
        if (!IsRunning) return;
        if (Current is LineMixer mixer)
        {
            var body = _physicsData.Required.Rigidbody!;
            // A negative X scale mirrors the body, so the sign is flipped: a local speed of -3 at
            // scale -1 counts as 3 forward.
            var forward = body.transform.InverseTransformDirection(body.Velocity.XYZ()).X * MathF.Sign(body.transform.LocalScale.X);
            // Closes a share of the gap per frame: 0.02 seconds at speed 10 gives 0.2, so 0 moves
            // to 0.6 on the way to 3. The clamp stops a long frame from overshooting.
            mixer.Parameter = float.Lerp(mixer.Parameter, forward, (Clock.Delta * _interpolationSpeed).Clamp01());
        }
        else if (Current is { RemainingTime: <= 0, Speed: > 0 }) Play();
    }
}

/// <summary>Plays a clip on the enemy.</summary>
public class State_PlayAnimPlayerAnim : MonoStateComponent
{
    [Authored] ClipTransition _clipTransition = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        this.Owner().sceneObject.GetComponentInChildren<AnimationPlayer>()?.Play(_clipTransition);
    }
}

/// <summary>Calls the methods listed in content on entry.</summary>
public class State_OnEnterEngineEvent : MonoStateComponent
{
    public EngineEvent EnterActions = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        EnterActions.Invoke();
    }
}
