namespace Blastrix;

/// <summary>Lets the player enter a name. It stays open while the name contains a bad word.</summary>
public class EditPlayerNamePopup : Component
{
    static readonly Wait _warningTime = Wait.Seconds(4);

    [Authored] TextField _nameField;
    /// <summary>Accepts the name.</summary>
    [Authored] Button _closeButton;
    /// <summary>Keeps the old name.</summary>
    [Authored] Button _cancelButton;
    [Authored] SceneObject _hasBadWordWarning;
    Action? _onClosed;
    DS_PlayerDBPersistent _playerDBPersistent = null!;

    public void Show(Action onClosed)
    {
        _onClosed = onClosed;
        sceneObject.SetActive(true);
    }

    protected override void WhenEnabled()
    {
        _playerDBPersistent = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
        _nameField.SetQuietly(_playerDBPersistent.PlayerName.Value ?? "");
        _nameField.Changed += OnTextChanged;
        _nameField.Submitted += OnClose;
        _closeButton.Clicked += OnClose;
        _cancelButton.Clicked += Hide;
        _hasBadWordWarning.SetActive(false);
        _nameField.Focus();
    }

    protected override void WhenDisabled()
    {
        _nameField.Changed -= OnTextChanged;
        _nameField.Submitted -= OnClose;
        _closeButton.Clicked -= OnClose;
        _cancelButton.Clicked -= Hide;
    }

    void OnTextChanged(string text)
    {
        var cleaned = BlastrixPlayerInformation.CleanWhileTyping(text);
        if (cleaned != text) _nameField.SetQuietly(cleaned);
    }

    void OnClose()
    {
        StopAllRoutines();
        if (BadWordFilterService.ContainsBadWord(_nameField.Text))
        {
            StartRoutine(ShowHasBadWordWarning());
            return;
        }
        _playerDBPersistent.PlayerName.Value = BlastrixPlayerInformation.ValidatePlayerName(_nameField.Text);
        Hide();
    }

    IEnumerator ShowHasBadWordWarning()
    {
        _hasBadWordWarning.SetActive(true);
        yield return _warningTime;
        _hasBadWordWarning.SetActive(false);
    }

    void Hide()
    {
        _onClosed?.Invoke();
        sceneObject.SetActive(false);
    }
}
