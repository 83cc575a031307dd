namespace Blastrix;

/// <summary>A level in the panel of the season pass.</summary>
public interface IBattlePassRewardDisplay
{
    RectTransform RectTransform { get; }
    BattlePassReward Reward { get; }
    SceneObject SceneObject { get; }
    void Configure(BattlePassReward reward, IBattlePassControlService seasonPassData);
    /// <summary>Animates the track to this level.</summary>
    void DoPassingAnimation(float duration);
    void SetPassed(bool isPassed);
    /// <summary>Shows the progress on the track to this level.</summary>
    void SetPassed(float passPercent);
    void UpdateView();
    /// <summary>Raised when the player clicks to claim the rewards.</summary>
    event Action<BattlePassRewardClaimInfo>? OnRewardClaimed;
}

/// <summary>
/// Shows a level's two rewards and the track to it. A click outside the claim button shows the details of a skin or a rune.
/// </summary>
public class BattlePassRewardDisplay : Component, IBattlePassRewardDisplay
{
    const string IconRequestID = "SeasonPass";
    const float DimmedAlpha = 0.4f, BrightenSeconds = 0.5f;

    [Authored] Label[] _indexTexts = [];
    [Authored] SceneObject[] _passed = [];
    [Authored] SceneObject[] _notPassed = [];
    [Authored] SceneObject[] _collectable = [];
    [Authored] SceneObject[] _collected = [];
    [Authored] Progressor[] _passingFilledImages = [];
    [Authored] SceneObject _progressPoint;
    [Authored] Image _regularImage;
    [Authored] Image _premiumImage;
    [Authored] Label _normalGivenRewardCount;
    [Authored] Label _normalGivenRewardName;
    [Authored] Label _premiumGivenRewardCount;
    [Authored] Label _premiumGivenRewardName;
    [Authored] SceneObject _coinRewardBlueprint;
    [Authored] SceneObject _ticketBlueprint;
    [Authored] SceneObject _removeAdsBlueprint;
    [Authored] SceneObject _blastrixSkinSpawnerBlueprint;
    [Authored] SceneObject _runeSpawnerBlueprint;
    [Authored] Button[] _collectRewardButtons = [];
    [Authored] SceneObject[] _premiumPassNotActive = [];
    [Authored] CanvasGroup _premiumPassNotActiveFadeGroup;
    [Authored] BlastrixSwitchButtonAnimation _premiumPassAnimation;
    [Authored] Button _fullScreenButton;
    [Authored] PassRewardCard _regularCard;
    [Authored] PassRewardCard _premiumCard;
    [Authored] AudioSource _passingSound;
    IBattlePassControlService _seasonPassData = null!;
    BattlePassRewardClaimInfo _claimInfo = null!;
    IconRequester_Images? _regularRewardIconRequester, _premiumRewardIconRequester;
    SceneObject? _regularRewardIconInstance, _premiumRewardIconInstance;
    bool _isPassed;

    public event Action<BattlePassRewardClaimInfo>? OnRewardClaimed;

    public BattlePassReward Reward { get; private set; } = null!;
    public RectTransform RectTransform => field ??= (RectTransform)transform;
    public SceneObject SceneObject => sceneObject;

    protected override void WhenDisabled()
    {
        Clear(ref _regularRewardIconRequester, ref _regularRewardIconInstance);
        Clear(ref _premiumRewardIconRequester, ref _premiumRewardIconInstance);
        _fullScreenButton.Clicked -= OnFullScreenButtonClicked;
        foreach (var button in _collectRewardButtons) button.Clicked -= OnCollectRewardClicked;
    }

    public void Configure(BattlePassReward reward, IBattlePassControlService seasonPassData)
    {
        (Reward, _seasonPassData) = (reward, seasonPassData);
        var index = Array.IndexOf(seasonPassData.BattlePassRewards, reward);
        _indexTexts.Write((index + 1).ToString());
        _claimInfo = seasonPassData.BattlePassRewardClaimInfos[index];
        _fullScreenButton.Clicked += OnFullScreenButtonClicked;
        foreach (var button in _collectRewardButtons) button.Clicked += OnCollectRewardClicked;
        SetRewardDisplay();
        UpdateView();
    }

    public void UpdateView()
    {
        var isPremium = _seasonPassData.IsPremiumBattlePassAvailable;
        SetActive(_premiumPassNotActive, !isPremium);
        Tweens.Kill(_premiumPassNotActiveFadeGroup);
        _premiumPassNotActiveFadeGroup.Alpha = isPremium ? 1 : DimmedAlpha;

        var isCollectable = !_claimInfo.RegularRewardClaimed || isPremium && !_claimInfo.PremiumRewardClaimed;
        SetActive(_collectable, isCollectable);
        SetActive(_collected, !isCollectable);
        ShowCards();
    }

