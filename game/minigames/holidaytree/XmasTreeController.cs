namespace Blastrix;

/// <summary>
/// The holiday tree. Ornaments from the mine fill its bar, which gives prizes on the way; the end of the bar needs a star. Each day (UTC),
/// it starts again.
/// </summary>
public class XmasTreeController : CoreActor
{
    const float FlightDelay = 1;

    /// <summary>In ascending order.</summary>
    public List<XmasTreeProgressPrize> ProgressPrizes = [];
    public bool IsStarRequired = true;
    [Authored] DSGetter<DS_XmasEventGlobalPersistent> _xmasEventGlobalPersistent = DSGetter<DS_XmasEventGlobalPersistent>.SingleGlobal();
    [Authored] EventField _startXmasSequenceEvent = new(), _hideProgressBarEvent = new();
    [Authored] float _totalScoreRequired = 100;
    /// <summary>The share of the bar that can be filled without the star.</summary>
    [Authored] float _starNeedPercent = 0.9f;
    /// <summary>In the order in which they are used. Their points are their <see cref="DS_ItemValue.SecondaryValue"/>.</summary>
    [Authored] List<ItemKeyProvider> _acceptedItemKeys = [];
    [Authored] ItemKeyProvider _starItemKey;
    /// <summary>In the order in which they light up.</summary>
    [Authored] XmasTreeElement[] _treeElements = [];
    [Authored] XmasTreeElement? _starElement;
    [Authored] RectTransform _sliderStarRect;
    /// <summary>The bar and the prizes.</summary>
    [Authored] SceneObject _sheet;
    [Authored] Progressor _progressBar;
    [Authored] RectTransform _progressBarFillHandle;
    [Authored] SceneObject _sliderPrizeVisual;
    [Authored] RectTransform _sliderPrizeVisualContainer;
    [Authored] float _checkForDailyResetInterval = 10;
    [Authored] float _starBounceDistance = 10, _starBounceDuration = 0.5f;
    [Authored] AudioClip? _progressFillSound, _prizeUnlockedSound, _starCollectedSound, _treeElementUnlockSound;
    [Authored] AudioSource _audioSource;
    [Authored] float _progressFillSoundFadeOutDuration = 0.5f;

    ICurveMotionItemSpawner _curveMotionItemSpawner = null!;
    Tween? _starBounce;
    float _starHeight;
    /// <summary>The value of the bar, and the one that it has when all ornaments have landed.</summary>
    float _shownProgress, _progressAfterFlights;
    int _mustFlyCount;

    DS_XmasEventGlobalPersistent Saved => _xmasEventGlobalPersistent.Required;
    bool IsWaitingForStar => IsStarRequired && !Saved.StarCollected.Value;
    bool IsStarInInventory => _starItemKey.GetCountInDefaultInventory() > 0;

    protected override void OnBegin()
    {
        base.OnBegin();
        _xmasEventGlobalPersistent.GetDataSet(this);
        _curveMotionItemSpawner = GlobalServices.GetService<ICurveMotionItemSpawner>();
        if (Saved.IsFromAnotherDay) Saved.ResetProgress();

        var width = _sliderPrizeVisualContainer.Size.X;
        foreach (var prize in ProgressPrizes) prize.Element ??= SpawnMarker(prize, width);
        _sliderStarRect.sceneObject.SetActive(IsStarRequired);
        _sliderStarRect.AnchoredPosition = _sliderStarRect.AnchoredPosition with { X = width * _starNeedPercent };
        _starHeight = _sliderStarRect.AnchoredPosition.Y;

        _mustFlyCount = 0;
        Show(Saved.LastSavedProgress.Value, isGaining: false);
        StartRoutine(CheckForDailyReset());
        _startXmasSequenceEvent.Register(this, OnDepositRequested);
        _hideProgressBarEvent.Register(this, OnHideRequested);
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        StopBounce();
        StopFillSound();
        _startXmasSequenceEvent.Unregister(this, OnDepositRequested);
        _hideProgressBarEvent.Unregister(this, OnHideRequested);
    }

