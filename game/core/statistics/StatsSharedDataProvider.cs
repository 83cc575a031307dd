namespace Blastrix;

/// <summary>Provides the current attempt's index to the statistics controllers below it.</summary>
public class StatsSharedDataProvider : AmbrelApplicationBehaviour
{
    IProgressionDataSet _progressionDataSet = null!;

    public int PersistentAttemptCount => _progressionDataSet.CurrentLevelIndex;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        _progressionDataSet = GlobalDataSets.GetDataSet<IProgressionDataSet>();
    }
}
