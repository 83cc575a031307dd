namespace Blastrix;

/// <summary>
/// Asks at the base whether the player likes the game, if that is due and nothing else has been announced since the player came home.
/// </summary>
public class State_RateQuestionAtBase : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] GenericKey _rateUsPanelKey;

    PanelHold Hold => field ??= new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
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
