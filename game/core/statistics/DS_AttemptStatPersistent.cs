namespace Blastrix;

/// <summary>The statistics of the last few runs, by attempt index.</summary>
public class DS_AttemptStatPersistent : DS_CloudSaveFileContent
{
    const int MaxAttempts = 6;

    public Dictionary<int, AttemptStatPack> AttemptStat = [];

    /// <summary>Adding an attempt beyond the limit removes the oldest one.</summary>
    public AttemptStatPack GetOrAddStat(int attemptIndex)
    {
        if (AttemptStat.TryGetValue(attemptIndex, out var pack)) return pack;
        if (AttemptStat.Count >= MaxAttempts) AttemptStat.Remove(AttemptStat.Keys.Min());
        return AttemptStat[attemptIndex] = new();
    }
}
