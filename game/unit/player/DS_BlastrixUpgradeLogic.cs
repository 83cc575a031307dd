namespace Blastrix;

/// <summary>Whether the unit can be upgraded at the moment, and which upgrades are highlighted.</summary>
public class DS_BlastrixUpgradeLogic : RemoteReadyDataSet
{
    /// <summary>The share of players who have reached a Power level. Only a server knows it.</summary>
    [RemoteConfigVariable(nameof(PowerUpgradeReachedPlayerPercantageCurve))]
    public AnimationCurve PowerUpgradeReachedPlayerPercantageCurve = new();
    bool _upgradeLabelActive;
    bool _hasUpgradeLabelNotification;
    bool _canPayUpgrade;

    public event Action<bool>? onUpgradeLabelActiveChanged;
    public event Action<bool>? onHasUpgradeLabelNotificationChanged;
    public event Action<bool>? onCanPayUpgradeChanged;

    public SignalingList<ItemKeyProvider, ItemKeyProvider> UpgradeNotificationAttributeList { get; } = new() { IsUnique = true };
    public SignalingList<INorvaneObject, INorvaneObject> BlockingList { get; } = new() { IsUnique = true };
    public bool UpgradeBlocked => BlockingList.Count > 0;

    public bool UpgradeLabelActive
    {
        get => _upgradeLabelActive;
        set => Change(ref _upgradeLabelActive, value, onUpgradeLabelActiveChanged);
    }

    public bool HasUpgradeLabelNotification
    {
        get => _hasUpgradeLabelNotification;
        set => Change(ref _hasUpgradeLabelNotification, value, onHasUpgradeLabelNotificationChanged);
    }

    /// <summary>Whether the player could buy an upgrade at the moment.</summary>
    public bool CanPayUpgrade { get => _canPayUpgrade; set => Change(ref _canPayUpgrade, value, onCanPayUpgradeChanged); }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        UpgradeNotificationAttributeList.InitializeIfNot();
        BlockingList.InitializeIfNot();
    }

    protected override IRemoteDataFetchOperator GetFetchOperator() => new SimpleRemoteConfigFetchOperator();
}

public class MNF_BlastrixUpgradeLogic : MBDataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixUpgradeLogic> _upgradeLogic = new();

    public override void OnInstallManifestData(IActor? actor) => _upgradeLogic.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_upgradeLogic];
}
