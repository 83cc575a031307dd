namespace Blastrix;

/// <summary>The default bombs that the game offers.</summary>
public class DS_PlayerDefaultBombGlobal : DataSet
{
    /// <summary>Their providers, in the order in which the player is shown them.</summary>
    public ItemRepresentationList DefaultBombs;
    /// <summary>The provider that everyone owns.</summary>
    public ItemKeyProvider InitialDefaultBomb;
}

/// <summary>Which provider the player chose, and how often those that are only lent can still be used.</summary>
public class DS_PlayerDefaultBombGlobalPersistent : DataSet
{
    /// <summary>The key of the chosen provider.</summary>
    public string SelectedDefaultBomb = "";
    /// <summary>By the short names of the providers.</summary>
    public Dictionary<string, DefaultBombUsageData> UsageData = [];
}

/// <summary>What is left of a provider's free runs.</summary>
public class DefaultBombUsageData
{
    public int RemainingUsage;
    /// <summary>The day of the month on which the free runs were last refilled; 0 is never.</summary>
    public int LastRefreshedDate;
    /// <summary>The month of that day, counted from the year 0: the day alone comes round again.</summary>
    public int LastRefreshedMonth;
    /// <summary>The player owns the provider.</summary>
    public bool IsInfiniteUsage;
}

public class MNF_PlayerDefaultBombGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerDefaultBombGlobal> _playerDefaultBombGlobal = new();
    [Authored] DSInstaller<DS_PlayerDefaultBombGlobalPersistent> _playerDefaultBombGlobalPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playerDefaultBombGlobal.InstallField(actor);
        _playerDefaultBombGlobalPersistent.InstallField(actor);
        var saved = _playerDefaultBombGlobalPersistent.DataSet!;
        if (string.IsNullOrEmpty(saved.SelectedDefaultBomb)) saved.SelectedDefaultBomb = _playerDefaultBombGlobal.DataSet!.InitialDefaultBomb.Key;
    }
}
