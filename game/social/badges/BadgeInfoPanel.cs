namespace Blastrix;

/// <summary>Tells what earned a badge, or how far the player is.</summary>
public class BadgeInfoPanel : Component
{
    [Authored] Label _titleText;
    [Authored] Label _descriptionText;
    [Authored] Label _progressText;
    /// <summary>Hidden where there is only one step to take.</summary>
    [Authored] SceneObject _progressRoot;
    [Authored] Image[] _iconImages = [];
    [Authored] Image[] _lockedImages = [];
    /// <summary>The badge in colour, over the one without.</summary>
    [Authored] Image _unlockedImage;
    [Authored] PocketMoneyGift _pocketMoney;

    public void Show(DS_Badge badge, bool isUnlocked, string progressText)
    {
        _titleText.Text = badge.Title;
        _descriptionText.Text = badge.Mission?.GetDescription() ?? "";
        _progressText.Text = progressText;
        _progressRoot.SetActive(!isUnlocked && badge.Mission?.GetTargetProgress() > 1);
        foreach (var icon in _iconImages) icon.Sprite = badge.Icon;
        foreach (var icon in _lockedImages) icon.Sprite = badge.LockedIcon;
        SetProgress(isUnlocked ? 1 : badge.Progress);
        _pocketMoney.Show(badge.PocketMoney);
        sceneObject.SetActive(true);
    }

    public void SetProgress(float progressAmount) => _unlockedImage.FillAmount = progressAmount;
}