    XmasTreeProgressPrizeElement SpawnMarker(XmasTreeProgressPrize prize, float width)
    {
        var marker = Objects.Clone(_sliderPrizeVisual, _sliderPrizeVisualContainer);
        var rect = (RectTransform)marker.transform;
        rect.SetAnchors(rect.AnchorMin with { X = 0 }, rect.AnchorMax with { X = 0 });
        rect.Pivot = rect.Pivot with { X = 0.5f };
        rect.AnchoredPosition = new(Math.Min(width * prize.ProgressPercent, width - rect.Size.X / 2), 0);
        var element = marker.GetComponent<XmasTreeProgressPrizeElement>()!;
        element.SetItemKey(prize.Prize.ItemKey, prize.Prize.Count);
        return element;
    }

    IEnumerator CheckForDailyReset()
    {
        while (true)
        {
            yield return Wait.Seconds(_checkForDailyResetInterval);
            CheckAndResetIfNewDay();
        }
    }

    void CheckAndResetIfNewDay()
    {
        if (!Saved.IsFromAnotherDay) return;
        Saved.ResetProgress();
        _mustFlyCount = 0; // ornaments that are still flying were yesterday's
        Show(0, isGaining: false);
    }

    void OnHideRequested(EventArgs args) => _sheet.SetActive(false);

    void OnDepositRequested(EventArgs args) => TestStartSequence();

    /// <summary>Starts a deposit.</summary>
    public void TestStartSequence()
    {
        CheckAndResetIfNewDay();
        _sheet.SetActive(true);
        var ornaments = Deposit(out var isStarPlaced);
        if (ornaments.Count > 0 || isStarPlaced) StartRoutine(Sequence(ornaments, isStarPlaced));
    }

    /// <summary>
    /// Takes all ornaments that are needed, and gives their prizes. This happens in one frame, so that nothing is lost when the game is
    /// closed. The player only sees it afterwards.
    /// </summary>
    List<ItemKeyProviderCountPack> Deposit(out bool isStarPlaced)
    {
        var progress = Saved.LastSavedProgress.Value;
        var highest = IsWaitingForStar ? _starNeedPercent : 1;
        // The sums are rounded, because a tiny error would take an ornament too many, or withhold a prize.
        var needed = MathF.Round(_totalScoreRequired * (highest - progress), 3);
        var added = 0f;
        List<ItemKeyProviderCountPack> taken = [];
        foreach (var item in _acceptedItemKeys)
        {
            var points = item.GetDataSet<DS_ItemValue>().SecondaryValue;
            var count = points > 0 ? Math.Min((int)MathF.Ceiling((needed - added) / points), item.GetCountInDefaultInventory()) : 0;
            if (count < 1) continue;
            DefaultPlayerInventory.Data.RemoveItem(item.Key, count, false);
            taken.Add(new(item, count));
            added += points * count;
        }
        if (taken.Count > 0) progress = added >= needed ? highest : MathF.Round(progress + added / _totalScoreRequired, 5);
        _progressAfterFlights = progress;

        isStarPlaced = IsWaitingForStar && IsStarInInventory;
        if (isStarPlaced)
        {
            DefaultPlayerInventory.Data.RemoveItem(_starItemKey.Key, 1, false);
            Saved.StarCollected.Value = true;
            progress = 1;
        }
        Saved.LastSavedProgress.Value = progress;
        Saved.SetTime();
        GivePrizes(progress);
        Saved.SaveData(null);
        return taken;
    }

    void GivePrizes(float progress)
    {
        foreach (var prize in ProgressPrizes)
        {
            if (prize.ProgressPercent <= Saved.LastGivenPrizeProgress.Value || prize.ProgressPercent > progress) continue;
            DefaultPlayerInventory.AddItem(prize.Prize.ItemKey, prize.Prize.Count, false);
            Saved.LastGivenPrizeProgress.Value = prize.ProgressPercent;
        }
    }

    IEnumerator Sequence(List<ItemKeyProviderCountPack> ornaments, bool isStarPlaced)
    {
        _mustFlyCount += ornaments.Sum(pack => pack.Count);
        yield return Wait.RealSeconds(FlightDelay);
        foreach (var pack in ornaments)
        {
            Fly(pack, _progressBarFillHandle, OnFlowReached);
            yield return Wait.Frame;
        }
        if (!isStarPlaced) yield break;
        while (_mustFlyCount > 0) yield return Wait.Frame;
        StopBounce();
        Fly(new(_starItemKey, 1), _sliderStarRect, OnStarReached);
    }

