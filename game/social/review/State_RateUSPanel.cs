namespace Blastrix;

/// <summary>Asks whether the player likes the game. If the answer is yes, it requests a review.</summary>
public class State_RateUSPanel : MonoStateComponent
{
    static readonly Wait _beforeReview = Wait.Seconds(0.15f);

    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<IBaseInterstitialConfigData> _interstitialConfig = DSGetter<IBaseInterstitialConfigData>.SingleGlobal();
    [Authored] Button[] _button_LikeGameYes = [];
    [Authored] Button _button_LikeGameNo;
    [Authored] AsyncEventField _askForReview = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _button_LikeGameYes) button.Clicked += LikeGameYes;
        _button_LikeGameNo.Clicked += Clear;
        UntilExit(RemoveYes);
        UntilExit(() => _button_LikeGameNo.Clicked -= Clear);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    void RemoveYes()
    {
        foreach (var button in _button_LikeGameYes) button.Clicked -= LikeGameYes;
    }

    void LikeGameYes()
    {
        RemoveYes();
        StartRoutine(RequestReview());
    }

    IEnumerator RequestReview()
    {
        yield return _beforeReview;
        if (_askForReview.TryStartSequencedEvent(null))
        {
            yield return Wait.While(() => _askForReview.IsOperating(null));
            _interstitialConfig.Required.NoInterElapsed = 0;
            _brixPersistent.Required.RateClicked = true;
            _brixPersistent.Required.SaveData(null);
        }
        Clear();
    }

    void Clear() => ToggleableRequestProvider.CloseToggleable(Actor.ActorID);
}
