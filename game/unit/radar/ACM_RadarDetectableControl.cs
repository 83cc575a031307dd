/*
 * Ties an actor's place in a global group, and the visibility of an optional object, to the
 * `IsDetected` flag of its data set. Starting applies the current flag once, and each later change
 * event applies it again. A ping only plays a particle and leaves the flag alone. Stopping takes
 * back the subscriptions and the group entry.
 */
namespace Blastrix;

/// <summary>
/// Keeps an undetected actor in the group that the sonar searches, reacts to pings, and shows the object when it is detected.
/// </summary>
public class ACM_RadarDetectableControl : ActorBehaviour
{
    const float PopSeconds = 0.25f;

    [Authored] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] EventField _radarParticleEvent = new();
    [Authored] SceneObject? _activatedSceneObject;
    /// <summary>The global group of undetected actors.</summary>
    [Authored] GenericKey _detectableTag;

    DS_RadarDetectable? _detectable;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _detectable = _radarDetectable.GetDataSet(Actor)!;
        // Applied before subscribing, so an actor that is already detected shows its object
        // without the particle and the pop.
        Apply(_detectable.IsDetected);
        _radarParticleEvent.Register(Actor, OnPing);
        _detectable.onIsDetectedChanged += OnDetectedChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (_detectable is null) return;
        _detectable.onIsDetectedChanged -= OnDetectedChanged;
        _radarParticleEvent.Unregister(Actor, OnPing);
        // A detected actor has already left the group in `Apply`.
        if (!_detectable.IsDetected) ActorUtility.RemoveFromGroup(_detectableTag.ID, Actor);
    }

    void OnPing(EventArgs args)
    {
        if (!_detectable!.IsDetected) _detectable.PlayParticle(Actor.GOPool!);
    }

    void OnDetectedChanged(IActor? actor, bool old, bool isDetected)
    {
        Apply(isDetected);
        if (!isDetected) return;
        _detectable!.PlayParticle(Actor.GOPool!);
        if (_activatedSceneObject is null) return;
        // Growth starts at zero and ends at scale 1 after 0.25 seconds; `OutBack` overshoots 1
        // briefly before it settles.
        _activatedSceneObject.transform.LocalScale = Vector3.Zero;
        _activatedSceneObject.transform.ScaleTo(1, PopSeconds).Eased(Ease.OutBack);
    }

    void Apply(bool isDetected)
    {
        _activatedSceneObject?.SetActive(isDetected);
        if (isDetected) ActorUtility.RemoveFromGroup(_detectableTag.ID, Actor);
        else ActorUtility.AddToGroup(_detectableTag.ID, Actor);
    }
}
