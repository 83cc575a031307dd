namespace Blastrix;

/// <summary>The screen of the game's own ad network. Plays the tips in turn in the whole window, and shows the banner.</summary>
[ListedBefore(typeof(BaseAdHandler))] // which cannot load ads without it
public class RewardedClipState : MonoStateComponent
{
    [Authored] SceneObject _panel;
    /// <summary>The parent of the current tip.</summary>
    [Authored] Transform _stage;
    [Authored] Label _countdown;
    [Authored] Progress _progress;
    [Authored] Button _closeButton;
    /// <summary>Only visible if there is a reward for the ad.</summary>
    [Authored] SceneObject _rewardMark;
    [Authored] SceneObject _banner;
    [Authored] List<SceneObject> _tips = [];
    /// <summary>In real seconds.</summary>
    [Authored] float _rewardedLength = 5;
    [Authored] float _interstitialLength = 3;
    [Authored, Resolved] DSGetter<IPersistentAdDataSet> _adsPersistent = DSGetter<IPersistentAdDataSet>.SingleGlobal();
    int _nextTip;
    SceneObject? _tip;
    Action<bool>? _onEnded;

    public bool IsPlaying => _onEnded is not null;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Continue roughly where the last session ended.
        _nextTip = _adsPersistent.Required.RewardedReceivedRewardCountInSession + _adsPersistent.Required.InterstitialAdDisplayCount;
        _closeButton.Clicked += Skip;
        UntilExit(() => _closeButton.Clicked -= Skip);
        if (AdNetwork.Current is not HouseAdNetwork network) return;
        network.Screen = this;
        UntilExit(() => network.Screen = null);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Skip();
        ShowBanner(false);
    }

    /// <summary>Stops game time and plays the next tip. Calls back with true if it was watched to the end.</summary>
    public void Play(bool isRewarded, Action<bool> whenEnded)
    {
        _onEnded = whenEnded;
        TimeScaleRequests.Pause(this);
        _rewardMark.SetActive(isRewarded);
        _panel.SetActive(true);
        _tip = Objects.Clone(_tips[_nextTip++ % _tips.Count], _stage);
        StartRoutine(CountDown(isRewarded ? _rewardedLength : _interstitialLength));
    }

    public void ShowBanner(bool isShown) => _banner.SetActive(isShown);

    IEnumerator CountDown(float length)
    {
        for (var time = 0f; time < length; time += Clock.RealDelta)
        {
            _progress.Value = time / length;
            _countdown.Write($"{MathF.Ceiling(length - time):0}");
            yield return null;
        }
        End(wasWatched: true);
    }

    void Skip() => End(wasWatched: false);

    void End(bool wasWatched)
    {
        if (_onEnded is not { } callback) return;
        _onEnded = null;
        StopAllRoutines();
        _tip!.SetActive(false);
        Objects.Destroy(_tip);
        _panel.SetActive(false);
        TimeScaleRequests.Resume(this);
        callback(wasWatched);
    }
}
