namespace Blastrix;

/// <summary>Tells the statistics controllers below it which attempt is being played.</summary>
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
