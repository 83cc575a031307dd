namespace Blastrix;

/// <summary>How far the player has come in the first lessons.</summary>
public enum InitialTutorialStage { MoveAndDig = 0, OutOfBomb = 10, Rebase = 20, SellAll = 30, Upgrade = 40, Release = 50, Completed = 60 }

/// <summary>What the player has been taught already.</summary>
public class DS_TutorialPersistent : DS_CloudDatabaseSynced
{
    [Authored, CloudSyncedVariable] EnumSyncVar<InitialTutorialStage> _initialTutorialStage = new();

    /// <summary>The old stage, the new one.</summary>
    public event Action<InitialTutorialStage, InitialTutorialStage>? onInitialStageChanged;

    public override string TableName => "Tutorial";

    public InitialTutorialStage InitialStage
    {
        get => _initialTutorialStage.Value;
        set
        {
            var old = InitialStage;
            _initialTutorialStage.Value = value;
            if (old == value) return;
            onInitialStageChanged?.Invoke(old, value);
            SaveData(null);
        }
    }
}

public class MNF_TutorialGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TutorialPersistent> _tutorialPersistentDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _tutorialPersistentDataset.InstallField(actor);
}
