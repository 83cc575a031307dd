namespace Blastrix;

/// <summary>The explosion of a bomb that is alive, for those who wait for it.</summary>
public class DS_BlastrixUsable : DataSet
{
    /// <summary>Called as the bomb asks for its explosion.</summary>
    public Action<ExplosionSignalArgs>? onExploded;
    /// <summary>Called with what the explosion did.</summary>
    public Action<ExplosionCalculatedArgs>? onExplosionCalculated;

    /// <summary>Whoever still shows or counts the explosion stands here; the bomb ends after the last one.</summary>
    public List<object> ComponentsWorkingOnExplosion { get; } = [];
}

/// <summary>Ends a bomb once its work is done and nobody shows or counts its explosion any more.</summary>
public class StopBlastrixUsableItem : Component
{
    /// <summary>The state whose finish is the end of the bomb's work.</summary>
    [Authored] MonoStateComponent _monoStateComponent;
    Actor _actor = null!;
    DS_BlastrixUsable? _usableData;

    protected override void WhenCreated() => _actor = GetComponent<Actor>()!;
    protected override void WhenEnabled() => StartRoutine(StopWhenDone());

    IEnumerator StopWhenDone()
    {
        while (!_actor.IsRunning) yield return null;
        while (!_monoStateComponent.IsFinished) yield return null;
        _usableData ??= _actor.GetDataSet<DS_BlastrixUsable>();
        while (_usableData.ComponentsWorkingOnExplosion.Count > 0) yield return null;
        _actor.CheckoutFinished("StopBlastrixUsableItem");
        _actor.StopIfNot();
    }
}
