/*
 * Connects a rune card with the panel service of the actor that uses it, and shows single bonuses
 * of a rune. The card reads its rune on entering, so the item variable must be set before that.
 * Clicks go to the panel, and the badge follows the panel's selected slot until the state exits.
 */
namespace Blastrix;

/// <summary>
/// A rune's card in the list. A click puts the rune into the selected slot, and a badge shows if it is better than the rune there.
/// </summary>
public class State_RuneSelectableDisplay : ItemKeyOwnerBaseState
{
    [Authored, Resolved]
    DSGetter<IRunePanelControlService> _runePanelController = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] Button[] _buttons = [];
    [Authored] SceneObject _notification;
    [Authored] Transform _iconSpawnPoint;
    readonly RuneIcon _icon = new();

    IRunePanelControlService Panel => _runePanelController.Required;
    ItemKeyProvider Rune => _itemKeyDataset.Value;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _buttons)
        {
            button.Clicked += OnClicked;
            UntilExit(() => button.Clicked -= OnClicked);
        }
        _icon.Show(Rune, _iconSpawnPoint);
        UntilExit(_icon.Clear);
        ShowBadge(Panel.SelectingSlotIndex);
        Panel.OnSelectingSlotIndexChanged += ShowBadge;
        UntilExit(() => Panel.OnSelectingSlotIndexChanged -= ShowBadge);
    }

    /// <summary>
    /// Only the first button gets the key, so the array needs at least one entry.
    /// </summary>
    public void ShowKey(Key key) => _buttons[0].Key = key;

    /// <summary>
    /// The panel ignores the choice while no slot is selected.
    /// </summary>
    void OnClicked() => Panel.RuneDisplaySelected(Rune);

    /// <summary>
    /// No badge for -1 or an empty slot, as RuneAt then gives null. Only rarity is compared here,
    /// whereas the slots' own upgrade badges also rank by SecondaryValue: a rune of equal rarity
    /// with a higher value gets no badge on its card.
    /// </summary>
    void ShowBadge(int slotIndex) => _notification.SetActive(
        Panel.RuneAt(slotIndex) is { } held && RuneKeys.AreOneLine(Rune, held, ignoredAtEnd: 1) && RarityOf(Rune) > RarityOf(held));

    static ItemValueType RarityOf(ItemKeyProvider rune) => rune.GetDataSet<DS_ItemValue>().ItemValueType;
}

/// <summary>Shows one of the bonuses of its actor's rune.</summary>
public class ACM_RuneAttributeDisplay : ActorBehaviour
{
    [Authored] DSVarGetter<ItemKeyProvider> _itemKey = new();
    [Authored] AttributeModificationDisplay _modificationDisplay;
    /// <summary>
    /// Counted from 0; past the last bonus, the display is left as it is.
    /// </summary>
    [Authored] int _modificationIndex;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var targets = _itemKey.Get(Actor)!.Value.GetDataSet<DS_RuneItem>().AttributeTargets;
        if (targets.ElementAtOrDefault(_modificationIndex) is { } target)
            _modificationDisplay.SetDisplay(target.TargetAttribute, target.Addition);
    }
}
