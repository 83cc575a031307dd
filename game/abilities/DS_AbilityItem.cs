namespace Blastrix;

/// <summary>The item data of an ability. Its upgrade level is its own count in the player's inventory.</summary>
public class DS_AbilityItem : DataSet
{
    static readonly AbilityBaseProperty _noProperty = new();

    public LoadableReferenceHandlerSceneObject DisplayBlueprint = new();
    /// <summary>If true, panels hide the ability while it is locked.</summary>
    public bool VisibleOnlyIfUnlocked;
    /// <summary>The actor that runs on the unit during a run; null if the ability needs none.</summary>
    public SceneObject? UsableBlueprint;
    /// <summary>True for an ability that the player triggers. Passive ones have no cooldown.</summary>
    public bool IsActiveAbility = true;
    /// <summary>If set, an ability that is added during a run starts only for the skins in <see cref="ActivatedBlastrixs"/>.</summary>
    public bool ActiveOnlyIfBlastrixIsBeingUsed;
    public List<ItemKeyProvider> ActivatedBlastrixs = [];
    public string Description = "";
    /// <summary>The ability's bonus to an attribute, by upgrade level.</summary>
    public AttributeModificationTarget[] AttributeTargets = [];

    public virtual AbilityBaseProperty GetAbilityBaseProperty(int upgradeLevel) => _noProperty;

    public virtual AttributeModificationTarget? GetAttributeProperty(int upgradeLevel) =>
        AttributeTargets.Length == 0 ? null : AttributeTargets[Math.Clamp(upgradeLevel, 0, AttributeTargets.Length - 1)];
}

/// <summary>
/// Ability data with one property object for each upgrade level. It can also be looked up as a plain <see cref="DS_AbilityItem"/>.
/// </summary>
public class DS_AbilityItem<T> : DS_AbilityItem where T : AbilityBaseProperty
{
    public List<T> AbilityProperties = [];

    public override AbilityBaseProperty GetAbilityBaseProperty(int upgradeLevel) =>
        AbilityProperties[Math.Clamp(upgradeLevel, 0, AbilityProperties.Count - 1)];

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<DS_AbilityItem>(context);
    }
}

/// <summary>The base class of an ability's values at one upgrade level.</summary>
public class AbilityBaseProperty;

public class ActiveAbilityProperty : AbilityBaseProperty
{
    public float Cooldown = 15;
}

/// <summary>An ability as an item. Each kind of ability derives its own, with its property type.</summary>
public class SOContext_AbilityItemBase<T> : ItemKeyProviderDataSetContext where T : AbilityBaseProperty
{
    public DSInstaller<StringVar> ItemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_AbilityItem<T>> SkillItem = new();
    public DSInstaller<DS_LockedItem> LockedItem = new();
    public DSInstaller<UpgradeAbleItemDataset> UpgradeAbleItem = new();

    public override IDataSetInstaller[] GetInstallers() => [ItemName, IconGetter, SkillItem, LockedItem, UpgradeAbleItem];
}
