/*
 * Shortens Clock.FixedStep while at least one requester is in a set and restores the default when
 * the last one is removed, so whoever requests must later release with an equal object.
 */
namespace Blastrix;

/// <summary>Shortens the physics step while something moves too fast for the usual one.</summary>
public class BlastrixPhysicsTimeScale : PersistentSingleton<BlastrixPhysicsTimeScale>
{
    public const float DefaultFixedDeltaTime = 0.02f;
    public const float HighQualityFixedDeltaTime = 0.01667f;

    readonly HashSet<object> _highQualityRequests = [];

    protected override void OnInitialize() => Clock.FixedStep = DefaultFixedDeltaTime;

    public static void RequestHighQualityPhysics(object requester)
    {
        if (instance is not { } scale) return;
        // Tested before the add, so only the first requester changes the step. The set holds a
        // repeated requester once, so a single release undoes all of its requests.
        if (scale._highQualityRequests.Count == 0)
        {
            Clock.FixedStep = HighQualityFixedDeltaTime;
            Log.Info("Setting high quality physics time scale.");
        }
        Log.Info("Requesting high quality physics from: " + requester);
        scale._highQualityRequests.Add(requester);
    }

    public static void ReleaseHighQualityPhysics(object requester)
    {
        // Remove returns false for a requester that is not in the set, so a stray or second
        // release changes nothing.
        if (Present is not { } scale || !scale._highQualityRequests.Remove(requester)) return;
        Log.Info("Releasing high quality physics from: " + requester);
        if (scale._highQualityRequests.Count > 0) return;
        Log.Info("No more high quality physics requests, reverting to default time scale.");
        Clock.FixedStep = DefaultFixedDeltaTime;
    }
}
