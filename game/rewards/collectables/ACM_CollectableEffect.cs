namespace Blastrix;

/// <summary>The effects when a collectable is collected: hides its model, shows particles and plays an animation.</summary>
public class ACM_CollectableEffect : ActorBehaviour
{
    /// <summary>The actor's movement transform must then be a child object, or the actor is deactivated too.</summary>
    [Authored] bool _deactivateMovementTransform;
    [Authored] bool _spawnParticle;
    [Authored] SceneObject? _collectParticleBlueprint;
    [Authored] bool _playAnimation;
    [Authored] Animator? _animator;
    ICollectableItem _collectableItem = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _collectableItem = Actor.GetDataSet<ICollectableItem>();
        if (_deactivateMovementTransform) Actor.MovementTransform.sceneObject.SetActive(true);
        _collectableItem.OnCollected += OnCollected;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _collectableItem.OnCollected -= OnCollected;
    }

    void OnCollected(ICollectableItem item)
    {
        if (_deactivateMovementTransform) Actor.MovementTransform.sceneObject.SetActive(false);
        if (_spawnParticle) Objects.Clone(_collectParticleBlueprint!, transform.Position, Quaternion.Identity);
        if (_playAnimation) _animator!.SetTrigger("Collect");
    }
}
