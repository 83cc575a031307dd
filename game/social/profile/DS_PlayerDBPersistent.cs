namespace Blastrix;

/// <summary>Who the player is, on all of his computers.</summary>
public class DS_PlayerDBPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringSyncVar PlayerName = new();
    /// <summary>Whether the player has a name that is not made up by the game.</summary>
    [CloudSyncedVariable] public BoolSyncVar IsPlayerNameSet = new();

    public override string TableName => "Common";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (string.IsNullOrEmpty(PlayerName.Value))
        {
            PlayerName.Value = "Player_" + Chance.Cosmetic.Next(1000, 999999);
            IsPlayerNameSet.Value = false;
        }
        PlayerName.onValueChanged += OnPlayerNameChanged;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        PlayerName.onValueChanged -= OnPlayerNameChanged;
    }

    void OnPlayerNameChanged(string? old, string? name) => IsPlayerNameSet.Value = true;
}

public class MNF_PlayerDB : MBDataSetManifest
{
    [Authored] DSInstaller<DS_PlayerDBPersistent> _playerDBPersistent = new();

    public override void OnInstallManifestData(IActor? actor) => _playerDBPersistent.InstallField(actor);
}
