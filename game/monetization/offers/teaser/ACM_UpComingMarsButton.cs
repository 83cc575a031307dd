/*
 * Requests one slot from the container at start and moves the button's container into it. If the
 * notification is inactive or no slot is granted, the container is hidden and parked under this
 * object, the same state as after a revocation. Stopping gives the slot back, and a click prepares
 * and opens the popup panel.
 */
namespace Blastrix;

/// <summary>Shows the button of the next world in a slot of the menu, if the player has reached the required level.</summary>
public class ACM_UpComingMarsButton : ActorBehaviour
{
    [Authored] Button _button;
    [Authored] GenericKey _marsPopupPanelKey;
    [Authored] RectTransform _container;
    [Authored] UISlotContainer _slotContainer;
    UISlotRequester _slotRequester = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        // Must exist before UpdateDisplay, which passes it to the slot container.
        _slotRequester = new(0, OnSlotAssigned, OnSlotAssigned, OnSlotRevoked);
        UpdateDisplay();
        _button.Clicked += OnButtonClicked;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _button.Clicked -= OnButtonClicked;
        _slotContainer.ReleaseSlot(_slotRequester);
    }

    void UpdateDisplay()
    {
        // The inactive case short-circuits, so no slot is requested for a hidden button.
        if (!DS_UpComingMarsGlobal.GlobalSingle.IsNotificationActive || !_slotContainer.RequestSlot(_slotRequester, out _)) OnSlotRevoked();
    }

    void OnSlotAssigned(RectTransform slot)
    {
        _container.SetParent(slot, false);
        _container.sceneObject.SetActive(true);
        RectUtility.ResetRectTransformOffsets(_container);
    }

    void OnSlotRevoked()
    {
        _container.sceneObject.SetActive(false);
        _container.SetParent(transform, false);
    }

    void OnButtonClicked() =>
        GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_marsPopupPanelKey, null, null, alsoOpen: true);
}
