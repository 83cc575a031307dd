namespace Blastrix;

/// <summary>Shows a notification in the game for a moment, if the desktop could not show it.</summary>
public class NotificationToast : Component
{
    static readonly Wait _timeToRead = Wait.RealSeconds(6);

    [Authored] SceneObject _look;
    [Authored] Label _title;
    [Authored] Label _body;

    protected override void WhenEnabled() => GameNotificationsManager.NotShown += Show;
    protected override void WhenDisabled() => GameNotificationsManager.NotShown -= Show;

    void Show(GameNotification notification)
    {
        (_title.Text, _body.Text) = (notification.Title, notification.Body);
        _look.SetActive(true);
        StopAllRoutines();
        StartRoutine(HideLater());
    }

    IEnumerator HideLater()
    {
        yield return _timeToRead;
        _look.SetActive(false);
    }
}
