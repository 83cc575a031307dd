namespace Blastrix;

/// <summary>Runs the unit panel's attribute page: the unlocked main attributes, and side attributes that have a bonus.</summary>
public class State_UpgradePanelControl : MonoStateComponent
{
    static readonly BlastrixAttributeType[] _sideAttributes =
        [BlastrixAttributeType.MoveSpeed, BlastrixAttributeType.HealthPoint, BlastrixAttributeType.Earning];

    [Authored, Resolved] DSGetter<DS_UpgradePanel> _upgradePanel = new();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    /// <summary>Shown in place of the cards, with how to unlock them.</summary>
    [Authored] SceneObject? _lockedPower, _lockedCargo;
    readonly List<Actor> _activeMainAttributes = [];

    DS_UpgradePanel Panel => _upgradePanel.Required;
    static IGlobalAttributeProvideService Attributes => GlobalServices.GetService<IGlobalAttributeProvideService>();

    protected override void OnEnter()
    {
        _activeMainAttributes.Clear();
        Take(Panel.AttributeActor_Power, _tutorialPersistent.Required.PowerUpgradeUnlocked);
        Take(Panel.AttributeActor_BombCount, true);
        Take(Panel.AttributeActor_Cargo, _tutorialPersistent.Required.CargoUpgradeUnlocked);
        foreach (var attribute in _activeMainAttributes) Actor.StartTransientUsedActor(attribute);
        _lockedPower?.SetActive(!_tutorialPersistent.Required.PowerUpgradeUnlocked);
        _lockedCargo?.SetActive(!_tutorialPersistent.Required.CargoUpgradeUnlocked);
        ShowSideAttributes();
        var attributes = Attributes;
        attributes.OnModificationTargetsChanged += ShowSideAttributes;
        UntilExit(() => attributes.OnModificationTargetsChanged -= ShowSideAttributes);
    }

    protected override void OnExit()
    {
        foreach (var attribute in _activeMainAttributes.Concat(Panel.SideAttributes)) Actor.StopTransientUsedActor(attribute);
    }

    // An unlocked attribute gets the first free slot, relative to its own anchor.
    void Take(Actor attribute, bool isUnlocked)
    {
        attribute.sceneObject.SetActive(isUnlocked);
        if (!isUnlocked) return;
        var slot = Panel.MainAttributeActorPositions[_activeMainAttributes.Count];
        ((RectTransform)attribute.transform).AnchoredPosition = new(slot.X, slot.Y);
        attribute.transform.SetAsLastSibling();
        _activeMainAttributes.Add(attribute);
    }

    void ShowSideAttributes()
    {
        var isAnyModified = _sideAttributes.Any(type => Attributes.GetAttributeStatus(type).Modifiers.Count > 0);
        Panel.SideAttributesContainer.SetActive(isAnyModified);
        foreach (var attribute in Panel.SideAttributes)
            if (isAnyModified) Actor.StartTransientUsedActor(attribute);
            else Actor.StopTransientUsedActor(attribute);
    }
}

public class DS_UpgradePanel : DataSet
{
    public Actor AttributeActor_BombCount;
    public Actor AttributeActor_Power;
    public Actor AttributeActor_Cargo;
    public Actor[] SideAttributes = [];
    public SceneObject SideAttributesContainer;

    /// <summary>The positions of the three slots, taken from Power, bomb count and Cargo in the blueprint.</summary>
    public Vector3[] MainAttributeActorPositions { get; private set; } = [];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        MainAttributeActorPositions = [PositionOf(AttributeActor_Power), PositionOf(AttributeActor_BombCount),
            PositionOf(AttributeActor_Cargo)];
    }

    static Vector3 PositionOf(Actor attribute) => new(((RectTransform)attribute.transform).AnchoredPosition, 0);
}

public class MNF_UpgradePanel : TemplateSingleDataManifest<DS_UpgradePanel>;
