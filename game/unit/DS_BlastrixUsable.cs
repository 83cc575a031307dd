namespace Blastrix;

/// <summary>The events of an active bomb's explosion.</summary>
public class DS_BlastrixUsable : DataSet
{
    /// <summary>Called when the bomb requests its explosion.</summary>
    public Action<ExplosionSignalArgs>? onExploded;
    /// <summary>Called with the result of the explosion.</summary>
    public Action<ExplosionCalculatedArgs>? onExplosionCalculated;

    /// <summary>Components that still process or show the explosion. The bomb ends when this list is empty.</summary>
    public List<object> ComponentsWorkingOnExplosion { get; } = [];
}

/// <summary>Ends a bomb when its work is done and no component still processes or shows its explosion.</summary>
public class StopBlastrixUsableItem : Component
{
    /// <summary>The bomb's work is done when this state has finished.</summary>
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
