namespace Blastrix;

/// <summary>The card of a level in the level-up panel. Its button collects the rewards of all uncollected levels.</summary>
public class LevelUpDisplay : Component
{
    /// <summary>Visible for a level without an unlocked item.</summary>
    [Authored] SceneObject _singleRewardContainer;
    /// <summary>Visible for a level that also unlocks an item.</summary>
    [Authored] SceneObject _doubleRewardContainer;
    [Authored] Mono_ItemIcon _unlockedBombIcon;
    [Authored] RewardBoxDetailsContainer[] _rewardBoxes = [];
    [Authored] SceneObject? _noRewards;
    [Authored] Label[] _levelTexts = [];
    [Authored] SceneObject[] _collectedSceneObjects = [];
    [Authored] SceneObject[] _collectableSceneObjects = [];
    [Authored] SceneObject[] _levelNotReachedSceneObjects = [];
    [Authored] Button _collectButton;
    [Authored] Progressor _fillProgress;
    IPlayerExpService? _expService;
    DS_PlayerExpGlobalPersistent? _playerExpGlobalPersistent;

    public int Level { get; private set; }
    public bool IsUnlocked => ExpService.PlayerLevel >= Level;
    public bool IsCollectable => Progress.LastCollectedLevelRewardIndex < Level;
    public Button CollectButton => _collectButton;
    public bool WasPressed { get; private set; }

    IPlayerExpService ExpService => _expService ??= GlobalServices.GetService<IPlayerExpService>();
    DS_PlayerExpGlobalPersistent Progress => _playerExpGlobalPersistent ??= GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();

    protected override void WhenDisabled() => Unsubscribe();

    public void Configure(int level)
    {
        Unsubscribe();
        (Level, WasPressed) = (level, false);
        EvaluateDisplay();
        Progress.OnLastCollectedLevelRewardIndexChanged += OnLastCollectedChanged;
        _collectButton.Clicked += Collect;

        var (unlocked, rewards) = ExpService.GetLevelUpRewards(level);
        var unlockedItem = unlocked?.FirstOrDefault();
        _singleRewardContainer.SetActive(unlockedItem is null);
        _doubleRewardContainer.SetActive(unlockedItem is not null);
        if (unlockedItem is not null) _unlockedBombIcon.Configure(unlockedItem, "Default");
        foreach (var box in _rewardBoxes) box.Show(new(rewards));
        _noRewards?.SetActive(!rewards.Any());
        foreach (var label in _levelTexts) label.Write(level + 1);
    }

    public void SetProgress(bool isPassed, bool isAnimated) => _fillProgress.SetValue(isPassed ? 1 : 0, isAnimated);

    void EvaluateDisplay()
    {
        var isCollected = IsUnlocked && !IsCollectable;
        foreach (var shown in _levelNotReachedSceneObjects) shown.SetActive(!IsUnlocked);
        foreach (var shown in _collectableSceneObjects) shown.SetActive(IsUnlocked && IsCollectable);
        foreach (var shown in _collectedSceneObjects) shown.SetActive(isCollected);
        SetProgress(isCollected, isAnimated: false);
    }

    void OnLastCollectedChanged(int oldIndex, int newIndex) => EvaluateDisplay();

    void Collect()
    {
        _collectButton.Clicked -= Collect;
        WasPressed = true;
        ExpService.CollectLevelUpRewards().Forget(this);
    }

    void Unsubscribe()
    {
        _playerExpGlobalPersistent?.OnLastCollectedLevelRewardIndexChanged -= OnLastCollectedChanged;
        _collectButton.Clicked -= Collect;
    }
}
