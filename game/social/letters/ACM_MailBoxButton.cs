namespace Blastrix;

/// <summary>
/// Shows the mailbox's button at a shared position of the base if there is an unread letter. Its mark disappears when the button is
/// clicked.
/// </summary>
public class ACM_MailBoxButton : ActorBehaviour
{
    const int Priority = 1;

    [Authored] Button _button;
    [Authored] GenericKey _mailBoxPanelKey;
    [Authored] RectTransform _container;
    [Authored] SceneObject _notificationSceneObject;
    [Authored] UISlotContainer _slotContainer;
    IMailBoxService _mailBoxService = null!;
    UISlotRequester? _slotRequester;

    protected override void OnActorBegin()
    {
        base.OnActorBegin();
        _mailBoxService = GlobalServices.GetService<IMailBoxService>();
        _slotRequester = new(Priority, ShowIn, ShowIn, Hide);
        _notificationSceneObject.SetActive(true);
        UpdateButton();
        _button.Clicked += OnClick;
        _mailBoxService.OnMessagesUpdated += UpdateButton;
    }

    protected override void OnActorStop()
    {
        base.OnActorStop();
        _button.Clicked -= OnClick;
        _mailBoxService.OnMessagesUpdated -= UpdateButton;
        _slotContainer.ReleaseSlot(_slotRequester);
        _slotRequester = null;
    }

    void UpdateButton()
    {
        if (_mailBoxService.GetUnreadMessages().Count > 0)
        {
            if (!_slotContainer.RequestSlot(_slotRequester, out _)) Hide();
            return;
        }
        Hide();
        _slotContainer.ReleaseSlot(_slotRequester);
    }

    void ShowIn(RectTransform slot)
    {
        _container.SetParent(slot, false);
        _container.sceneObject.SetActive(true);
        _container.AnchoredPosition = default;
    }

    void Hide()
    {
        _container.sceneObject.SetActive(false);
        _container.SetParent(transform, false);
    }

    void OnClick()
    {
        GlobalServices.GetService<IGameStateDependentPanelProvideService>().PreparePanel(_mailBoxPanelKey, null, null, alsoOpen: true);
        _notificationSceneObject.SetActive(false);
    }
}
