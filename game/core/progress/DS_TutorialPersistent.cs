/*
 * Keeps tutorial progress in sync variables and announces its changes. Where a variable is
 * private, its property passes it to Set together with a lambda that raises the matching event,
 * and Set stores, raises and saves in that order. The public sync variables have no such setter
 * here. A download writes the variables by another path, which OnVariablesFetched covers for the
 * initial stage. Some flags are not stored but derived by comparing stages, so the numeric order
 * of the stages matters. MNF_TutorialGlobal installs this data next to the running tutorials.
 */
namespace Blastrix;

/// <summary>The player's progress in the first tutorials.</summary>
public enum InitialTutorialStage { MoveAndDig = 0, OutOfBomb = 10, Rebase = 20, SellAll = 30, Upgrade = 40, Release = 50, Completed = 60 }

public enum SpecialBombTutorialStage { WaitingRequiredLevel = 0, BuyBomb = 10, UseBomb = 20, Completed = 30 }

/// <summary>
/// The values must keep ascending in the order of play, because PowerUpgradeUnlocked compares with
/// &gt;: 0 counts as locked, 10 and 20 as unlocked.
/// </summary>
public enum PowerUpgradeTutorialStage { WaitingForInGameTutorial = 0, WaitingForMenuTutorial = 10, Completed = 20 }

/// <summary>What the player has already been taught. The property setters save each change at once.</summary>
public class DS_TutorialPersistent : DS_CloudDatabaseSynced
{
    /// <summary>
    /// Change these private variables through their properties. Writing Value directly would skip
    /// both the event and the save that Set performs.
    /// </summary>
    [Authored, CloudSyncedVariable] EnumSyncVar<InitialTutorialStage> _initialTutorialStage = new();
    [Authored, CloudSyncedVariable] EnumSyncVar<SpecialBombTutorialStage> _specialBombStage = new();
    [Authored, CloudSyncedVariable] EnumSyncVar<PowerUpgradeTutorialStage> _powerUpgradeStage = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _cargoUpgradeUnlocked = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _blastrixSelectTutorialCompleted = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _mapSelectTutorialCompleted = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _runeSelectTutorialCompleted = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _outOfFuelTutorialCompleted = new();
    [Authored, CloudSyncedVariable] BoolSyncVar _bombToggleTutorialCompleted = new();

    /// <summary>
    /// These public variables have no property in this class, so changing one does not pass through
    /// Set and gets neither its event nor its save.
    /// </summary>
    [CloudSyncedVariable] public BoolSyncVar IsIAPMarketOpenedShown = new();
    [CloudSyncedVariable] public BoolSyncVar IsMissionOpenedShown = new();
    [CloudSyncedVariable] public BoolSyncVar IsForestDLCMapOpenedShown = new();
    [CloudSyncedVariable] public BoolSyncVar IsMapOpenedShown = new();
    [CloudSyncedVariable] public BoolSyncVar IsLeaderboardOpenedShown = new();
    [CloudSyncedVariable] public BoolSyncVar OpenItemBoxTutorialCompleted = new();
    [CloudSyncedVariable] public BoolSyncVar BombUpgradeTutorialCompleted = new();
    [CloudSyncedVariable] public BoolSyncVar EverSeenMoreCoinsPanel = new();
    [CloudSyncedVariable] public BoolSyncVar SonarMarkerTutorialCompleted = new();
    [CloudSyncedVariable] public BoolSyncVar DigFastUpgradeTutorialCompleted = new();
    [CloudSyncedVariable] public IntSyncVar CardItemBoxKeySpawnCount = new();
    /// <summary>The names of the one-time hints that have been shown.</summary>
    [CloudSyncedVariable] public StringListSyncVar DynamicTutorialsShown = new();

    /// <summary>
    /// This field and the four after it are plain fields without the CloudSyncedVariable attribute.
    /// Assigning them raises no event and starts no save.
    /// </summary>
    public int PowerUpgradeTutorialFirstShownLevelCount = -1;
    /// <summary>The highest Power that the robot has commented on.</summary>
    public float RemarkedPower;
    /// <summary>The Power that triggered the robot's last aside.</summary>
    public float AsidePower;
    public int SonarUsageShowCount;
    public bool VoidAreaTutorialPanelShown;

    /// <summary>Raised with the old and the new stage, also when a download changes it.</summary>
    public event Action<InitialTutorialStage, InitialTutorialStage>? onInitialStageChanged;
    public event Action<SpecialBombTutorialStage, SpecialBombTutorialStage>? onSpecialBombStageChanged;
    public event Action<PowerUpgradeTutorialStage>? onPowerUpgradeStageChanged;
    public event Action<bool>? onCargoUpgradeUnlockedChanged;
    public event Action<bool>? onBlastrixSelectTutorialCompletedChanged;
    public event Action<bool>? onMapSelectTutorialCompletedChanged;
    /// <summary>
    /// Raised with the actor of this data set, then the old and the new value.
    /// </summary>
    public event Action<IActor?, bool, bool>? onRuneSelectTutorialCompletedChanged;
    public event Action<bool>? onOutOfFuelTutorialCompletedChanged;
    public event Action<bool>? onBombToggleTutorialCompletedChanged;

