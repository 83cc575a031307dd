/*
 * Links an object's buried state to its detection by the sonar. An object that is not buried
 * counts as detected from the start and needs no listeners. A buried one answers each radar event
 * with a particle until it is detected; then it is unburied, shown and reported through
 * _detectedSync with its ID.
 */
namespace Blastrix;

/// <summary>Makes a buried object react to the sonar, and reveals it when it is detected.</summary>
public class State_TerrainSpawnedRadar : MonoStateComponent
{
    const float PopSeconds = 0.35f;

    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] EventField<IsBuriedSyncArgs> _detectedSync = new();
    [Authored] EventField _radarEvent = new();
    [Authored] bool _doScaleAnimationOnDetected;

    DS_TerrainSpawned Spawned => _terrainSpawned.Required;
    DS_RadarDetectable Detectable => _radarDetectable.Required;
    Transform Look => Spawned.StableSceneObject.transform;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Assigned before the handler is added, so that this reset is not itself taken for a
        // detection.
        Detectable.IsDetected = !Spawned.IsBuried;
        if (Detectable.IsDetected)
        {
            // Restores the full size in case an earlier pop was cut short.
            if (_doScaleAnimationOnDetected) Look.LocalScale = Vector3.One;
            return;
        }
        RegisterToEventField(_radarEvent, OnPing);
        Detectable.onIsDetectedChanged += OnDetectedChanged;
        UntilExit(() => Detectable.onIsDetectedChanged -= OnDetectedChanged);
    }

    void OnPing(EventArgs args) => Detectable.PlayParticle(GOPool!);

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        if (!isDetected) return;
        Detectable.PlayParticle(GOPool!);
        // Both listeners go at the first detection, so the object is revealed once and stops
        // answering pings.
        UnRegisterFromEventField(_radarEvent, OnPing);
        Detectable.onIsDetectedChanged -= OnDetectedChanged;
        Spawned.IsBuried = false;
        Spawned.StableSceneObject.SetActive(true);
        if (_doScaleAnimationOnDetected)
        {
            // Starts with X and Y at 0 and Z at 1, then grows to full size, with OutBack
            // overshooting slightly before it settles.
            Look.LocalScale = Vector3.UnitZ;
            Look.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
        }
        _detectedSync.Raise(Actor, new(Spawned.ID, false));
    }
}
