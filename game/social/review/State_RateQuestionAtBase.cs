namespace Blastrix;

/// <summary>
/// Asks whether the player likes the game when the player comes home, if that is due and nothing else is announced. Later, the question would
/// interrupt the player at the base.
/// </summary>
public class State_RateQuestionAtBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] GenericKey _rateUsPanelKey;
    /// <summary>The number of the last run after which the base was shown.</summary>
    int _seenAfterRun = -1;

    PanelHold Hold => field ??= new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        var run = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex;
        if (run == _seenAfterRun) return;
        _seenAfterRun = run;
        if (_brixPersistent.Required.IsQuestionDue && _menu.Required is { HasAnnounced: false, MenuRunningTutorials.Count: 0 }) ShowPanel();
    }

    protected override void OnExit()
    {
        base.OnExit();
        Hold.Release();
    }

    public void ShowPanel()
    {
        _menu.Required.HasAnnounced = true;
        _brixPersistent.Required.IsQuestionDue = false;
        Hold.Show(_rateUsPanelKey, onDone: () => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().IsAskedForReview = true);
    }
}
