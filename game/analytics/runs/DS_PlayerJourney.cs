namespace Blastrix;

/// <summary>What happened in one run.</summary>
public class JourneyReleaseState
{
    /// <summary>The index of the attempt.</summary>
    public int Attempt;
    public int CollectedCoin;
    public int CollectedMineCount;
    public Dictionary<string, int> CollectedItems = [];
    public int BombUsageCount;
    public int GainedExp;
    public int PlayerLevel;
    public float MaxDepth;
    /// <summary>How much deeper the unit got than it was at the start.</summary>
    public float DepthChange;
    // In seconds of play since the first launch.
    public double StartPlayTime;
    public double EndPlayTime;
    public int PowerUpgradeLevel;
    public int CountUpgradeLevel;
    public int CargoUpgradeLevel;
    public int SonarUsageCount;
    public int JumpUsageCount;
    public int HookUsageCount;
    public int FlyUsageCount;

    public double PlayTime => EndPlayTime - StartPlayTime;
}

/// <summary>The runs on this computer, one for each attempt. Testers export them with the developer options.</summary>
[LocalSave]
public class DS_PlayerJourney : DataSet<DS_PlayerJourney>, ISaveSnapshot
{
    [Authored] List<JourneyReleaseState> _releaseStates = [];

    public IReadOnlyList<JourneyReleaseState> ReleaseStates => _releaseStates;

    /// <summary>Replaces the record of the same attempt, or adds one.</summary>
    public void AddReleaseState(JourneyReleaseState releaseState)
    {
        var index = _releaseStates.FindLastIndex(other => other.Attempt == releaseState.Attempt);
        if (index >= 0) _releaseStates[index] = releaseState;
        else _releaseStates.Add(releaseState);
    }

    public object TakeSnapshot()
    {
        var snapshot = (DS_PlayerJourney)MemberwiseClone();
        snapshot._releaseStates = [.. _releaseStates];
        return snapshot;
    }

    public void Clear()
    {
        if (_releaseStates.Count == 0) return;
        _releaseStates.Clear();
        SaveData(null);
    }
}

public class MNF_PlayerJourney : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_PlayerJourney> _playerJourney = new();

    public override void OnInstallManifestData(IActor? actor) => _playerJourney.InstallField(actor);
}
