namespace Blastrix;

/// <summary>A request to hit whatever is inside a box. The collider only gives the shape, and may be disabled.</summary>
/// <param name="ClearHits">If true, colliders that earlier requests have hit can be hit again.</param>
/// <param name="EffectsToApply">Null or empty for the listener's own damage effect.</param>
public record struct HitBoxCast2DArgs(BoxCollider BoxCollider, bool ClearHits, SceneObject[]? EffectsToApply = null);

/// <summary>Handles the hit-box requests of its actor: each collider in the box is hit once, until a request clears the hits.</summary>
public class State_HitBoxRequestListener : MonoStateComponent
{
    [Authored] EventField<HitBoxCast2DArgs> _requestEvent = new();
    [Authored, Resolved] DSGetter<DamagerDataset> _damager = new();
    [Authored] bool _getDamageFromUser;
    [Authored] LayerMask _layerMask;
    [Authored] InteractionFilter _filter = new();
    [Authored] int _hitBufferSize = 500;
    [Authored] SceneObject? _hitEffectBlueprint;
    /// <summary>An actor that is started on each target that is hit.</summary>
    [Authored] SceneObject? _hitDisableBlueprint;
    [Authored] bool _rotateTargetToHitterOnHit;
    [Authored] AudioClip? _hitSoundEffect;
    [Authored] float _audioVolume = 1;
    /// <summary>Resolved on the target.</summary>
    [Authored] DSGetter<ActorUserDataSet> _mainRunner = new();

    readonly List<Transform> _detectedTransforms = [];
    Collider[]? _hitBuffer;
    Vector2 _targetHitPosition;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hitBuffer ??= new Collider[_hitBufferSize];
        UntilExit(_detectedTransforms.Clear);
        RegisterToEventField(_requestEvent, OnRequest);
    }

    void OnRequest(EventArgs _, HitBoxCast2DArgs request)
    {
        if (request.ClearHits) _detectedTransforms.Clear();
        var hitter = this.Owner().MovementTransform;
        _targetHitPosition = new(hitter.Position.X + hitter.LocalScale.X * hitter.Right.X, hitter.Position.Y);

        var box = request.BoxCollider.transform;
        // Use the box's own axis: its Euler angle is wrong for an enemy that is mirrored or turned around.
        var along = box.TransformVector(Vector3.UnitX);
        var count = Physics.OverlapBox(box.TransformPoint(request.BoxCollider.Offset.XYZ()).XY(),
            Vector2.Abs(request.BoxCollider.Size * box.WorldScale.XY()), float.RadiansToDegrees(MathF.Atan2(along.Y, along.X)),
            new QueryFilter(_layerMask, WithTriggers: true), _hitBuffer!);

        // A hit can end this attack.
        for (var i = 0; i < count && IsRunning; i++)
        {
            var collider = _hitBuffer![i];
            if (collider.IsAlive() && collider.GetFinalPointedCollider2DOwner(out var owner, out var _) && _filter.CheckForTags(owner))
                HitTo(collider, owner, request.EffectsToApply);
        }
        Array.Clear(_hitBuffer!, 0, count);
    }

    void HitTo(Collider collider, IActor target, SceneObject[]? effects)
    {
        if (_detectedTransforms.Contains(collider.transform)) return;
        _detectedTransforms.Add(collider.transform);
        target = target.TryGetDataSet<TarvosWeaponTargetableObjectData>()?.GetMainTarget ?? target;
        var attacker = Actor.FinalUser;
        if (target == attacker) return;

        var point = collider.ClosestPoint(_targetHitPosition).XYZ();
        if (effects is not { Length: > 0 }) Apply(_damager.Required.DamageBlueprint, target, attacker, point);
        else
            foreach (var effect in effects) Apply(effect, target, attacker, point);

        if (_hitEffectBlueprint is not null) GOPool!.Retrieve(_hitEffectBlueprint, point, Actor.MovementTransform.Rotation);
        if (_rotateTargetToHitterOnHit) target.MovementTransform.TurnTowards(attacker.MovementTransform.Position.X, 180);
        if (_hitDisableBlueprint is not null && _mainRunner.TryGetDataSet(target, out var runner))
            runner.RequestStartAnActor(new AURequestStartSendArgs
            {
                RequestID = Actor + " Disable",
                MainID = _hitDisableBlueprint.GetComponent<IGOPoolMember>()!.BlueprintID,
                Blueprint = _hitDisableBlueprint,
            });
        if (_hitSoundEffect is not null) PlaySoundExtension.Play(_hitSoundEffect, _targetHitPosition.XYZ(), _audioVolume);
    }

    void Apply(SceneObject? blueprint, IActor target, IActor attacker, Vector3 point)
    {
        if (blueprint is null) return;
        var effect = target.TryAddEffect(attacker, Actor, blueprint, beginEffect: false, setParentOnEnter: true, snapPosRotToParent: true);
        if (effect is null) return;
        effect.TryGetDataSet<DamageDataset>()?.Set(null, null, point);
        if (_getDamageFromUser) effect.TryGetDataSet<FloatEffectDataset>()?.Value = -_damager.Required.Damage;
        effect.MovementTransform.Position = point;
        effect.BeginIfNot();
    }
}

/// <summary>Requests one of the user's hit boxes on every frame, during part of an ability.</summary>
public class State_RequestHitBox : MonoStateComponent
{
    [Authored, Resolved]
    DSGetter<TransformRegistryDataSet> _transformRegistry = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] TransformKey _hitBoxTransformKey;
    [Authored] EventField<HitBoxCast2DArgs> _hitBoxRequest = new();
    /// <summary>If true, targets of earlier hit boxes can be hit again.</summary>
    [Authored] bool _isFirstHitBox;

    BoxCollider _hitBox = null!;
    SceneObject[]? _effects;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hitBox = _transformRegistry.Required.Get(_hitBoxTransformKey).GetComponent<BoxCollider>()!;
        _effects ??= Actor.sceneObject.GetComponent<AbilityConfig>()?.GrantedEffectsToTargetOnHit.ToArray();
        RegisterUpdate(UpdateMode.Update, Request);
        _hitBoxRequest.Raise(Actor, new(_hitBox, _isFirstHitBox, _effects));
    }

    void Request()
    {
        if (IsRunning) _hitBoxRequest.Raise(Actor, new(_hitBox, ClearHits: false, _effects));
    }
}

/// <summary>Requests a hit box whenever the skin's animation reaches an event named "OnDamaging".</summary>
public class State_CharacterAttackState : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<SceneObject> _characterSkinData = new();
    [Authored] EventField<HitBoxCast2DArgs> _event = new();
    [Authored] BoxCollider _hitBox;

    protected override void OnEnter()
    {
        base.OnEnter();
        var skeletonAnim = _characterSkinData.Value.GetComponent<SkeletonAnimation>()!;
        skeletonAnim.Event += OnAnimationEvent;
        UntilExit(() => skeletonAnim.Event -= OnAnimationEvent);
    }

    void OnAnimationEvent(string eventName)
    {
        if (eventName == "OnDamaging") _event.Raise(Actor, new(_hitBox, ClearHits: true));
    }
}

/// <summary>Registers an enemy's hit boxes and other parts by name, for its abilities.</summary>
public class MNF_TransformRegistry : TemplateSingleDataManifest<TransformRegistryDataSet>;
