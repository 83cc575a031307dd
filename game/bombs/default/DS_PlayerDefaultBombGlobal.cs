namespace Blastrix;

/// <summary>All default bombs of the game.</summary>
public class DS_PlayerDefaultBombGlobal : DataSet
{
    /// <summary>Their providers, in display order.</summary>
    public ItemRepresentationList DefaultBombs;
    /// <summary>The provider that every player owns.</summary>
    public ItemKeyProvider InitialDefaultBomb;
}

/// <summary>The selected provider, and the remaining free runs of those that the player does not own.</summary>
public class DS_PlayerDefaultBombGlobalPersistent : DataSet
{
    /// <summary>The key of the chosen provider.</summary>
    public string SelectedDefaultBomb = "";
    /// <summary>By minimized provider key.</summary>
    public Dictionary<string, DefaultBombUsageData> UsageData = [];
}

/// <summary>The remaining free runs of a provider.</summary>
public class DefaultBombUsageData
{
    public int RemainingUsage;
    /// <summary>The day of the month on which the free runs were last refilled; 0 if never.</summary>
    public int LastRefreshedDate;
    /// <summary>The month of that day, counted from the year 0. Needed because the day alone repeats every month.</summary>
    public int LastRefreshedMonth;
    /// <summary>True if the player owns the provider.</summary>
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
        if (string.IsNullOrEmpty(saved.SelectedDefaultBomb))
            saved.SelectedDefaultBomb = _playerDefaultBombGlobal.DataSet!.InitialDefaultBomb.Key;
    }
}
