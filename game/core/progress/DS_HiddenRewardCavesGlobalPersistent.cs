namespace Blastrix;

/// <summary>The IDs of the hidden caves that the player has uncovered and emptied.</summary>
public class DS_HiddenRewardCavesGlobalPersistent : DS_CloudDatabaseSynced
{
    public StringListSyncVar CollectedHiddenCaves = new();
    public List<string> RevealedHiddenCaves = [];

    public event Action<string>? OnHiddenCaveCollected;
    public event Action<string>? OnHiddenCaveRevealed;

    public override string TableName => "Environment";

    public bool IsHiddenCaveCollected(string caveName) => CollectedHiddenCaves.Contains(caveName);

    public void CollectHiddenCave(string caveName)
    {
        if (IsHiddenCaveCollected(caveName)) return;
        CollectedHiddenCaves.Add(caveName);
        OnHiddenCaveCollected.InvokeSafe(caveName);
        SaveData(null);
    }

    public void RevealHiddenCave(string caveName)
    {
        if (RevealedHiddenCaves.Contains(caveName)) return;
        RevealedHiddenCaves.Add(caveName);
        OnHiddenCaveRevealed.InvokeSafe(caveName);
        SaveData(null);
    }

    // Keyed copies share one cloud document, so each has a field of its own.
    protected override IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() =>
        [(InstallType == DataSetInstallType.Key ? $"{Key}_CollectedHiddenCaves" : "CollectedHiddenCaves", CollectedHiddenCaves)];
}
