namespace Blastrix;

/// <summary>Shows how a badge was earned, or the player's progress.</summary>
public class BadgeInfoPanel : Component
{
    const float LockedRaysAlpha = 0.25f;

    [Authored] Label _titleText;
    [Authored] Label _descriptionText;
    [Authored] Label _progressText;
    [Authored] SceneObject _progressRoot;
    [Authored] Image[] _iconImages = [];
    [Authored] Image[] _lockedImages = [];
    /// <summary>The coloured badge, on top of the one without colours.</summary>
    [Authored] Image _unlockedImage;
    /// <summary>Behind the badge, and faint until that is earned.</summary>
    [Authored] Image _rays;
    [Authored] PocketMoneyGift _pocketMoney;

    public void Show(DS_Badge badge, bool isUnlocked, string progressText)
    {
        _titleText.Text = badge.Title;
        _descriptionText.Text = badge.Mission?.GetDescription() ?? "";
        _progressText.Text = progressText;
        _progressRoot.SetActive(!isUnlocked);
        foreach (var icon in _iconImages) icon.Sprite = badge.Icon;
        foreach (var icon in _lockedImages) icon.Sprite = badge.LockedIcon;
        (_unlockedImage.FillAmount, _unlockedImage.Alpha) = isUnlocked ? (1, 1) : (badge.Progress, BadgeElement.ProgressAlpha);
        _rays.Alpha = isUnlocked ? 1 : LockedRaysAlpha;
        _pocketMoney.Show(badge.PocketMoney);
        sceneObject.SetActive(true);
    }
}
