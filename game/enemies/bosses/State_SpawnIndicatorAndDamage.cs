namespace Blastrix;

/// <summary>
/// Marks an area at the enemy or at its target, and damages everything in it when the mark has filled, even after the exit.
/// </summary>
public class State_SpawnIndicatorAndDamage : MonoStateComponent
{
    /// <summary><see cref="TransformKey"/> is the same as <see cref="Owner"/>.</summary>
    public enum PositionFrom { Owner = 0, TransformKey = 1, ClosestTarget = 2 }

    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] EventField<HitBoxCast2DArgs> _hitBoxRequest = new();
    /// <summary>Pooled, with a box collider and a child "Progress".</summary>
    [Authored] SceneObject _circleIndicator;
    [Authored] PositionFrom _getPositionFrom;
    [Authored] Vector3 _spawnOffset;
    [Authored] bool _castToGround;
    [Authored] LayerMask _groundLayers = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);
    [Authored] bool _sameDirectionAsOwner;
    /// <summary>The axes along which the mark fills.</summary>
    [Authored] bool _scaleX = true, _scaleY = true;
    [Authored] float _indicatorCompleteDuration;
    [Authored] SceneObject[] _gameplayEffectsToGive = [];
    [Authored] SceneObject? _completeFx;
    [Authored] bool _spawnFxAtStart, _fxSameDirectionAsIndicator;
    [Authored] float _zValue;
    [Authored] bool _stopActorOnIndicatorEnded;
    /// <summary>If set, the strike only happens if the enemy has this tag.</summary>
    [Authored] GenericKey? _requiredTag;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_requiredTag is not null && !Actor.FinalUser.HasTag(_requiredTag) || FindPosition() is not { } position) return;
        var indicator = GOPool!.Retrieve(_circleIndicator, position, Quaternion.Identity)!;
        if (_sameDirectionAsOwner) indicator.transform.Right = Actor.FinalUser.MovementTransform.Right;
        if (_spawnFxAtStart) SpawnFx(indicator.transform);
        Telegraph.Run(indicator, new(_scaleX ? 0 : 1, _scaleY ? 0 : 1, 1), _indicatorCompleteDuration, () => Strike(indicator));
    }

    Vector3? FindPosition()
    {
        var position = _getPositionFrom == PositionFrom.ClosestTarget
            ? _targetingData.Required.ClosestTarget?.MovementTransform.Position
            : Actor.FinalUser.MovementTransform.Position + _spawnOffset;
        if (!_castToGround || position is not { } start) return position;
        return Physics.Raycast(start.XY(), -Vector2.UnitY, float.PositiveInfinity, _groundLayers) is { IsHit: true } hit
            ? hit.Point.XYZ() : null;
    }

    void Strike(SceneObject indicator)
    {
        if (!this.IsAlive()) return;
        _hitBoxRequest.Raise(Actor, new(indicator.GetComponent<BoxCollider>()!, ClearHits: true, _gameplayEffectsToGive));
        if (!_spawnFxAtStart) SpawnFx(indicator.transform);
        if (_stopActorOnIndicatorEnded) Actor.StopIfNot();
    }

    void SpawnFx(Transform indicator)
    {
        if (_completeFx is null) return;
        var fx = GOPool!.Retrieve(_completeFx, indicator.Position, Quaternion.Identity)!.transform;
        if (_fxSameDirectionAsIndicator) (fx.Right, fx.Position) = (indicator.Right, fx.Position.WithZ(_zValue));
    }
}
