/*
 * Passes a remote flag to the wrapped state when the config fetch reports back, and passes false
 * on exit.
 */
namespace Blastrix;

/// <summary>Runs a state only while a remote value turns it on.</summary>
public class State_RemoteSwitch : GameAnalyticsRemoteConfig
{
    [Authored, Resolved] DSVarGetter<bool> _isOn = new();
    [Authored] MonoStateComponent _state;

    protected override IEnumerable<IDataSetVarGetter> OnRequireVariables() => [_isOn];
    /// <summary>
    /// The result of the fetch is ignored: after a failure, the variable's current value decides.
    /// </summary>
    protected override void OnRemoteConfigFetchedAndSet(bool succeed) => _state.CheckoutIf(Actor, _isOn.Value);

    protected override void OnGetData()
    {
        base.OnGetData();
        _state.TryInitializeIfInitializedSubState(GlobalDataSets.GetDataSet<ISOPool>());
    }

    protected override void OnExit()
    {
        base.OnExit();
        _state.CheckoutIf(Actor, false);
    }
}
