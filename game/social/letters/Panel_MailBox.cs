namespace Blastrix;

/// <summary>
/// Lists the player's letters, and opens one at a time. The unread ones are first, beginning with those from a host or the leaderboards.
/// </summary>
public class Panel_MailBox : QAToggleableActor
{
    [Authored] SceneObject _mailboxContentContainer;
    [Authored] Transform _mailboxContentParent;
    [Authored] MailMessageWindow _mailMessageWindow;
    [Authored] MailMessageFoldedDisplay _mailMessageBlueprint;
    [Authored] ScrollList _scroll;
    readonly List<MailMessageFoldedDisplay> _mailMessages = [];

    protected override void OnOpening()
    {
        Clear();
        foreach (var message in GlobalServices.GetService<IMailBoxService>().Messages
            .OrderBy(message => (message.IsRead, message.OwnLetter is not null)))
        {
            var folded = Objects.Clone(_mailMessageBlueprint.sceneObject, _mailboxContentParent).GetComponent<MailMessageFoldedDisplay>()!;
            _mailMessages.Add(folded);
            folded.Configure(message, Open, _mailMessages.Count <= 9 ? Key.Digit0 + _mailMessages.Count : Key.None);
        }
        _scroll.VerticalPosition = 1;
        ShowList(true);
    }

    protected override void OnClosed() => Clear();

    protected override void OnStop()
    {
        Clear();
        base.OnStop();
    }

    void Open(MailMessage message)
    {
        ShowList(false);
        _mailMessageWindow.Configure(message, () => ShowList(true));
    }

    void ShowList(bool isShown)
    {
        _mailboxContentContainer.SetActive(isShown);
        _mailMessageWindow.sceneObject.SetActive(!isShown);
        var next = _mailMessages.Find(letter => letter.IsUnread) ?? _mailMessages.FirstOrDefault();
        foreach (var letter in _mailMessages) letter.TakeEnter(letter == next);
    }

    void Clear()
    {
        foreach (var folded in _mailMessages) Objects.Destroy(folded.sceneObject);
        _mailMessages.Clear();
    }
}

/// <summary>A letter in the list that has not been opened.</summary>
public class MailMessageFoldedDisplay : Component
{
    [Authored] Button _button;
    [Authored] Label[] _titleTexts = [];
    [Authored] SceneObject[] _messageReadSceneObjects = [];
    [Authored] SceneObject[] _messageUnReadSceneObjects = [];
    [Authored] SceneObject[] _messageHasRewardSceneObjects = [];
    Action<MailMessage>? _onClick;
    MailMessage? _mailMessage;

    public bool IsUnread => _mailMessage is { IsRead: false };

    protected override void WhenEnabled()
    {
        _button.Clicked += OnClick;
        Show();
    }

    protected override void WhenDisabled() => _button.Clicked -= OnClick;

    public void Configure(MailMessage message, Action<MailMessage> onClick, Key key)
    {
        (_mailMessage, _onClick, _button.Key) = (message, onClick, key);
        _titleTexts.Write(message.Title);
        Show();
    }

    public void TakeEnter(bool takes) => _button.OtherKey = takes ? Key.Enter : Key.None;

    void Show()
    {
        if (_mailMessage is not { } message) return;
        foreach (var shown in _messageReadSceneObjects) shown.SetActive(message.IsRead);
        foreach (var shown in _messageUnReadSceneObjects) shown.SetActive(!message.IsRead);
        foreach (var shown in _messageHasRewardSceneObjects) shown.SetActive(message.HasRewards);
    }

    void OnClick() => _onClick?.Invoke(_mailMessage!);
}
