namespace Blastrix;

/// <summary>All players that the game knows: the user and the generated opponents.</summary>
public class DS_PlayerDB : DataSet<DS_PlayerDB>, IChecked
{
    /// <summary>The skins that can be used as avatars.</summary>
    public ItemRepresentationList AvatarBlastrixRepList;
    /// <summary>A text with one opponent name per line.</summary>
    public string NamesFilePath = "";
    public int GeneratedFakePlayerCount = 100;
    string[]? _fakeNames;

    public Dictionary<string, BlastrixPlayerInformation> PlayerIDDictionary { get; } = [];
    /// <summary>The skins by avatar index.</summary>
    public List<ItemKeyProvider> AvailableAvatarBlastrixItems { get; } = [];

    public string[] FakeNames => _fakeNames ??=
        Assets.Find<TextAsset>(NamesFilePath)!.Text.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        AvailableAvatarBlastrixItems.AddRange(AvatarBlastrixRepList.KeyDictionary.Values);
    }

    IEnumerable<string> IChecked.Faults()
    {
        if (Assets.Find<TextAsset>(NamesFilePath) is null) yield return $"There is no text {NamesFilePath}.";
    }
}

/// <summary>The generated opponents, in the order in which they were created.</summary>
public class DS_FakePlayerDBPersistent : DataSet<DS_FakePlayerDBPersistent>
{
    public List<BlastrixPlayerInformation> FakePlayerSampleCache = [];
}

public class MNF_PlayerDB : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerDB> _playerDB = new();
    [Authored] DSInstaller<DS_FakePlayerDBPersistent> _fakePlayerDBPersistent = new();
    [Authored] DSInstaller<DS_PlayerDBPersistent> _playerDBPersistent = new();
    [Authored] DSInstaller<DS_Leaderboard> _leaderboard = new();
    [Authored] DSInstaller<DS_LeaderboardPersistent> _leaderboardPersistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _playerDB.InstallField(actor);
        _fakePlayerDBPersistent.InstallField(actor);
        _playerDBPersistent.InstallField(actor);
        _leaderboard.InstallField(actor);
        _leaderboardPersistent.InstallField(actor);
    }
}
