namespace Blastrix;

/// <summary>Base class for bombs that turn the unit upside down and drill straight down from it.</summary>
public abstract class State_WellDriller : State_SpecialBomb
{
    const float NoseDown = 180, NearEnough = 5, TurnRate = 10;
    const int MaxTurnSteps = 31;

    [Authored] SceneObject _diggerBlueprint;
    /// <summary>Null unless it is digging.</summary>
    TerrainDigger? _activeDigger;

    public float PipeDepth => BombAttributes.Range;
    protected bool IsDigging => _activeDigger is not null;
    /// <summary>The launcher's drilling sound.</summary>
    protected BrixTimelineDataset Timeline => Actor.UserActor!.GetDataSet<BrixTimelineDataset>();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!TakeControl()) return;
        Lease.OnEnd(StopDigging);
        PlayUntilEnd(Timeline);
        StartRoutine(Work());
    }

    protected abstract IEnumerator Work();

    /// <summary>Turns the unit upside down and holds it there.</summary>
    protected IEnumerator TurnNoseDown()
    {
        Lease.ShowTurning();
        UnitBody.Rotation %= 360;
        for (var steps = 0; ; steps++)
        {
            var rotation = UnitBody.Rotation;
            UnitBody.MoveRotation(rotation + (Clock.FixedStep * TurnRate).Clamp01() * MathF.IEEERemainder(NoseDown - rotation, 360));
            if ((NoseDown - rotation) % 360 < NearEnough || steps == MaxTurnSteps) break;
            yield return Wait.Step;
        }
        UnitBody.MoveRotation(NoseDown);
        Lease.HoldBody();
    }

    /// <summary>
    /// Starts the digger, with the camera and a light following it. Its transform stays at the bottom of the shaft afterwards.
    /// </summary>
    protected Transform StartDigging(BlastrixLightRequest light)
    {
        var start = UnitBody.Position.XYZ();
        var digger = _activeDigger = GOPool!.Retrieve(_diggerBlueprint, start, Quaternion.Identity)!.GetComponent<TerrainDigger>()!;
        digger.UserActor = Actor;
        Lease.Follow(digger.transform);
        LightUp(light, digger.transform);
        var depthFactor = ExplodeService.GetRadiusMultiplierAtDepth(start - Vector3.UnitY * PipeDepth / 2);
        digger.StartDigging(start, -Vector2.UnitY, PipeDepth, depthFactor, () => _activeDigger = null);
        return digger.transform;
    }

    protected void StopDigging()
    {
        _activeDigger.OrNull()?.StopDigging();
        _activeDigger = null;
    }

    protected void LightUp(BlastrixLightRequest light, Transform target)
    {
        if (!GlobalServices.TryGetService<IBlastrixLightProvideService>(out var lights)) return;
        light.FollowTarget = target;
        lights.RequestLight(light);
        Lease.OnEnd(() => lights.ReleaseLight(light));
    }
}
