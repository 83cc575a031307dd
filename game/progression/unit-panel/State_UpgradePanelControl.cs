namespace Blastrix;

/// <summary>Runs the unit panel's attribute page: the unlocked main attributes, and side attributes that have a bonus.</summary>
public class State_UpgradePanelControl : MonoStateComponent
{
    static readonly BlastrixAttributeType[] _sideAttributes =
        [BlastrixAttributeType.MoveSpeed, BlastrixAttributeType.HealthPoint, BlastrixAttributeType.Earning];

    [Authored, Resolved] DSGetter<DS_UpgradePanel> _upgradePanel = new();
    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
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
        ShowLocked();
        ShowSideAttributes();
        var attributes = Attributes;
        attributes.OnModificationTargetsChanged += ShowSideAttributes;
        UntilExit(() => attributes.OnModificationTargetsChanged -= ShowSideAttributes);
    }

    protected override void OnExit()
    {
        foreach (var attribute in _activeMainAttributes.Concat(Panel.SideAttributes)) Actor.StopTransientUsedActor(attribute);
    }

    // An unlocked attribute gets the first free slot.
    void Take(Actor attribute, bool isUnlocked)
    {
        attribute.sceneObject.SetActive(isUnlocked);
        if (!isUnlocked) return;
        MoveToSlot(attribute.transform, _activeMainAttributes.Count);
        attribute.transform.SetAsLastSibling();
        _activeMainAttributes.Add(attribute);
    }

    void MoveToSlot(Transform card, int index)
    {
        var slot = Panel.MainAttributeActorPositions[index];
        ((RectTransform)card).AnchoredPosition = new(slot.X, slot.Y);
    }

    // The remaining slots show how to unlock the others.
    void ShowLocked()
    {
        var slot = _activeMainAttributes.Count;
        Show(_lockedPower, _tutorialPersistent.Required.PowerUpgradeUnlocked);
        Show(_lockedCargo, _tutorialPersistent.Required.CargoUpgradeUnlocked);

        void Show(SceneObject? card, bool isUnlocked)
        {
            card?.SetActive(!isUnlocked);
            if (card is not null && !isUnlocked) MoveToSlot(card.transform, slot++);
        }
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