    public override string TableName => "Tutorial";
    public bool PowerUpgradeUnlocked => PowerUpgradeStage > PowerUpgradeTutorialStage.WaitingForInGameTutorial;
    /// <summary>Whether the game starts with a run instead of at the base.</summary>
    public bool ShouldReleaseOnStart => InitialStage <= InitialTutorialStage.Rebase;
    /// <summary>
    /// True from OutOfBomb (10) on. At OutOfBomb and Rebase it therefore holds together with
    /// ShouldReleaseOnStart, which ends after Rebase (20).
    /// </summary>
    public bool FirstBlastrixCollected => InitialStage > InitialTutorialStage.MoveAndDig;

    public InitialTutorialStage InitialStage
    {
        get => _initialTutorialStage.Value;
        // The lambda captures the new value and receives the old one from Set, which has read it
        // before overwriting the variable.
        set => Set(_initialTutorialStage, value, old => onInitialStageChanged?.Invoke(old, value));
    }

    public SpecialBombTutorialStage SpecialBombStage
    {
        get => _specialBombStage.Value;
        set => Set(_specialBombStage, value, old => onSpecialBombStageChanged?.Invoke(old, value));
    }

    public PowerUpgradeTutorialStage PowerUpgradeStage
    {
        get => _powerUpgradeStage.Value;
        // This event carries only the new stage, so the old one is discarded.
        set => Set(_powerUpgradeStage, value, _ => onPowerUpgradeStageChanged?.Invoke(value));
    }

    public bool CargoUpgradeUnlocked
    {
        get => _cargoUpgradeUnlocked.Value;
        set => Set(_cargoUpgradeUnlocked, value, _ => onCargoUpgradeUnlockedChanged?.Invoke(value));
    }

    public bool BlastrixSelectTutorialCompleted
    {
        get => _blastrixSelectTutorialCompleted.Value;
        set => Set(_blastrixSelectTutorialCompleted, value, _ => onBlastrixSelectTutorialCompletedChanged?.Invoke(value));
    }

    public bool MapSelectTutorialCompleted
    {
        get => _mapSelectTutorialCompleted.Value;
        set => Set(_mapSelectTutorialCompleted, value, _ => onMapSelectTutorialCompletedChanged?.Invoke(value));
    }

    public bool RuneSelectTutorialCompleted
    {
        get => _runeSelectTutorialCompleted.Value;
        set => Set(_runeSelectTutorialCompleted, value, old => onRuneSelectTutorialCompletedChanged?.Invoke(Actor, old, value));
    }

    public bool OutOfFuelTutorialCompleted
    {
        get => _outOfFuelTutorialCompleted.Value;
        set => Set(_outOfFuelTutorialCompleted, value, _ => onOutOfFuelTutorialCompletedChanged?.Invoke(value));
    }

    public bool BombToggleTutorialCompleted
    {
        get => _bombToggleTutorialCompleted.Value;
        set => Set(_bombToggleTutorialCompleted, value, _ => onBombToggleTutorialCompletedChanged?.Invoke(value));
    }

    // Downloads bypass the setters. Raise the event here, or a running tutorial would later overwrite the new stage with its own lower one.
    public override void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        // Must be read before the base call, which may replace the stored stage with the
        // downloaded one.
        var old = InitialStage;
        base.OnVariablesFetched(dataBody);
        // Going from MoveAndDig to Upgrade by download raises the event once with (MoveAndDig,
        // Upgrade), and an unchanged stage raises nothing. Only the initial stage is compared, so
        // this method raises no other event.
        if (old != InitialStage) onInitialStageChanged?.Invoke(old, InitialStage);
    }

    /// <summary>
    /// Shared by all property setters. T is the variable's value type, and raiseWithOld hides the
    /// different signatures of the events.
    /// </summary>
    void Set<T>(SyncVar<T> variable, T value, Action<T> raiseWithOld)
    {
        var old = variable.Value;
        // Stored before the event, so a listener that reads the property already sees the new
        // value.
        variable.Value = value;
        // An equal value is still assigned above, but it ends here without an event or a save.
        // Setting true twice thus notifies listeners once.
        if (EqualityComparer<T>.Default.Equals(old, value)) return;
        raiseWithOld(old);
        // Runs after the listeners have returned. If one of them changes another property of this
        // class, that nested Set raises its event and saves before this save is reached.
        SaveIfPersistent();
    }
}

/// <summary>
/// Installs the running tutorials, the saved progress and the old index, in that order and for the
/// same actor, which may be null.
/// </summary>
public class MNF_TutorialGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Tutorial> _tutorialDataset = new();
    [Authored] DSInstaller<DS_TutorialPersistent> _tutorialPersistentDataset = new();
    /// <summary>The tutorial index that older versions saved.</summary>
    [Authored] DSInstaller<IntVar> _tutorialLevelOld = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _tutorialDataset.InstallField(actor);
        _tutorialPersistentDataset.InstallField(actor);
        _tutorialLevelOld.InstallField(actor);
    }
}
