namespace Blastrix;

/// <summary>
/// Shows a clip of the game's own where a sponsor's video could be. Whoever watches it to its end is rewarded; closing it
/// earlier gives nothing.
/// </summary>
public class RewardedClipState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IVideoAdHandlingData> _rewardedData = DSGetter<IVideoAdHandlingData>.SingleGlobal();
    [Authored] EventField<AdEventArgs> _receivedReward = new();
    [Authored] SceneObject _panel = null!;
    [Authored] Label _secondsLeft = null!;
    [Authored] Progress _progress = null!;
    [Authored] Button _closeButton = null!;
    /// <summary>In real seconds.</summary>
    [Authored] float _length = 6;
    IVideoAdHandlingData ad = null!;
    AdEventArgs shown;
    Routine? clip;

    protected override void OnGetData()
    {
        base.OnGetData();
        ad = _rewardedData.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        ad.RequestShowAd.Register(Actor, OnRequestShow);
        UntilExit(() => ad.RequestShowAd.Unregister(Actor, OnRequestShow));
        _closeButton.Clicked += Hide;
        UntilExit(() => _closeButton.Clicked -= Hide);
        ad.IsReady = true;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (ad.IsBeingDisplayed) Hide();
        ad.IsReady = false;
    }

    void OnRequestShow(EventArgs args, AdRequestArgs request)
    {
        if (ad.IsBeingDisplayed) return;
        // At once: who asks a second time before the next frame must be refused.
        ad.IsBeingDisplayed = true;
        ad.IsReady = false;
        shown = new() { Placement = request.Placement, RequestTag = request.RequestTag };
        _panel.SetActive(true);
        ad.DisplayedEvent.Raise(Actor, shown);
        clip = StartRoutine(Play());
    }

    IEnumerator Play()
    {
        for (var time = 0f; time < _length; time += Clock.RealDelta)
        {
            _progress.Value = time / _length;
            _secondsLeft.Write($"{MathF.Ceiling(_length - time):0}");
            yield return null;
        }
        _receivedReward.Raise(Actor, shown);
        Hide();
    }

    void Hide()
    {
        StopRoutine(clip);
        _panel.SetActive(false);
        ad.IsBeingDisplayed = false;
        ad.IsReady = true;
        ad.HiddenEvent.Raise(Actor, shown);
    }
}
