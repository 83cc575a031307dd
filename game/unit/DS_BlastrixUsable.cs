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
