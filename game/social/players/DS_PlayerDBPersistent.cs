using Engine;

namespace Blastrix;

/// <summary>
/// The player's own profile. Other players read the synced variables, while the game shows the record. A change of one updates the other.
/// </summary>
public class DS_PlayerDBPersistent : DS_CloudDatabaseSynced
{
    /// <summary>The ID of the player in the player database.</summary>
    const string OwnID = "Player";

    [CloudSyncedVariable] public StringSyncVar PlayerName = new();
    /// <summary>The operating system at the first start.</summary>
    [CloudSyncedVariable] public StringSyncVar Platform = new();
    /// <summary>The two-letter region at the first start; empty if unknown.</summary>
    [CloudSyncedVariable] public StringSyncVar CountryCode = new();
    [CloudSyncedVariable] public IntSyncVar PlayerAvatarBlastrixIndex = new();
    [CloudSyncedVariable] public StringSyncVar FirstLaunchAppVersion = new();
    [CloudSyncedVariable] public StringSyncVar LastLaunchAppVersion = new();
    [CloudSyncedVariable] public StringSyncVar SelectedBadgeId = new();
    /// <summary>The player's address for replies, if it was entered in a bug report.</summary>
    [CloudSyncedVariable] public StringSyncVar EMail = new();
    [CloudSyncedVariable] public IntSyncVar SelectedTitleIndex = new();
    [CloudSyncedVariable] public IntSyncVar CurrentTitleIndex = new();
    /// <summary>Whether the player has chosen a name. Otherwise, it is generated.</summary>
    [CloudSyncedVariable] public BoolSyncVar IsPlayerNameSet = new();

    public BlastrixPlayerInformation PlayerInformation = new();

    public override string TableName => "Common";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        PlayerInformation ??= new();
        PlayerInformation.ID = OwnID;
        // Only changes by the player may count as newer than the cloud.
        foreach (var fact in (StringSyncVar[])[Platform, CountryCode, FirstLaunchAppVersion, LastLaunchAppVersion])
            fact.DoNotDeclareDataUpdatedOnDirty = true;
        SetOnce(Platform, PlatformName());
        SetOnce(CountryCode, Device.Facts.Region);
        SetOnce(FirstLaunchAppVersion, Device.Facts.ApplicationVersion);
        LastLaunchAppVersion.Value = Device.Facts.ApplicationVersion;
        SetOnce(SelectedBadgeId, PlayerInformation.SelectedBadgeId);
        if (string.IsNullOrEmpty(PlayerName.Value))
        {
            PlayerName.Value = "Player_" + Chance.Cosmetic.Next(1000, 999999);
            IsPlayerNameSet.Value = false;
        }
        CopyToRecord();
        Bind();
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Unbind();
    }

    static void SetOnce(StringSyncVar variable, string value)
    {
        if (string.IsNullOrEmpty(variable.Value)) variable.Value = value;
    }

    static string PlatformName() =>
        OperatingSystem.IsWindows() ? "Windows" : OperatingSystem.IsMacOS() ? "macOS" : OperatingSystem.IsLinux() ? "Linux" : "Other";

    // A download changes the variables without raising an event for each.
    void OnFetched(Dictionary<string, object?> fetched) => CopyToRecord();

    void CopyToRecord()
    {
        PlayerInformation.Name = PlayerName.Value ?? "";
        PlayerInformation.AvatarBlastrixIndex = PlayerAvatarBlastrixIndex.Value;
        PlayerInformation.SelectedBadgeId = SelectedBadgeId.Value ?? "";
        PlayerInformation.SelectedTitleIndex = SelectedTitleIndex.Value;
        PlayerInformation.CurrentTitleIndex = CurrentTitleIndex.Value;
    }

    void Bind()
    {
        onVariablesFetched += OnFetched;
        PlayerName.onValueChanged += TakeName;
        PlayerAvatarBlastrixIndex.onValueChanged += TakeAvatar;
        SelectedBadgeId.onValueChanged += TakeBadge;
        SelectedTitleIndex.onValueChanged += TakeSelectedTitle;
        CurrentTitleIndex.onValueChanged += TakeCurrentTitle;
        PlayerInformation.onNameChanged += SendName;
        PlayerInformation.onAvatarBlastrixIndexChanged += SendAvatar;
        PlayerInformation.onSelectedBadgeIdChanged += SendBadge;
        PlayerInformation.onSelectedTitleIndexChanged += SendSelectedTitle;
        PlayerInformation.onCurrentTitleIndexChanged += SendCurrentTitle;
    }

    void Unbind()
    {
        onVariablesFetched -= OnFetched;
        PlayerName.onValueChanged -= TakeName;
        PlayerAvatarBlastrixIndex.onValueChanged -= TakeAvatar;
        SelectedBadgeId.onValueChanged -= TakeBadge;
        SelectedTitleIndex.onValueChanged -= TakeSelectedTitle;
        CurrentTitleIndex.onValueChanged -= TakeCurrentTitle;
        PlayerInformation.onNameChanged -= SendName;
        PlayerInformation.onAvatarBlastrixIndexChanged -= SendAvatar;
        PlayerInformation.onSelectedBadgeIdChanged -= SendBadge;
        PlayerInformation.onSelectedTitleIndexChanged -= SendSelectedTitle;
        PlayerInformation.onCurrentTitleIndexChanged -= SendCurrentTitle;
    }

    // Copy the variables to the record.
    void TakeName(string? old, string? name)
    {
        IsPlayerNameSet.Value = true;
        PlayerInformation.Name = name ?? "";
    }

    void TakeAvatar(int old, int index) => PlayerInformation.AvatarBlastrixIndex = index;
    void TakeBadge(string? old, string? badge) => PlayerInformation.SelectedBadgeId = badge ?? "";
    void TakeSelectedTitle(int old, int index) => PlayerInformation.SelectedTitleIndex = index;
    void TakeCurrentTitle(int old, int index) => PlayerInformation.CurrentTitleIndex = index;

    // Copy the record to the variables. Equal values raise no events, so there is no infinite loop. The record contains the validated name,
    // which must not replace the original one.
    void SendName(string old, string name)
    {
        if (BlastrixPlayerInformation.ValidatePlayerName(PlayerName.Value) != name) PlayerName.Value = name;
    }

    void SendAvatar(int old, int index) => PlayerAvatarBlastrixIndex.Value = index;
    void SendBadge(string old, string badge) => SelectedBadgeId.Value = badge;
    void SendSelectedTitle(int old, int index) => SelectedTitleIndex.Value = index;
    void SendCurrentTitle(int old, int index) => CurrentTitleIndex.Value = index;
}
