/*
 * Turns light requests into spot lights and tracks each active request in one of two lists: static
 * for lights that stay put, dynamic for those that follow a target. One routine moves the dynamic
 * lights each frame and another releases expired requests; both end when they have nothing left to
 * do and are started again by RequestLight. A released request leaves its list at once, while its
 * light may live on in the fading list until it has dimmed.
 */
namespace Blastrix;

/// <summary>
/// Creates a level's spot lights, keeps them on their targets, and removes them when they are released or their time is up.
/// </summary>
public class GMS_BlastrixLightProvider : GameModeMonoService<IBlastrixLightProvideService>, IBlastrixLightProvideService
{
    const float DurationCheckInterval = 0.1f;

    public SceneObject LightBlueprint;
    public LayerMask ForeGroundCullingMask;
    public LayerMask BackGroundCullingMask;
    readonly List<Light> _fadingLights = [];
    Routine? _followRoutine, _durationRoutine;

    public List<BlastrixLightRequest> StaticLightRequests { get; } = [];
    public List<BlastrixLightRequest> DynamicLightRequests { get; } = [];

    protected override IBlastrixLightProvideService Service => this;
    protected override GameModeEventType ServiceStart => GameModeEventType.GameModePrepare;

    public override void OnServiceBegin() { }

    public override void OnServiceStop()
    {
        // Stops the fades as well, which is why the lights in the fading list have to be removed
        // by hand below.
        StopAllRoutines();
        foreach (var request in StaticLightRequests.Concat(DynamicLightRequests)) Remove(request.LightInstance);
        _fadingLights.ForEach(Remove);
        StaticLightRequests.Clear();
        DynamicLightRequests.Clear();
        _fadingLights.Clear();
    }

    public void RequestLight(BlastrixLightRequest request)
    {
        // Otherwise the earlier light could never be switched off.
        ReleaseLight(request);
        var target = request.FollowTarget.OrNull();
        // A followed light overwrites the requester's InitialPosition; a fixed one uses it as
        // given.
        if (target is not null) request.InitialPosition = target.Position + request.Offset;

        var light = Objects.Clone(LightBlueprint).GetComponent<Light>()!;
        (light.transform.Position, light.transform.Rotation) = (request.InitialPosition, Quaternion.Identity);
        (light.Color, light.Intensity, light.Range) = (request.Color, request.Intensity, request.Range);
        (light.InnerAngle, light.OuterAngle) = (request.InnerOuterSpotAngle.X, request.InnerOuterSpotAngle.Y);
        light.Layers = request.EffectedLayer == LightEffectedLayerType.BackGround ? ForeGroundCullingMask | BackGroundCullingMask
            : ForeGroundCullingMask;
        (request.LightInstance, request.ActivatedTime) = (light, Clock.Now);

        (target is null ? StaticLightRequests : DynamicLightRequests).Add(request);
        // Starts the routine if there is none yet or the last one has ended; a running one picks
        // up the new request by itself.
        if (target is not null && _followRoutine is not { IsEnded: false }) _followRoutine = StartRoutine(UpdateLightPositions());
        if (_durationRoutine is not { IsEnded: false }) _durationRoutine = StartRoutine(UpdateLightDurations());
    }

    public void ReleaseLight(BlastrixLightRequest request)
    {
        // Being in a list is what makes a request active, so a second release stops here.
        if (!StaticLightRequests.Remove(request) && !DynamicLightRequests.Remove(request)) return;
        if (request.LightInstance.IsAlive() && request.FadeOutDuration > 0)
            StartRoutine(FadeOutLight(request.LightInstance, request.FadeOutDuration));
        else Remove(request.LightInstance);
        // Detaches the light from the request, which can then be used again while the old light is
        // still fading.
        request.LightInstance = null;
    }

    public void ReleaseLight(string requestID)
    {
        if (StaticLightRequests.Concat(DynamicLightRequests).FirstOrDefault(request => request.RequestID == requestID) is { } found)
            ReleaseLight(found);
    }

    IEnumerator UpdateLightPositions()
    {
        while (DynamicLightRequests.Count > 0)
        {
            for (var i = 0; i < DynamicLightRequests.Count; i++)
            {
                var request = DynamicLightRequests[i];
                if (request.LightInstance.IsAlive() && request.FollowTarget.IsAlive())
                {
                    request.LightInstance.transform.Position = request.FollowTarget.Position + request.Offset;
                    continue;
                }
                // Steps the index back because the next request moves into the freed place: after
                // removing index 1, the former index 2 is now at 1.
                DynamicLightRequests.RemoveAt(i--);
                // When only the target is gone, the light stays where it was last and is handled
                // as a fixed one, so release and expiry still work.
                if (request.LightInstance.IsAlive()) StaticLightRequests.Add(request);
            }
            yield return null;
        }
    }

    IEnumerator UpdateLightDurations()
    {
        var interval = Wait.Seconds(DurationCheckInterval);
        while (StaticLightRequests.Count + DynamicLightRequests.Count > 0)
        {
            // Expiry is noticed only at these checks, so a light can outlast its duration by about
            // a tenth of a second.
            yield return interval;
            ReleaseExpired(DynamicLightRequests);
            ReleaseExpired(StaticLightRequests);
        }
    }

    void ReleaseExpired(List<BlastrixLightRequest> requests)
    {
        // Runs backwards because ReleaseLight removes the request from this same list.
        for (var i = requests.Count - 1; i >= 0; i--)
            if (!requests[i].InfiniteDuration && Clock.Now - requests[i].ActivatedTime > requests[i].Duration) ReleaseLight(requests[i]);
    }

    IEnumerator FadeOutLight(Light light, float duration)
    {
        // The request no longer refers to this light, so this list is how OnServiceStop finds it.
        _fadingLights.Add(light);
        // Kept as the base for each step, since the loop overwrites the light's own intensity.
        var intensity = light.Intensity;
        for (var timer = new Timer(duration); !timer.IsFinished;)
        {
            timer.Tick();
            light.Intensity = intensity * timer.InversePercentage;
            yield return null;
        }
        _fadingLights.Remove(light);
        Remove(light);
    }

    static void Remove(Light? light)
    {
        if (light.IsAlive()) Objects.Destroy(light.sceneObject);
    }
}
