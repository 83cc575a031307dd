namespace Blastrix;

/// <summary>A pop-up box with a list of rewards.</summary>
public class RewardBoxDetailsContainer : Component
{
    const float PopSeconds = 0.25f;

    /// <summary>Has a <see cref="BasicRewardInstanceDisplay"/>.</summary>
    [Authored] SceneObject _rewardDisplayBlueprint;
    [Authored] Transform _spawnPoint;
    [Authored] SceneObject _container;
    [Authored] ItemKeyProviderCountPackArray _rewards = [];
    readonly List<SceneObject> _instances = [];

    public bool IsVisible { get; private set; }

    protected override void WhenEnabled()
    {
        _container.transform.LocalScale = IsVisible ? Vector3.One : Vector3.Zero;
        _container.SetActive(IsVisible);
    }

    protected override void WhenDisabled()
    {
        IsVisible = false;
        _container.SetActive(false);
        ClearEntries();
    }

    /// <summary>Sets the rewards without showing them.</summary>
    public void IntroduceRewards(ItemKeyProviderCountPackArray rewards) => _rewards = rewards;

    /// <summary>Shows the given rewards, or those that were set before if null.</summary>
    public void Show(ItemKeyProviderCountPackArray? rewards)
    {
        _rewards = rewards ?? _rewards;
        if (!IsVisible)
        {
            IsVisible = true;
            _container.SetActive(true);
            ScaleTo(1, Ease.OutBack);
        }

        ClearEntries();
        foreach (var reward in _rewards)
        {
            var entry = Objects.Clone(_rewardDisplayBlueprint, _spawnPoint);
            entry.GetComponent<BasicRewardInstanceDisplay>()!.SetReward(reward);
            _instances.Add(entry);
        }
    }

    public void Hide()
    {
        if (!IsVisible) return;
        IsVisible = false;
        ScaleTo(0, Ease.InBack).Then(ClearEntries);
    }

    public void Toggle()
    {
        if (IsVisible) Hide();
        else Show(null);
    }

    Tween ScaleTo(float scale, Ease ease)
    {
        Tweens.Kill(_container.transform);
        return _container.transform.ScaleTo(scale, PopSeconds).Eased(ease);
    }

    void ClearEntries()
    {
        foreach (var entry in _instances) Objects.Destroy(entry);
        _instances.Clear();
    }
}

/// <summary>A reward in a list, with its icon and count.</summary>
public class BasicRewardInstanceDisplay : Component
{
    /// <summary>Has one child for each <see cref="ItemValueType"/>, in that order.</summary>
    [Authored] Transform? _itemValueTypeParent;
    [Authored] Image[] _icons = [];
    [Authored] Label[] _itemCountTexts = [];
    IconRequester_Images? _iconRequester;

    protected override void WhenDisabled() => _iconRequester?.Release();

    public void SetReward(ItemKeyProviderCountPack reward)
    {
        if (_itemValueTypeParent is { } frames)
        {
            var quality = reward.ItemKey.TryGetDataSet<DS_ItemValue>(out var value) ? value.GetQualityIndex() : 0;
            for (var i = 0; i < frames.Children.Count; i++) frames.Children[i].sceneObject.SetActive(i == quality);
        }

        _iconRequester?.Release();
        _iconRequester = new(_icons, 0);
        _iconRequester.Request(reward.ItemKey);
        foreach (var label in _itemCountTexts) label.Write(reward.Count);
    }
}
