/*
 * Takes the application through its start and counts its running time. Main_WaitForInjectionState
 * and Main_DefaultBeginningState each start one routine in OnEnter and call FinishIfNot as its
 * last step, so whatever waits for the state waits for all its steps. Both report progress through
 * a flag in the shared MainFlowDataSet and then through an event.
 */
namespace Norvane;

/// <summary>Waits a frame for the global objects, then announces that the application's data is available.</summary>
public class Main_WaitForInjectionState : MonoStateComponent
{
    [Authored] DSGetter<MainFlowDataSet> _mainData = DSGetter<MainFlowDataSet>.SingleGlobal();
    [Authored] EventField _applicationInjectedEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Inject(_mainData.GetDataSet(Actor)!));
    }

    IEnumerator Inject(MainFlowDataSet flow)
    {
        yield return null;
        // Set the flag before raising the event, so that the event's handlers already read true.
        // The OnApplicationInjected callback also runs here, before them.
        flow.IsApplicationInjected = true;
        _applicationInjectedEvent.Raise(Actor);
        FinishIfNot();
    }
}

/// <summary>Prepares the application: data, services, launch times, pools, and finally the main screens.</summary>
public class Main_DefaultBeginningState : MonoStateComponent
{
    [Authored] bool _setApplicationFrameRate = true;
    [Authored] DSGetter<ICoreApplicationPersistentDataSet> _appPersistent = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored] DSGetter<MainFlowDataSet> _mainData = DSGetter<MainFlowDataSet>.SingleGlobal();
    [Authored] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();
    [Authored] EventField _applicationLoadDataEvent = new();
    [Authored] EventField _afterApplicationLoadedDataEvent = new();
    [Authored] EventField _targetFramerateEvent = new();
    [Authored] AsyncEventField _initializeSDKsDelegation = new();
    [Authored] EventField _applicationFirstTimeRunEvent = new();
    [Authored] AsyncEventField _applicationPrepareDelegation = new();
    [Authored] EventField _generateMainPools = new();
    [Authored] EventField _applicationPreparedEvent = new();
    [Authored] EventField _startMainUIEvent = new();

    public ICoreApplicationPersistentDataSet AppPersistent => _appPersistent.GetDataSet(Actor)!;
    public bool IsFirstTimeRun { get => AppPersistent.IsFirstTimeRun; set => AppPersistent.IsFirstTimeRun = value; }

    /// <summary>For testing features that only appear some days after the first start.</summary>
    public void SetFirstLaunchTime(int day, int month, int year, int hour, int minute, int second) =>
        AppPersistent.FirstTimeLaunchTime = new(year, month, day, hour, minute, second);

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Begin());
    }

    IEnumerator Begin()
    {
        if (_setApplicationFrameRate)
        {
            App.TargetFrameRate = 60;
            Log.Info("Application Target Frame Rate = 60");
        }
        yield return null;

        // Loading comes before the launch times and the first-run check, because both read the
        // persistent data.
        _applicationLoadDataEvent.Raise(Actor);
        _afterApplicationLoadedDataEvent.Raise(Actor);
        _targetFramerateEvent.Raise(Actor);
        Log.Info("Norvane Main Data Initialized...");
        // Starts the handlers, then checks once per frame until none is operating. If none is
        // operating at the first check, the routine goes on in the same frame.
        _initializeSDKsDelegation.TryStartParallelEvent(Actor);
        while (_initializeSDKsDelegation.IsOperating(Actor)) yield return null;
        Log.Info("Norvane Main SDK Initialization Completed");
        _loadData.GetDataSet(Actor)!.MainSceneName = Scenes.Active.Name;

        // Must run while IsFirstTimeRun still has its old value, because NoteLaunch chooses the
        // times by it.
        NoteLaunch(AppPersistent, Clock.LocalTime);
        if (IsFirstTimeRun)
        {
            _applicationFirstTimeRunEvent.Raise(Actor);
            // Cleared after the event, so that its handlers still read true, and before the save
            // below, so that the save includes it.
            IsFirstTimeRun = false;
        }
        (AppPersistent as IDataSet)?.SaveData(null);

        _applicationPrepareDelegation.TryStartParallelEvent(Actor);
        while (_applicationPrepareDelegation.IsOperating(Actor)) yield return null;
        // Raised before the prepared flag and the main UI, so that code reacting to those comes
        // after the pools are requested.
        _generateMainPools.Raise(Actor);
        _mainData.GetDataSet(Actor)!.IsApplicationPrepared = true;
        _applicationPreparedEvent.Raise(Actor);
        Log.Info("Norvane Main Application Prepare Completed");
        HDebug.Log("Norvane Starting Main UI...");
        _startMainUIEvent.Raise(Actor);
        FinishIfNot();
    }

    static void NoteLaunch(ICoreApplicationPersistentDataSet app, DateTime now)
    {
        // Read LastLaunchTime before the next line replaces it. After starts on Monday and
        // Tuesday, a start on Friday gives Tuesday here and Friday in LastLaunchTime. A first run
        // has no earlier start and uses now.
        app.PreviousLastLaunchTime = app.IsFirstTimeRun ? now : app.LastLaunchTime;
        app.LastLaunchTime = now;
        // Must come before the subtraction, which then gives 0 on a first run.
        if (app.IsFirstTimeRun) app.FirstTimeLaunchTime = now;
        // Counts full periods of 24 hours, not calendar days: Monday 22:00 to Wednesday 21:00 is
        // 47 hours, which gives 1.
        app.DaysPassedSinceFirstLaunch = (now - app.FirstTimeLaunchTime).Days;
        HDebug.Log("Previous Last Launch Day = " + app.PreviousLastLaunchTime.Day);
        HDebug.Log("Now Last Launch Day = " + app.LastLaunchTime.Day);
    }
}

/// <summary>Counts the running time of the application.</summary>
public class Main_SetApplicationPlayDuration : MonoStateComponent
{
    [Authored, Resolved]
    DSGetter<ICoreApplicationPersistentDataSet> _applicationPersistent = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Count);
    }

    void Count() => _applicationPersistent.Required.ApplicationPlayDuration += Clock.Delta;
}
