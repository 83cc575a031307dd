/*
 * Mirrors an IRuneSlotDisplay into scene objects: one frame out of locked, empty or a rarity, the
 * selection marks, and at most one of two badges. Start draws the current state once and then
 * subscribes, because the display raises events only for later changes. Data also flows back: the
 * rune goes into the actor's item variable, and the visible frame's button goes to the display.
 */
namespace Blastrix;

/// <summary>Shows a slot's frame, selection and badges. The visible frame contains the slot's button.</summary>
public class ACM_SetRuneSlotDecorations : ActorBehaviour
{
    /// <summary>The frames of a filled slot, by rarity.</summary>
    [Authored] SceneObject[] _itemValueDecotarions = [];
    [Authored] SceneObject[] _pickingDecorations = [];
    [Authored] SceneObject _emptyDecoration;
    [Authored] SceneObject _notification;
    [Authored] SceneObject _upgradeNotification;
    [Authored] SceneObject _lockedDecoration;
    IRuneSlotDisplay _runeSlotDisplay = null!;
    IVar<ItemKeyProvider> _itemKeyProvider = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _itemKeyProvider = Actor.GetDataSet<IVar<ItemKeyProvider>>();
        _runeSlotDisplay = Actor.GetDataSet<IRuneSlotDisplay>();
        ShowFrame(null, _runeSlotDisplay.RuneKey);
        ShowSelection(_runeSlotDisplay.IsSelfSelected);
        ShowBadges(false);
        _runeSlotDisplay.OnRuneKeyChanged += ShowFrame;
        _runeSlotDisplay.OnIsSelectedChanged += ShowSelection;
        _runeSlotDisplay.OnHasNotificationChanged += ShowBadges;
        _runeSlotDisplay.OnHasUpgradeNotificationChanged += ShowBadges;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _runeSlotDisplay.OnRuneKeyChanged -= ShowFrame;
        _runeSlotDisplay.OnIsSelectedChanged -= ShowSelection;
        _runeSlotDisplay.OnHasNotificationChanged -= ShowBadges;
        _runeSlotDisplay.OnHasUpgradeNotificationChanged -= ShowBadges;
    }

    /// <summary>
    /// Lock state has no event of its own, so it is read here and must be set before the start or
    /// the next key change.
    /// </summary>
    void ShowFrame(string? oldKey, string? runeKey)
    {
        var rune = RuneKeys.Find(runeKey);
        _itemKeyProvider.Value = rune!;
        // The lock wins over a held rune. The quality index picks the frame by position, so index
        // 2 needs a third entry in the array.
        var shown = _runeSlotDisplay.IsLocked ? _lockedDecoration
            : rune is null ? _emptyDecoration
            : _itemValueDecotarions[rune.GetDataSet<DS_ItemValue>().GetQualityIndex()];
        foreach (var frame in (SceneObject[])[_lockedDecoration, _emptyDecoration, .. _itemValueDecotarions])
            frame.SetActive(frame == shown);
        // Each frame has its own button, so the display must get the new one whenever the frame
        // changes. A locked slot gets null and does not react to clicks.
        _runeSlotDisplay.SelectButton = _runeSlotDisplay.IsLocked ? null : shown.GetComponent<Button>();
    }

    void ShowSelection(bool isSelected)
    {
        foreach (var decoration in _pickingDecorations) decoration.SetActive(isSelected);
    }

    /// <summary>
    /// The argument is ignored: both badge events end here, and both flags are read again because
    /// the upgrade badge gives way to the other one.
    /// </summary>
    void ShowBadges(bool changedTo)
    {
        _notification.SetActive(_runeSlotDisplay.HasNotification);
        _upgradeNotification.SetActive(_runeSlotDisplay is { HasUpgradeNotification: true, HasNotification: false });
    }
}
