/*
 * Drives the base's upgrade label through the shared DS_BlastrixUpgradeLogic. OnEnter subscribes
 * and evaluates at once if the tutorial has reached the upgrade stage; otherwise the label stays
 * off and the stage handler takes over. Changes of items, blockers and abilities then lead to
 * Evaluate, which sets the label's visibility, or straight to ConsiderNotification, which sets its
 * notification. OnExit resets the flags, so each stay at the base starts afresh.
 */
namespace Blastrix;

/// <summary>Decides whether the base shows its upgrade label, and whether the label has a notification.</summary>
public class State_PlayerUpgradeLogicControl : MonoStateComponent
{
    static readonly BlastrixAttributeType[] _soldAttributes =
        [BlastrixAttributeType.Power, BlastrixAttributeType.CountMultiplier, BlastrixAttributeType.Cargo];

    [Authored, Resolved] DSGetter<DS_BlastrixUpgradeLogic> _upgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<DS_PlayerShellSkinLogicPersistent> _shellSkinLogicPersistent = DSGetter<DS_PlayerShellSkinLogicPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_BlastrixAttributes> _attributes = DSGetter<DS_BlastrixAttributes>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored] EventField<IActor> _upgradePanelOpening = new();
    IInventory _inventory = null!;
    DS_PlayerAbilityLogicPersistent _playerAbilityLogicPersistent = null!;
    /// <summary>
    /// Items whose change triggers a new evaluation. It shrinks when the upgrade panel opens and is
    /// filled again by Subscribe.
    /// </summary>
    readonly HashSet<string> _watchedKeys = [];
    /// <summary>
    /// Prevents double registration: entering during the upgrade stage subscribes, and completing
    /// the tutorial in the same stay calls Subscribe again.
    /// </summary>
    bool _isSubscribed;

    /// <summary>Becomes visible only when upgrades are no longer blocked.</summary>
    public bool ShowNotification { get; private set; }

    DS_BlastrixUpgradeLogic Logic => _upgradeLogic.Required;
    DS_TutorialPersistent Tutorial => _tutorialPersistent.Required;
    /// <summary>
    /// The comparison relies on the order of the enum's values, with Completed after Upgrade.
    /// </summary>
    bool IsRequirementMet => Tutorial.InitialStage >= InitialTutorialStage.Upgrade;
    bool IsTutorialCompleted => Tutorial.InitialStage == InitialTutorialStage.Completed;
    static string[] CurrencyKeys => [DS_BlastrixCurrencyProvider.CoinKey.Key, DS_BlastrixCurrencyProvider.UpgradeGearKey.Key];

    bool HasReason => CanBuyAnUpgrade || _shellSkinLogicPersistent.Required.BlastrixSkinNotifications.Count > 0
        || _playerAbilityLogicPersistent.HasNewUnlockedAbilityNotification;

    /// <summary>
    /// CountMultiplier needs no unlocking; Power and Cargo count only once their tutorial flag is
    /// set.
    /// </summary>
    bool CanBuyAnUpgrade => CanBuy(BlastrixAttributeType.CountMultiplier)
        || Tutorial.PowerUpgradeUnlocked && CanBuy(BlastrixAttributeType.Power)
        || Tutorial.CargoUpgradeUnlocked && CanBuy(BlastrixAttributeType.Cargo);

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory = GlobalDataSets.GetDataSet<IInventory>();
        _playerAbilityLogicPersistent = GlobalDataSets.GetDataSet<DS_PlayerAbilityLogicPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsTutorialCompleted) Tutorial.onInitialStageChanged += OnTutorialStageChanged;
        if (IsRequirementMet)
        {
            Subscribe();
            Evaluate();
        }
        else Logic.UpgradeLabelActive = false;
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Removing a handler that was not added has no effect, so this also suits a state entered
        // after the tutorial. The handlers added in Subscribe are removed by its own UntilExit
        // callback.
        Tutorial.onInitialStageChanged -= OnTutorialStageChanged;
        (_isSubscribed, ShowNotification, Logic.UpgradeLabelActive) = (false, false, false);
    }

    void OnTutorialStageChanged(InitialTutorialStage oldStage, InitialTutorialStage stage)
    {
        // For a stage other than Completed, only the label's visibility is updated here.
        Logic.UpgradeLabelActive = IsRequirementMet;
        if (!IsTutorialCompleted) return;
        Tutorial.onInitialStageChanged -= OnTutorialStageChanged;
        Subscribe();
        Evaluate();
    }

    void Subscribe()
    {
        if (_isSubscribed) return;
        _isSubscribed = true;
        // Adds the currencies and the level item of each sold attribute, so both earning coins and
        // buying an upgrade cause an evaluation. It also restores the currency keys that
        // OnUpgradePanelOpening removed during an earlier stay.
        _watchedKeys.UnionWith([.. CurrencyKeys,
            .. _soldAttributes.Select(type => AttributeOf(type).GetDataSet<UpgradeAbleItemDataset>().UpgradeKey)]);
        _inventory.onItemChanged += OnItemChanged;
        Logic.BlockingList.onChange += OnBlockersChanged;
        _playerAbilityLogicPersistent.onHasNewUnlockedAbilityNotificationChanged += OnAbilityNotificationChanged;
        RegisterToEventField(_upgradePanelOpening, OnUpgradePanelOpening);
        UntilExit(() =>
        {
            _inventory.onItemChanged -= OnItemChanged;
            Logic.BlockingList.onChange -= OnBlockersChanged;
            _playerAbilityLogicPersistent.onHasNewUnlockedAbilityNotificationChanged -= OnAbilityNotificationChanged;
        });
    }

    void OnItemChanged(string itemKey, int count)
    {
        // This and the next line come before the filter, so they run for unwatched items too.
        // Spending the last coins therefore clears the notification even after the panel has
        // removed the currencies from the watched keys.
        Logic.CanPayUpgrade = CanBuyAnUpgrade;
        if (!HasReason) Logic.HasUpgradeLabelNotification = false;
        if (!_watchedKeys.Contains(itemKey)) return;
        // Until the tutorial is completed, an item change affects only the notification and leaves
        // the label's visibility alone.
        if (IsTutorialCompleted) Evaluate();
        else ConsiderNotification();
    }

    void OnBlockersChanged(SignalingList<INorvaneObject, INorvaneObject> blockers) => Evaluate();

    void OnAbilityNotificationChanged(bool hasNotification)
    {
        ShowNotification = false;
        ConsiderNotification();
    }

    // The player has seen the offers, so ignore further coins until the next stay at the base.
    void OnUpgradePanelOpening(EventArgs args, IActor panel)
    {
        _watchedKeys.ExceptWith(CurrencyKeys);
        ShowNotification = Logic.HasUpgradeLabelNotification = false;
    }

    void Evaluate()
    {
        // The tutorial for upgrades gives the coins, but after a restart it may do so later than this.
        var isBeingTaught = Tutorial.InitialStage == InitialTutorialStage.Upgrade;
        // A blocker hides the label in every case. Without one, it shows after the tutorial even
        // if nothing is affordable, and in the upgrade stage even without coins; in other stages
        // it needs an affordable upgrade.
        Logic.UpgradeLabelActive = !Logic.UpgradeBlocked && (IsTutorialCompleted || isBeingTaught || CanBuyAnUpgrade);
        ConsiderNotification();
    }

    void ConsiderNotification()
    {
        Logic.CanPayUpgrade = CanBuyAnUpgrade;
        // While upgrades are blocked, the result waits in ShowNotification and the label's own
        // flag is left as it was. When the last blocker goes, OnBlockersChanged comes back here,
        // and the result moves to the label and is cleared from ShowNotification.
        ShowNotification = HasReason;
        if (Logic.UpgradeBlocked) return;
        Logic.HasUpgradeLabelNotification = ShowNotification;
        ShowNotification = false;
    }

    ItemKeyProvider AttributeOf(BlastrixAttributeType type) => _attributes.Required.GetAttribute(type)!;

    /// <summary>
    /// Needs a level that is still to be bought, enough currency in the inventory, and an attribute
    /// that is not endless.
    /// </summary>
    bool CanBuy(BlastrixAttributeType type)
    {
        var upgrades = AttributeOf(type).GetDataSet<UpgradeAbleItemDataset>();
        return !upgrades.IsMaxLevel(_inventory) && upgrades.IsAffordAble(_inventory, 0, 1)
            && !AttributeOf(type).GetDataSet<DS_BlastrixAttribute>().IsEndless;
    }
}
