/*
 * Passes trigger events on to the actor's proximity data set. Enter and exit events go through the
 * same collider tag filter and are then resolved to the owning actor. The data set itself rejects
 * its own actor, disallowed actor tags and duplicates.
 */
namespace Norvane;

/// <summary>Fills an actor's proximity data while the state runs.</summary>
public class TarvosProximityDetectionState : MonoStateComponent
{
    [Authored] GenericKey _proximityDataKey;
    TarvosProximityDetectionDataSet _proximityDataSet = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _proximityDataSet = Actor.GetDataSet<TarvosProximityDetectionDataSet>(_proximityDataKey.ID);
        // The data set must have a detector assigned.
        var detector = _proximityDataSet.TriggerDetector!;
        detector.onTriggerEnter += OnTriggerEnter;
        detector.onTriggerExit += OnTriggerExit;
        detector.sceneObject.SetActive(true);
        UntilExit(() =>
        {
            detector.onTriggerEnter -= OnTriggerEnter;
            detector.onTriggerExit -= OnTriggerExit;
        });
    }

    void OnTriggerEnter(Collider3D other)
    {
        if (IsAccepted(other) && other.GetFinalPointedColliderOwner(out var owner, out _)) _proximityDataSet.TryAddDetected(owner);
    }

    void OnTriggerExit(Collider3D other)
    {
        if (IsAccepted(other) && other.GetFinalPointedColliderOwner(out var owner, out _)) _proximityDataSet.TryRemoveDetected(owner);
    }

    /// <summary>
    /// An empty set accepts every collider; otherwise the tag of the collider's own scene object
    /// must be listed.
    /// </summary>
    bool IsAccepted(Collider3D other) => _proximityDataSet.AcceptedTagSet is var accepted
        && (accepted.Count == 0 || accepted.Contains(other.sceneObject.Tag));
}