    void Fly(ItemKeyProviderCountPack pack, Transform target, Action<SceneObject> onReached) => _curveMotionItemSpawner.SpawnItem(new()
    {
        ItemFlowArgs = new()
        {
            GivenItems = [new(pack.ItemKey, 0)],
            SpawnCountRange = new(pack.Count, pack.Count),
            SpawnPositionRandomnessForAxises = new(50),
        },
        MovementArgs = new()
        {
            SpawnTransform = BRIXPlayerHelper_Blastrix.MovementTransform,
            OptionalReachedTransform = target,
            OnReached = onReached,
        },
    });

    void OnFlowReached(SceneObject icon)
    {
        if (_mustFlyCount == 0 || !IsRunning) return;
        PlayFillSound();
        Show(float.Lerp(_shownProgress, _progressAfterFlights, 1f / _mustFlyCount--), isGaining: true);
        if (_mustFlyCount == 0) StopFillSound();
    }

    void OnStarReached(SceneObject icon)
    {
        if (!IsRunning || !Saved.StarCollected.Value) return;
        PlaySound(_starCollectedSound);
        _sliderStarRect.PunchScale(new(0.3f), 0.5f, vibrato: 10, elasticity: 1);
        Tweens.To(() => _shownProgress, progress => Show(progress, isGaining: true), 1, 0.5f, this).Eased(Ease.OutQuad);
    }

    /// <summary>Orders the decorations from the lowest to the highest.</summary>
    public void SortTreeElementsByY() =>
        _treeElements = [.. _treeElements.OrderBy(element => element.IsAlive() ? element.transform.Position.Y : float.MaxValue)];

    public void UpdateProgressBar(float progress) => _progressBar.SetValue(progress, animated: false);

    void Show(float progress, bool isGaining)
    {
        var before = _shownProgress;
        _shownProgress = progress;
        UpdateProgressBar(progress);

        var lit = (int)(_treeElements.Length * (IsStarRequired ? Math.Min(progress / _starNeedPercent, 1) : progress) + 0.001f);
        for (var i = 0; i < _treeElements.Length; i++) _treeElements[i].SetUnlocked(i < lit);
        if (lit > 0) PlaySound(_treeElementUnlockSound);
        foreach (var prize in ProgressPrizes)
        {
            prize.Element!.SetUnlocked(progress >= prize.ProgressPercent);
            if (isGaining && before < prize.ProgressPercent && progress >= prize.ProgressPercent) PlaySound(_prizeUnlockedSound);
        }
        _starElement?.SetUnlocked(progress >= 1 && Saved.StarCollected.Value);
        if (IsWaitingForStar && progress >= _starNeedPercent) Bounce();
        else StopBounce();
    }

    void Bounce() => _starBounce ??= _sliderStarRect.MoveAnchoredYTo(_starHeight + _starBounceDistance, _starBounceDuration)
        .Eased(Ease.InOutSine).Repeated(Tween.Endless, backAndForth: true);

    void StopBounce()
    {
        _starBounce?.Kill();
        _starBounce = null;
        _sliderStarRect.AnchoredPosition = _sliderStarRect.AnchoredPosition with { Y = _starHeight };
    }

    void PlayFillSound()
    {
        if (_progressFillSound is null || _audioSource.IsPlaying) return;
        Tweens.Kill(_audioSource);
        (_audioSource.Clip, _audioSource.Loop, _audioSource.Volume) = (_progressFillSound, true, 1);
        _audioSource.Play();
    }

    void StopFillSound()
    {
        Tweens.Kill(_audioSource);
        _audioSource.VolumeTo(0, _progressFillSoundFadeOutDuration).Then(_audioSource.Stop);
    }

    static void PlaySound(AudioClip? clip) => PlaySoundExtension.Play(clip, 1);
}

public class XmasTreeProgressPrize
{
    /// <summary>The place on the bar, from 0 to 1.</summary>
    public float ProgressPercent;
    public ItemKeyProviderCountPack Prize;
    [RunTime] public XmasTreeProgressPrizeElement? Element;
}
