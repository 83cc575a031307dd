/*
 * Plays the tree when the actor's behaviour starts and stops it when that stops. With
 * _beginTreeOnlyIfAlive, health changes also switch it in between.
 */
namespace Blastrix;

/// <summary>Runs an enemy's behaviour tree while its actor runs, optionally only while it has health.</summary>
public class ACM_BehaviorTreeRunner : ActorBehaviour
{
    [Authored] BehaviourTree _tree;
    [Authored] bool _beginTreeOnlyIfAlive;
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var health = _beginTreeOnlyIfAlive ? _healthAttribute.GetDataSet(Actor) : null;
        health?.onCurrentChanged += OnHealthChanged;
        // Also true when health is null, so the tree plays if the option is off.
        if (health is not { Current: <= 0 }) _tree.Play();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _healthAttribute.Data?.onCurrentChanged -= OnHealthChanged;
        _tree.Stop();
    }

    void OnHealthChanged(IActor? actor, float old, float now)
    {
        // Only crossing zero restarts the tree: 0 to 30 plays it, 50 to 30 does nothing.
        if (now <= 0) _tree.Stop();
        else if (old <= 0) _tree.Play();
    }
}
