namespace Blastrix;

/// <summary>A title in the list, which the player can select if they have enough badges.</summary>
public class TitleElement : NewsElement
{
    [Authored] Image[] _icons = [];
    [Authored] Label[] _titles = [], _conditionTexts = [];
    [Authored] string _conditionFormat = "Collect {0} badges";
    [Authored] SceneObject _selected, _locked, _unlocked;
    [Authored] Button _selectButton;
    Action<int>? _onClicked;
    bool _isUnlocked;

    public int Index { get; private set; }

    protected override bool IsNews => _isUnlocked && !Earned.IsTitleSeen(Index);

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

    public void Configure(PlayerTitle titleData, int index, bool isUnlocked, bool isSelected, Action<int> onClicked)
    {
        (Index, _onClicked) = (index, onClicked);
        _titles.Write(titleData.Title);
        _conditionTexts.Write(string.Format(_conditionFormat, titleData.BadgeCondition));
        foreach (var icon in _icons) icon.Sprite = titleData.Icon;
        SetSelected(isSelected);
        SetUnlocked(isUnlocked);
    }

    public void SetUnlocked(bool isUnlocked)
    {
        _isUnlocked = isUnlocked;
        _locked.SetActive(!isUnlocked);
        _unlocked.SetActive(isUnlocked);
        _selectButton.IsInteractable = isUnlocked;
        _selectButton.Key = isUnlocked ? Key.Digit0 + Index : Key.None;
        RefreshNotificationIndicator();
    }

    public void SetSelected(bool isSelected) => _selected.SetActive(isSelected);

    protected override void MarkSeen() => Earned.MarkTitleSeen(Index);

    void OnClicked()
    {
        if (!_isUnlocked) return;
        MarkSeen();
        _onClicked?.Invoke(Index);
    }
}
