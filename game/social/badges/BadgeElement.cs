namespace Blastrix;

/// <summary>A badge on its shelf, which is coloured according to the player's progress.</summary>
public class BadgeElement : NewsElement
{
    /// <summary>A locked badge is drawn with faint colours. Otherwise it would look complete shortly before it is earned.</summary>
    public const float ProgressAlpha = 0.7f;

    /// <summary>The coloured badge, on top of the one without colours.</summary>
    [Authored] Image _unlockedImage;
    [Authored] Image[] _icons = [];
    [Authored] Image[] _lockedIcons = [];
    [Authored] Label _title;
    [Authored] Button _selectButton;
    [Authored] SceneObject _selected;
    IBadgesController? _badgesController;
    Action<string>? _onClicked;
    bool _isUnlocked;

    /// <summary>The badge's minimized key.</summary>
    public string BadgeId { get; private set; } = "";

    protected override bool IsNews => _isUnlocked && BadgeId != "" && !Earned.IsBadgeSeen(BadgeId);

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        _selectButton.Clicked += OnClicked;
    }

    protected override void WhenDisabled()
    {
        _selectButton.Clicked -= OnClicked;
        base.WhenDisabled();
    }

    public void Configure(ItemKeyProvider badgeKey, DS_Badge badgeData, bool isUnlocked, Action<string> onClicked)
    {
        _badgesController = GlobalServices.GetService<IBadgesController>();
        (BadgeId, _onClicked) = (badgeKey.MinimizedKey, onClicked);
        _title.Text = badgeData.Title;
        foreach (var icon in _icons) icon.Sprite = badgeData.Icon;
        foreach (var icon in _lockedIcons) icon.Sprite = badgeData.LockedIcon;
        SetUnlocked(isUnlocked);
    }

    public void SetUnlocked(bool isUnlocked)
    {
        _isUnlocked = isUnlocked;
        (_unlockedImage.FillAmount, _unlockedImage.Alpha) = isUnlocked ? (1, 1) : (0, ProgressAlpha);
        RefreshNotificationIndicator();
    }

    /// <summary>Shows the progress of a locked badge, from 0 to 1. During the first tutorial, it is always 0.</summary>
    public void SetProgress(float progress) => _unlockedImage.FillAmount = _badgesController!.CanUnlockBadgesAndTitles() ? progress : 0;

    public void SetSelected(bool isSelected) => _selected.SetActive(isSelected);

    public void OnClicked()
    {
        MarkSeen();
        _onClicked?.Invoke(BadgeId);
    }

    // A locked badge that was seen is not marked as new when it is earned, because there is a separate notice.
    protected override void MarkSeen() => Earned.MarkBadgeSeen(BadgeId);
}
