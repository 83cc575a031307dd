namespace Blastrix;

/// <summary>
/// Shows arrows in a circle around the unit during a run. The farther the target, the larger the distance of its arrow. The blueprint
/// points right.
/// </summary>
public class ACM_PlayerIndicatorArrowsController : IndicatorArrowsController
{
    // The circle's centre follows the unit: slowly inside the dead zone, at the fast rate outside the full-speed radius.
    [Authored] float _slowFollowSpeed = 3;
    [Authored] float _fastFollowSpeed = 12;
    [Authored] float _deadZoneRadius = 0.3f;
    [Authored] float _fullSpeedRadius = 2;
    [Authored] float _minArrowOffset = 0.5f;
    [Authored] float _maxArrowOffset = 3;
    /// <summary>The target distances for the smallest and the largest offset.</summary>
    [Authored] Vector2 _distanceRange = new(1, 20);
    [Authored] AnimationCurve _offsetCurve = AnimationCurve.EaseInOut(0, 0, 1, 1);
    Vector2 _smoothedCenter;

    protected override NavigationAssistType Kind => NavigationAssistType.IndicatorArrowOnPlayer;
    protected override Transform ArrowParent => transform;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _playerTransform = Actor.MovementTransform;
        BrixGameStateProvider.onPlayerReleasedChanged += OnReleasedChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        BrixGameStateProvider.onPlayerReleasedChanged -= OnReleasedChanged;
    }

    protected override void Follow()
    {
        var unit = _playerTransform.Position.XY();
        var rate = float.Lerp(_slowFollowSpeed, _fastFollowSpeed,
            Share(Vector2.Distance(_smoothedCenter, unit), _deadZoneRadius, _fullSpeedRadius));
        _smoothedCenter = Vector2.Lerp(_smoothedCenter, unit, Math.Clamp(rate * Clock.Delta, 0, 1));
    }

    protected override void Place(SceneObject arrow, Vector3 target)
    {
        var way = target.XY() - _smoothedCenter;
        var direction = DirectionOf(way);
        var blend = Math.Clamp(_offsetCurve.Evaluate(Share(way.Length(), _distanceRange.X, _distanceRange.Y)), 0, 1);
        arrow.transform.Position = (_smoothedCenter + direction * float.Lerp(_minArrowOffset, _maxArrowOffset, blend)).XYZ();
        arrow.transform.Rotation = TurnedBy(MathF.Atan2(direction.Y, direction.X));
    }

    void OnReleasedChanged(bool isReleased)
    {
        _smoothedCenter = _playerTransform.Position.XY();
        if (isReleased) StartPointing();
        else StopPointing();
    }

    static float Share(float value, float from, float to) => from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);
}
