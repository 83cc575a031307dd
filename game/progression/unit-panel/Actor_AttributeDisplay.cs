namespace Blastrix;

/// <summary>
/// Shows an attribute's value including all bonuses, and what the next upgrade adds. The value counts up after a purchase.
/// </summary>
public class Actor_AttributeDisplay : Actor
{
    const float CountUpSeconds = 0.25f;

    [Authored] DSGetter<DS_NumericAttributeItem> _attributeItem = new();
    [Authored] DSGetter<IInventory> _inventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] DSGetter<DS_BlastrixUpgradeLogic> _upgradeLogic = DSGetter<DS_BlastrixUpgradeLogic>.SingleGlobal();
    [Authored] EventField<UpgradeKeyGetter> _showAttributeDetails = new();
    [Authored] DS_AttributeItemDisplay _upgradeDisplay = new();
    [Authored] Button _detailsButton;
    ItemKeyProvider _attributeKey = null!;
    UpgradeAbleItemDataset _upgradableItemDataset = null!;
    IGlobalAttributeProvideService _attributes = null!;
    BlastrixAttributeStatus _attributeStatus;
    Routine? _animateOldTextsRoutine;
    float _oldDisplayedValue;
    string[] _costKeys = [];

    IInventory Inventory => _inventory.Required;
    int Level => _upgradableItemDataset.GetUpgradeLevel(Inventory);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _inventory.GetDataSet(this);
        _upgradeLogic.GetDataSet(this);
        SetDataSet(_upgradeDisplay);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _attributeKey = _upgradeDisplay.UpgradeKey.GetDataSet(null)!;
        _attributeItem.GetDataSet(_attributeKey.GetDefaultKeeperItemContext());
        _upgradableItemDataset = _attributeKey.GetDataSet<UpgradeAbleItemDataset>();
        _attributes = GlobalServices.GetService<IGlobalAttributeProvideService>();
        SetDisplay(animate: false);

        _costKeys = _upgradableItemDataset.IsMaxLevel(Inventory) ? [] : [.. _upgradableItemDataset.GetUpgradeCostPacksOfGivenAlternative(0)
            .Where(pack => pack.UpgradeCost(Level, 1) != 0).Select(pack => pack.RequiredItemKey.Key)];
        Inventory.RegisterItemChange(_attributeKey.Key, UpgradeLevelChanged);
        foreach (var key in _costKeys) Inventory.RegisterItemChange(key, OnUpgradeNeedItemChange);
        _attributes.OnModificationTargetsChanged += OnBonusesChanged;
        _detailsButton.Clicked += OnDetailsButton;
    }

    protected override void OnStop()
    {
        base.OnStop();
        Inventory.UnregisterItemChange(_attributeKey.Key, UpgradeLevelChanged);
        foreach (var key in _costKeys) Inventory.UnregisterItemChange(key, OnUpgradeNeedItemChange);
        _attributes.OnModificationTargetsChanged -= OnBonusesChanged;
        _detailsButton.Clicked -= OnDetailsButton;
        this.StopRoutineIfNotNull(ref _animateOldTextsRoutine);
    }

    public virtual string GetAttributeDisplayText(float rawAttribute) => AttributeText.Format(rawAttribute);

    public virtual string GetAttributeUpgradeAmountText(int upgradeLevel) =>
        AttributeText.WithOneDecimal(Rounded(ValueAt(upgradeLevel + 1)) - Rounded(ValueAt(upgradeLevel)));

    protected float ValueAt(int upgradeLevel) => _attributeItem.Required.GetAttributeValue(upgradeLevel);

    float Rounded(float value) => _upgradeDisplay.RoundValues ? value.RoundToInt(_upgradeDisplay.RoundedValue) : value;

    void UpgradeLevelChanged(string key, int oldLevel, int newLevel) => SetDisplay(animate: true);
    void OnUpgradeNeedItemChange(string key, int oldCount, int newCount) => ShowNextUpgrade();
    void OnDetailsButton() => _showAttributeDetails.Raise(this, _upgradeDisplay.UpgradeKey);

    // A new skin's bonus is only added when the lift has changed the skin, and by then the player may already be looking at this value.
    void OnBonusesChanged()
    {
        this.StopRoutineIfNotNull(ref _animateOldTextsRoutine);
        SetDisplay(animate: false);
    }

    void SetDisplay(bool animate)
    {
        _attributeStatus = _attributes.GetAttributeStatus(_upgradeDisplay.UpgradeKey, Level);
        _detailsButton.IsInteractable = _attributeStatus.Modifiers.Count > 0;
        var value = Rounded(_attributeStatus.FinalValue);
        if (animate) this.StartCleanRoutine(CountUp(value), ref _animateOldTextsRoutine);
        else ShowValue(value);
        ShowNextUpgrade();
    }

    IEnumerator CountUp(float newValue)
    {
        foreach (var text in _upgradeDisplay.CurrentValueTexts)
        {
            Tweens.Kill(text.transform);
            text.transform.LocalScale = Vector3.One;
            text.transform.PunchScale(new(0.2f), 0.15f, vibrato: 3);
        }
        var oldValue = _oldDisplayedValue;
        for (var elapsed = 0f; elapsed < CountUpSeconds; elapsed += Clock.Delta)
        {
            ShowValue(float.Lerp(oldValue, newValue, elapsed / CountUpSeconds));
            yield return Wait.Frame;
        }
        ShowValue(newValue);
    }

    void ShowValue(float value)
    {
        _oldDisplayedValue = value;
        _upgradeDisplay.CurrentValueTexts.Write(GetAttributeDisplayText(value));
    }

    void ShowNextUpgrade()
    {
        var isMaxLevel = _upgradableItemDataset.IsMaxLevel(Inventory);
        if (!isMaxLevel) _upgradeDisplay.UpgradeValueTexts.Write("+" + GetAttributeUpgradeAmountText(Level));
        _upgradeDisplay.NotMaxLevelSceneObject?.SetActive(!isMaxLevel);
        _upgradeDisplay.MaxLevelSceneObject?.SetActive(isMaxLevel);

        // A notification is only shown once.
        var wasNotified = _upgradeLogic.Required.UpgradeNotificationAttributeList.Remove(_attributeKey);
        _upgradeDisplay.NotificationSceneObject?.SetActive(wasNotified && !isMaxLevel);
    }
}

