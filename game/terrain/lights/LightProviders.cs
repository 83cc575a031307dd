/*
 * Ties a light request to a lifetime: that of an actor's behaviour in one class, that of an
 * enabled component in the other. Both look up the light service at each end and do nothing if
 * there is none.
 */
namespace Blastrix;

/// <summary>Requests a light while its actor runs.</summary>
public class ACM_LightProvider : ActorBehaviour
{
    public BlastrixLightRequest Request = new();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        // Gives the light an ID by which it can also be released; an ID that is already set is
        // kept.
        if (string.IsNullOrEmpty(Request.RequestID)) Request.RequestID = Actor.ActorID;
        if (GlobalServices.TryGetService(out IBlastrixLightProvideService? lights)) lights.RequestLight(Request);
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (GlobalServices.TryGetService(out IBlastrixLightProvideService? lights)) lights.ReleaseLight(Request);
    }
}

/// <summary>Requests a light while it is enabled.</summary>
public class Mono_LightProvider : Component
{
    public BlastrixLightRequest Request = new();

    protected override void WhenEnabled()
    {
        if (GlobalServices.TryGetService(out IBlastrixLightProvideService? lights)) lights.RequestLight(Request);
    }

    protected override void WhenDisabled()
    {
        // Releasing a request that is no longer active, for example one that has expired, does
        // nothing.
        if (GlobalServices.TryGetService(out IBlastrixLightProvideService? lights)) lights.ReleaseLight(Request);
    }
}
