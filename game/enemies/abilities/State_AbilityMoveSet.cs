namespace Blastrix;

/// <summary>
/// A melee attack: stops the enemy and plays a combo of clips, or a random one, with their sounds, actions and hit boxes. Then it finishes
/// its group of states.
/// </summary>
public class State_AbilityMoveSet : MonoStateComponent
{
    public enum MoveSelectionModes { Combo = 0, Random = 1 }

    public MoveSelectionModes MoveSelectionMode;
    /// <summary>The combo continues only while the target is closer than this.</summary>
    public float ComboBreakDistance;
    public List<AbilityClip> AbilityClips = [];
    [Authored, Resolved] DSGetter<TransformRegistryDataSet> _transformRegistry = new();
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    [Authored] EventField<HitBoxCast2DArgs> _hitBoxRequest = new();
    [Authored] GenericKey _usingAbilityTag;
    [Authored] GenericKey? _cooldownTag;
    /// <summary>Range of the time for which the cooldown tag stays after the exit, in real seconds.</summary>
    [Authored] Vector2 _cooldownRandomRange;

    AnimationPlayer _player = null!;
    AnimationState? _currentState;
    BoxCollider? _hitBox;
    Tween? _cooldown;
    int _currentIndex;
    bool _isFirstHitBox;

    IActor RootActor => _targetingData.Required.Actor!;
    AbilityClip Clip => AbilityClips[_currentIndex];

    protected override void OnEnter()
    {
        base.OnEnter();
        _player = RootActor.sceneObject.GetComponentInChildren<AnimationPlayer>()!;
        RootActor.AddTag(_usingAbilityTag.ID);
        PlayAbility();
        RegisterUpdate(UpdateMode.Update, Tick);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        var enemy = RootActor;
        enemy.RemoveTag(_usingAbilityTag.ID);
        _currentState = null;
        HoldStill(false);
        if (_cooldownTag is null) return;
        enemy.AddTag(_cooldownTag.ID);
        _cooldown?.Kill();
        _cooldown = Tweens.Call(_cooldownRandomRange.GetRandomFloat(), () => enemy.RemoveTag(_cooldownTag.ID)).InRealTime().For(this);
    }

    void PlayAbility()
    {
        _isFirstHitBox = true;
        if (MoveSelectionMode == MoveSelectionModes.Random) _currentIndex = Chance.Range(0, AbilityClips.Count);
        HoldStill(true);
        _hitBox = Clip.PerformHitBox ? _transformRegistry.Required.Get(Clip.HitBoxTransformKey!).GetComponent<BoxCollider>() : null;
        if (Clip.AudioClips.Length > 0) StartRoutine(PlaySound(Clip));
        _currentState = _player.Play(Clip.AnimClip);
    }

    void HoldStill(bool isStill) => RootActor.TryGetDataSet<BasePhysicsDataSet>()?.IsStatic = isStill;

    IEnumerator PlaySound(AbilityClip clip)
    {
        yield return Wait.RealSeconds(clip.AudioClipDelay);
        PlaySoundExtension.Play(clip.AudioClips[Chance.Range(0, clip.AudioClips.Length)], Actor.MovementTransform.Position, 1);
    }

    void Tick()
    {
        if (_currentState is null) return;
        var (clip, time) = (Clip, _currentState.NormalizedTime);
        if (time >= 1 || !_currentState.IsPlaying)
        {
            FinishAbility();
            return;
        }
        foreach (var action in clip.AbilityActions)
            if (IsInside(action.ActionWindow)) action.Action.Invoke();
        if (_hitBox is null || !IsRunning || !IsInside(clip.AttackWindow)) return;
        var clearsHits = _isFirstHitBox;
        _isFirstHitBox = false;
        _hitBoxRequest.Raise(Actor, new(_hitBox, clearsHits, clip.EffectsToApply));

        bool IsInside(Vector2 window) => window.X < time && time < window.Y;
    }

    void FinishAbility()
    {
        _currentState = null;
        HoldStill(false);
        if (MoveSelectionMode == MoveSelectionModes.Combo && _currentIndex + 1 < AbilityClips.Count && IsTargetNear())
        {
            _currentIndex++;
            PlayAbility();
            return;
        }
        _currentIndex = 0;
        RootActor.RemoveTag(_usingAbilityTag.ID);
        GetComponent<GOMultiState>()?.ForceFinish();
    }

    bool IsTargetNear() => _targetingData.Required.ClosestTarget is { } target
        && Vector3.Distance(target.MovementTransform.Position, RootActor.transform.Position) < ComboBreakDistance;
}

/// <summary>One strike of a move set. Its time windows are shares of the clip's length.</summary>
public class AbilityClip
{
    public ClipTransition AnimClip = new();
    public List<AbilityAction> AbilityActions = [];
    /// <summary>One of them is picked at random and played after the delay, in real seconds.</summary>
    public AudioClip[] AudioClips = [];
    public float AudioClipDelay;
    public bool PerformHitBox;
    public Vector2 AttackWindow;
    public TransformKey? HitBoxTransformKey;
    /// <summary>If it is empty, the hit-box listener applies its own damage effect.</summary>
    public SceneObject[] EffectsToApply = [];
}

/// <summary>Methods to call on every frame during part of a clip.</summary>
public class AbilityAction
{
    public Vector2 ActionWindow;
    public EngineEvent Action = new();

    public bool IsMoment => ActionWindow.Y == 0 || ActionWindow.Y == ActionWindow.X;
}