/// <summary>Shows the bomb count multiplier as the number of bombs of the selected default bomb that a run starts with.</summary>
public class Actor_AttributeDisplay_Count : Actor_AttributeDisplay
{
    static int BombCount =>
        GlobalServices.GetService<IPlayerDefaultBombService>().SelectedDefaultBombProvider!
            .GetDataSet<DS_DefaultBombProvider>().DefaultBombCount;

    public override string GetAttributeDisplayText(float rawAttribute) => $"{(BombCount * rawAttribute).RoundToInt()}";

    public override string GetAttributeUpgradeAmountText(int upgradeLevel) =>
        $"{(ValueAt(upgradeLevel + 1) * BombCount - ValueAt(upgradeLevel) * BombCount).RoundToInt()}";
}

public class DS_AttributeItemDisplay : DataSet
{
    /// <summary>Set by <see cref="State_BlastrixUpgradeDisplay"/> for the displays of an upgrade card.</summary>
    [MayBeOmitted] public UpgradeKeyGetter UpgradeKey;
    public SceneObject? NotMaxLevelSceneObject;
    public SceneObject? MaxLevelSceneObject;
    public SceneObject? NotificationSceneObject;
    public bool RoundValues;
    /// <summary>The step that values are rounded to.</summary>
    public int RoundedValue = 1;
    public Label[] CurrentValueTexts = [];
    public Label[] UpgradeValueTexts = [];
}
