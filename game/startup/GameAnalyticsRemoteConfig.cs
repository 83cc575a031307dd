using System.Text.Json.Nodes;

namespace Blastrix;

/// <summary>Base class for states that set an actor's variables from the remote values, and then finish.</summary>
public abstract class GameAnalyticsRemoteConfig : MonoStateComponent
{
    [Authored] float _timeout = 2;
    Routine? _wait;

    protected abstract IEnumerable<IDataSetVarGetter> OnRequireVariables();
    /// <summary>Called when the variables are set. Without success they keep their own values.</summary>
    protected virtual void OnRemoteConfigFetchedAndSet(bool succeed) => FinishIfNot();

    protected override void OnEnter()
    {
        base.OnEnter();
        var received = GlobalDataSets.GetDataSet<DS_Firebase>();
        received.onRemoteDataChanged += OnRemoteConfigUpdated;
        UntilExit(() => received.onRemoteDataChanged -= OnRemoteConfigUpdated);
        if (!received.IsRemoteConfigFetchAndReady)
        {
            _wait = StartRoutine(RemoteValues.GameAnalyticsFetchWait(_timeout, OnFetchWaitEnded));
            return;
        }
        Log.Info("Fetching Remote Data From GameAnalytics");
        FetchAndSetRemoteConfig();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_wait);
    }

    void OnFetchWaitEnded(bool succeed)
    {
        if (succeed) FetchAndSetRemoteConfig();
        else OnRemoteConfigFetchedAndSet(false);
    }

    void OnRemoteConfigUpdated(JsonNode? values)
    {
        StopRoutine(_wait);
        FetchAndSetRemoteConfig();
    }

    void FetchAndSetRemoteConfig()
    {
        foreach (var variable in OnRequireVariables())
            try
            {
                variable.GetBoxed(Actor);
                Log.Info("GA Remote Config: Fetching " + variable.DictionaryKey!.ID + " - default value = "
                    + variable.BoxedVariable!.BoxedValue);
                RemoteValues.Apply(variable, takesNumbers: false);
            }
            catch (Exception error) { Log.Exception(error, this); }
        OnRemoteConfigFetchedAndSet(true);
    }
}

/// <summary>Sets how often ads may appear between two runs: the pause between them in seconds, and the first minutes without any.</summary>
public class State_BrixGARemoteConfig : GameAnalyticsRemoteConfig
{
    [Authored] DSGetter<InterstitialConfigDataSet> _interDataset = DSGetter<InterstitialConfigDataSet>.SingleGlobal();
    [Authored] DSVarGetter<int> _interstitialStartTime = DSVarGetter<int>.SingleGlobal();
    [Authored] DSVarGetter<int> _interInterval = DSVarGetter<int>.SingleGlobal();

    protected override IEnumerable<IDataSetVarGetter> OnRequireVariables() => [_interInterval, _interstitialStartTime];

    protected override void OnRemoteConfigFetchedAndSet(bool succeed)
    {
        base.OnRemoteConfigFetchedAndSet(succeed);
        var rules = _interDataset.GetDataSet(Actor)!;
        rules.MinInterstitialInterval = rules.AfterRVNoInterDuration = _interInterval.Get(Actor)!.Value;
        BrixStaticContent.ForcedInterstitialPlayTime = _interstitialStartTime.Get(Actor)!.Value * 60;
    }
}
