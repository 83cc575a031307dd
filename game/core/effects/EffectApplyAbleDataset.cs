namespace Blastrix;

/// <summary>Can refuse an effect before it is accepted: immunity, shields, walls.</summary>
public interface IEffectApplierHandler
{
    /// <summary>Returns false to refuse the effect.</summary>
    bool HandleEffect(IActor effectActor);
}

/// <summary>
/// The active effects of an actor, and the handlers that may refuse new ones. An actor without this data set cannot have effects.
/// </summary>
public class EffectApplyAbleDataset : DataSet
{
    public const int MaxEffectRecordCount = 20;

    public Dictionary<GenericKey, List<IActor>> ActiveEffects { get; } = [];
    /// <summary>Called in this order. States add and remove themselves.</summary>
    public List<IEffectApplierHandler> ActiveHandlers { get; } = [];
    /// <summary>The last effects of the actor, oldest first.</summary>
    public Queue<AppliedEffectRecord> EffectRecord { get; } = [];

    public event Action<IActor>? onEffectAdded;
    public event Action<IActor>? onEffectRemoved;

    /// <summary>Adds a running effect unless a handler refuses it.</summary>
    public bool TryAddEffect(IActor effectActor)
    {
        foreach (var handler in ActiveHandlers.ToArray())
            if (!handler.HandleEffect(effectActor)) return false;
        if (!effectActor.IsRunning) return false;

        var applier = effectActor.GetDataSet<EffectApplierDataset>();
        foreach (var key in applier.EffectGK)
        {
            if (!ActiveEffects.TryGetValue(key, out var list)) ActiveEffects[key] = list = [];
            list.Add(effectActor);
        }
        applier.EffectRecord = AddEffectRecord(effectActor, applier.EffectGK);
        onEffectAdded?.Invoke(effectActor);
        return true;
    }

    /// <summary>Removes an effect that has ended. Does nothing for one that was never added.</summary>
    public void RemoveEffect(IActor effectActor)
    {
        var applier = effectActor.GetDataSet<EffectApplierDataset>();
        if (applier.EffectRecord is not { } record) return;
        foreach (var key in applier.EffectGK)
            if (ActiveEffects.TryGetValue(key, out var list)) list.Remove(effectActor);
        applier.EffectRecord = null;
        RemoveEffectRecord(record);
        onEffectRemoved?.Invoke(effectActor);
    }

    public void RemoveAllEffects()
    {
        foreach (var key in ActiveEffects.Keys.ToArray()) RemoveAllTypeOfEffects(key);
    }

    public void RemoveAllTypeOfEffects(GenericKey key)
    {
        if (!ActiveEffects.TryGetValue(key, out var list)) return;
        // Ending one effect may end others or add new ones, so iterate over a copy.
        var effects = list.ToArray();
        for (var i = effects.Length - 1; i >= 0; i--)
            if (list.Contains(effects[i])) effects[i].StopIfNot();
        if (list.Count == 0) ActiveEffects.Remove(key);
    }

    AppliedEffectRecord AddEffectRecord(IActor effectActor, GenericKey[] keys)
    {
        var record = AppliedEffectRecordPool.Get();
        record.SetActive(effectActor, keys);
        EffectRecord.Enqueue(record);
        return record;
    }

    void RemoveEffectRecord(AppliedEffectRecord record)
    {
        record.SetDeActive();
        while (EffectRecord.Count > MaxEffectRecordCount)
            if (EffectRecord.Dequeue() is { IsActive: false } oldest) AppliedEffectRecordPool.Release(oldest);
    }
}

/// <summary>One use of an effect, with its start and end in game time.</summary>
public class AppliedEffectRecord
{
    public bool IsActive { get; private set; }
    public IActor? EffectActor { get; private set; }
    public GenericKey[] EffectKeys { get; private set; } = [];
    public float AppliedTime { get; private set; }
    public float DeActivatedTime { get; private set; }

    public void SetActive(IActor effectActor, GenericKey[] genericKeys) =>
        (IsActive, EffectActor, EffectKeys, AppliedTime) = (true, effectActor, genericKeys, Clock.Now);

    public void SetDeActive() => (IsActive, EffectActor, DeActivatedTime) = (false, null, Clock.Now);
}

static class AppliedEffectRecordPool
{
    const int MaxPoolSize = 20;
    static readonly Stack<AppliedEffectRecord> _free = [];

    static AppliedEffectRecordPool() => Statics.OnReset(_free.Clear);

    public static AppliedEffectRecord Get() => _free.TryPop(out var record) ? record : new();

    public static void Release(AppliedEffectRecord record)
    {
        if (_free.Count < MaxPoolSize) _free.Push(record);
    }
}

/// <summary>Lets an actor have effects.</summary>
public class EffectApplyAbleManifest : EffectManifest<EffectApplyAbleDataset>;
