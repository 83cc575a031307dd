namespace Blastrix;

/// <summary>The unit's lamp: it comes on where the day ends, and its cone opens with speed.</summary>
public class PlayerSpotLight : ActorBehaviour
{
    /// <summary>How much higher the unit must climb before the lamp goes off again, so that it doesn't flicker.</summary>
    const float OffMargin = 3;

    [Authored] bool _onlyActiveInNoDaylight;
    [Authored] float _lightEnableOffset = 5;
    [Authored] Vector3 _offset;
    /// <summary>Inner and outer angle at rest.</summary>
    [Authored] Vector2 _spotLightRadius;
    [Authored] Vector2 _velocityRadiusIncrement;
    [Authored] float _angleLerpSpeed = 5;

    Light lamp;
    Body body;
    DS_DayLight dayLight;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        lamp = GetComponent<Light>()!;
        body = Actor.MovementTransform.GetComponent<Body>()!;
        dayLight = DS_DayLight.GlobalSingle;
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    void Follow()
    {
        if (_onlyActiveInNoDaylight)
        {
            var margin = lamp.enabled ? _lightEnableOffset + OffMargin : _lightEnableOffset;
            lamp.enabled = margin - transform.Position.Y - dayLight.DayLightReachDepthLimit >= 0;
            if (!lamp.enabled) return;
        }
        transform.Position = transform.Parent!.Position + _offset;
        var speed = body.Velocity.Length();
        var share = Math.Clamp(Clock.Delta * _angleLerpSpeed, 0, 1);
        lamp.InnerAngle += (_spotLightRadius.X + speed * _velocityRadiusIncrement.X - lamp.InnerAngle) * share;
        lamp.OuterAngle += (_spotLightRadius.Y + speed * _velocityRadiusIncrement.Y - lamp.OuterAngle) * share;
    }
}
