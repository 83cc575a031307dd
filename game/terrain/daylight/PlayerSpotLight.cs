namespace Blastrix;

/// <summary>The unit's lamp. It is switched on below the daylight, and its cone becomes wider with speed.</summary>
public class PlayerSpotLight : ActorBehaviour
{
    /// <summary>How much higher the unit must be before the lamp is switched off again, so that it does not flicker.</summary>
    const float OffMargin = 3;

    [Authored] bool _onlyActiveInNoDaylight;
    [Authored] float _lightEnableOffset = 5;
    [Authored] Vector3 _offset;
    /// <summary>Inner and outer angle at rest.</summary>
    [Authored] Vector2 _spotLightRadius;
    [Authored] Vector2 _velocityRadiusIncrement;
    [Authored] float _angleLerpSpeed = 5;

    Light _lamp = null!;
    Body _body = null!;
    DS_DayLight _dayLight = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _lamp = GetComponent<Light>()!;
        _body = Actor.MovementTransform.GetComponent<Body>()!;
        _dayLight = DS_DayLight.GlobalSingle;
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    void Follow()
    {
        if (_onlyActiveInNoDaylight)
        {
            var margin = _lamp.enabled ? _lightEnableOffset + OffMargin : _lightEnableOffset;
            _lamp.enabled = margin - transform.Position.Y - _dayLight.DayLightReachDepthLimit >= 0;
            if (!_lamp.enabled) return;
        }
        transform.Position = transform.Parent!.Position + _offset;
        var speed = _body.Velocity.Length();
        var share = Math.Clamp(Clock.Delta * _angleLerpSpeed, 0, 1);
        _lamp.InnerAngle += (_spotLightRadius.X + speed * _velocityRadiusIncrement.X - _lamp.InnerAngle) * share;
        _lamp.OuterAngle += (_spotLightRadius.Y + speed * _velocityRadiusIncrement.Y - _lamp.OuterAngle) * share;
    }
}
