/*
 * Compares an ability's values at its current level with those at the next one and writes them to
 * labels. OnBegin looks up the ability from the item key, registers for changes of its upgrade
 * level and fills the display; each later change runs UpdateDisplay again. That passes the level
 * to SetAttributeFieldDisplays, which finds the field by name and hands both values to
 * SetAttributeFieldDisplay. Subclasses can override SetAttributeFieldDisplays and call ShowField
 * for their own values.
 */
namespace Blastrix;

/// <summary>
/// Shows an ability's cooldown and what the next level changes. Subclasses fill further fields from their own property type.
/// </summary>
public class Actor_AbilityUpgradeDisplay : Actor
{
    [Authored] StateField _runningState = StateField.Optional();
    [Authored] DS_AbilityUpgradeDisplay _display = new();
    IVar<ItemKeyProvider> _itemKey = null!;
    IInventory _inventory = null!;
    UpgradeAbleItemDataset _upgradeAbleItemDataset = null!;
    protected DS_AbilityItem _abilityItem = null!;

    protected DS_AbilityUpgradeDisplay Display => _display;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        // Only the variable is fetched here. Its value is read in OnBegin, so the key can still be
        // set between initializing and beginning.
        _itemKey = this.GetVariable<ItemKeyProvider>();
        SetDataSet(_display);
        _runningState.InitializeIfNeedsInitialize(SOPool);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _abilityItem = _itemKey.Value.GetDataSet<DS_AbilityItem>();
        _upgradeAbleItemDataset = _itemKey.Value.GetDataSet<UpgradeAbleItemDataset>();
        _inventory = DefaultPlayerInventory.Data;
        _inventory.RegisterItemChange(_upgradeAbleItemDataset.UpgradeKey, OnUpgradeLevelChanged);
        // The registration reports later changes only, so the first values must be written here.
        UpdateDisplay();
        _runningState.State.CheckoutEnter(this);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _inventory.UnregisterItemChange(_upgradeAbleItemDataset.UpgradeKey, OnUpgradeLevelChanged);
        _runningState.State.CheckoutIf(this, false);
    }

    void OnUpgradeLevelChanged(string key, int oldLevel, int newLevel) => UpdateDisplay();

    protected virtual void UpdateDisplay() =>
        SetAttributeFieldDisplays(_upgradeAbleItemDataset.GetUpgradeLevel(_inventory), _upgradeAbleItemDataset.IsMaxLevel(_inventory));

    protected virtual void SetAttributeFieldDisplays(int upgradeLevel, bool isMaxLevel)
    {
        if (_abilityItem.GetAbilityBaseProperty(upgradeLevel) is not ActiveAbilityProperty current) return;
        if (!_display.AbilityAttributeFieldDictionary.TryGetValue("Cooldown", out var field)) return;
        // At the highest level there is no next property to read, so the current one serves for
        // both values and the field shows no upgrade.
        var next = isMaxLevel ? current : (ActiveAbilityProperty)_abilityItem.GetAbilityBaseProperty(upgradeLevel + 1);
        SetAttributeFieldDisplay(field, isMaxLevel, current.Cooldown, next.Cooldown);
    }

    /// <summary>Shows one value of the ability's property in the named field, if the display has that field.</summary>
    protected void ShowField<T>(string attributeName, int upgradeLevel, bool isMaxLevel, Func<T, float> valueOf)
        where T : AbilityBaseProperty
    {
        // A display without the field returns before a property is read. Otherwise T must fit the
        // ability's own property type, because the cast in ValueAt throws if it does not.
        if (!_display.AbilityAttributeFieldDictionary.TryGetValue(attributeName, out var field)) return;
        SetAttributeFieldDisplay(field, isMaxLevel, ValueAt(upgradeLevel), ValueAt(upgradeLevel + 1));

        float ValueAt(int level) => valueOf((T)_abilityItem.GetAbilityBaseProperty(level));
    }

    protected virtual void SetAttributeFieldDisplay(AbilityAttributeField field, bool isMaxLevel, float currentValue, float nextValue)
    {
        // A cooldown that goes from 10 to 8 counts as upgrading: the current labels get the text
        // for 10 and the next labels the text for -2. If both levels have nearly the same value,
        // the field looks as it does at the highest level.
        var isUpgrading = !isMaxLevel && !currentValue.IsApproximately(nextValue);
        foreach (var shown in field.UpgradingSceneObjects) shown.SetActive(isUpgrading);
        foreach (var shown in field.NotUpgradingSceneObjects) shown.SetActive(!isUpgrading);
        field.CurrentValueTexts.Write(GetAttributeDisplayText(currentValue));
        if (isUpgrading) field.NextValueTexts.Write(GetAttributeDisplayText(nextValue - currentValue));
    }

    protected virtual string GetAttributeDisplayText(float rawAttribute) => AttributeText.Format(rawAttribute);
}

public class DS_AbilityUpgradeDisplay : DataSet
{
    public AbilityAttributeField[] AbilityAttributeFields = [];

    /// <summary>
    /// Built from the array when the data is initialized, so fields added to the array afterwards
    /// are not found by name.
    /// </summary>
    public Dictionary<string, AbilityAttributeField> AbilityAttributeFieldDictionary { get; private set; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // Two fields with the same name make ToDictionary throw, so names must be unique within
        // one display.
        AbilityAttributeFieldDictionary = AbilityAttributeFields.ToDictionary(field => field.AttributeName);
    }
}

/// <summary>One value of an ability on its display.</summary>
public class AbilityAttributeField
{
    /// <summary>
    /// Must equal the name that the display asks for, such as "Cooldown", or the field is not
    /// filled.
    /// </summary>
    public string AttributeName = "Cooldown";
    /// <summary>Shown if the next level changes the value.</summary>
    public SceneObject[] UpgradingSceneObjects = [];
    public SceneObject[] NotUpgradingSceneObjects = [];
    public Label[] CurrentValueTexts = [];
    /// <summary>Show the change, not the new value.</summary>
    public Label[] NextValueTexts = [];
}