    public void SetPassed(bool isPassed)
    {
        _isPassed = isPassed;
        SetActive(_passed, isPassed);
        SetActive(_notPassed, !isPassed);
        _progressPoint.SetActive(false);
        foreach (var bar in _passingFilledImages) bar.SetValue(isPassed ? 1 : 0, animated: false);
        ShowCards();
    }

    public void SetPassed(float passPercent)
    {
        SetPassed(false);
        _progressPoint.SetActive(true);
        foreach (var bar in _passingFilledImages) bar.SetValue(passPercent, animated: true);
    }

    public void DoPassingAnimation(float duration)
    {
        foreach (var bar in _passingFilledImages)
        {
            bar.Duration = duration;
            bar.SetValue(0, animated: false);
            bar.SetValue(1, animated: true);
        }
        _passingSound.Play();
    }

    void ShowCards()
    {
        _regularCard.Show(_isPassed, _claimInfo.RegularRewardClaimed);
        _premiumCard.Show(_isPassed && _seasonPassData.IsPremiumBattlePassAvailable, _claimInfo.PremiumRewardClaimed);
    }

    void SetRewardDisplay()
    {
        Show(Reward.RegularReward, _normalGivenRewardCount, _normalGivenRewardName);
        Show(Reward.PremiumReward, _premiumGivenRewardCount, _premiumGivenRewardName);
        SetIcon(Reward.RegularReward, _regularImage, ref _regularRewardIconRequester, ref _regularRewardIconInstance);
        SetIcon(Reward.PremiumReward, _premiumImage, ref _premiumRewardIconRequester, ref _premiumRewardIconInstance);
    }

    void Show(ItemKeyProviderCountPack reward, Label count, Label itemName)
    {
        count.Text = ((long)reward.ShownCount()).FormatNumber(2);
        itemName.Text = reward.ItemKey.GetItemName();
    }

    void SetIcon(ItemKeyProviderCountPack reward, Image image, ref IconRequester_Images? requester, ref SceneObject? instance)
    {
        Clear(ref requester, ref instance);
        instance = CreateIcon(reward.ItemKey, image.transform);
        image.enabled = instance is null;
        if (instance is null)
        {
            requester = new(IconRequestID, reward.Count, image);
            requester.Request(reward.ItemKey);
            return;
        }
        var icon = (RectTransform)instance.transform;
        icon.LocalScale = Vector3.One;
        icon.AnchoredPosition = default;
    }

    /// <summary>Returns null for items that are displayed with their own icon.</summary>
    SceneObject? CreateIcon(ItemKeyProvider item, Transform parent)
    {
        if (item == DS_BlastrixCurrencyProvider.CoinKey) return Objects.Clone(_coinRewardBlueprint, parent);
        if (item == DS_BlastrixCurrencyProvider.RemoveAdsKeyKey) return Objects.Clone(_removeAdsBlueprint, parent);
        if (item == DS_BlastrixCurrencyProvider.Ticket_RewardedVideoKey) return Objects.Clone(_ticketBlueprint, parent);

        SceneObject? icon = null;
        if (item.TryGetDataSet<DS_BlastrixSkinItem>(out _)) icon = Objects.Clone(_blastrixSkinSpawnerBlueprint, parent);
        else if (item.TryGetDataSet<DS_RuneItem>(out _)) icon = Objects.Clone(_runeSpawnerBlueprint, parent);
        icon?.GetComponent<PassRewardModel>()!.Configure(item);
        return icon;
    }

    static void Clear(ref IconRequester_Images? requester, ref SceneObject? instance)
    {
        requester?.Release();
        Objects.Destroy(instance);
        (requester, instance) = (null, null);
    }

    void OnCollectRewardClicked() => OnRewardClaimed?.Invoke(_claimInfo);

    void OnFullScreenButtonClicked()
    {
        if (!_seasonPassData.IsPremiumBattlePassAvailable)
        {
            _premiumPassAnimation.IsActive = true;
            Tweens.Kill(_premiumPassNotActiveFadeGroup);
            _premiumPassNotActiveFadeGroup.FadeTo(1, BrightenSeconds);
        }
        (ModelOf(_premiumRewardIconInstance) ?? ModelOf(_regularRewardIconInstance))?.ShowPopUp();
    }

    static PassRewardModel? ModelOf(SceneObject? icon) => icon?.GetComponent<PassRewardModel>();

    static void SetActive(SceneObject[] objects, bool isActive)
    {
        foreach (var shown in objects) shown.SetActive(isActive);
    }
}
