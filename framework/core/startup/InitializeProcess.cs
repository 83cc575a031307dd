namespace Norvane;

/// <summary>Migrates the files of an older save, before anything is loaded from them. See <see cref="SaveMigrations"/>.</summary>
public interface InitializeSaveFileProcess
{
    void Process();
    string ProcessName { get; }
}

/// <summary>One step of the start-up. The caller waits until it reports that it has finished, or until its timeout.</summary>
public abstract class InitializeProcess : DataAsset
{
    [Authored] bool _isInfiniteTimeout;
    [Authored] float _processTimeOut = 15;
    [Authored("enabled")] bool _isEnabled = true;

    public event Action<InitializeProcess>? onFinished;

    public bool IsFinished { get; private set; }
    public bool IsInfiniteTimeout => _isInfiniteTimeout;
    /// <summary>In real seconds.</summary>
    public float ProcessTimeOut => _processTimeOut;
    public IDataSetContext? DSContext { get; set; }

    internal float PatienceLeft => _isInfiniteTimeout ? float.PositiveInfinity : _processTimeOut;

    public void Process()
    {
        if (_isEnabled)
        {
            IsFinished = false;
            OnProcess();
            return;
        }
        TryNotifyFinished();
        Log.Info(name + " initialize process is not enabled. This is not an error. If its a SDK process, fill requirements and then enable when needed.");
    }

    public void TryNotifyFinished()
    {
        if (IsFinished) return;
        Log.Info("INIT PROCESS FINISH : " + name);
        IsFinished = true;
        onFinished?.Invoke(this);
    }

    /// <summary>Do the work here, and call <see cref="TryNotifyFinished"/> at its end, now or later.</summary>
    protected abstract void OnProcess();

    /// <summary>
    /// Returns the duration of the frame that was waited for. A simulated clock runs ahead of other threads, so wait a moment for them
    /// here.
    /// </summary>
    internal static float PassFrame()
    {
        if (Device.IsSimulated) Thread.Sleep(3);
        return Clock.RealDelta;
    }

    /// <summary>Starts the process. An exception is logged, and the process then runs into its timeout.</summary>
    internal void ProcessGuarded() => Guard.Run(Process, this);
}

/// <summary>Runs several processes in sequence or in parallel.</summary>
public class InitializeProcessList : InitializeProcess
{
    [Authored] List<InitializeProcess> _processes = [];
    [Authored] bool _isSequenced = true;

    protected override void OnProcess() =>
        StaticUpdater.StartStaticRoutine(_isSequenced ? SequencedProcessRoutine() : ParallelProcessRoutine());

    IEnumerator SequencedProcessRoutine()
    {
        var start = Clock.RealNow;
        foreach (var process in _processes)
        {
            Log.Info("NORVANE-INITIALIZE PROCESS " + process + " STARTING ");
            var childStart = Clock.RealNow;
            process.DSContext = DSContext;
            process.ProcessGuarded();
            for (var left = process.PatienceLeft; !process.IsFinished && left > 0;)
            {
                left -= PassFrame();
                if (left < 0) Log.Error("Process " + process.name + " timed out!");
                yield return null;
            }
            Log.Info("NORVANE-INITIALIZE PROCESS " + process + " FINISH DURATION " + (Clock.RealNow - childStart));
        }
        End(start);
    }

    IEnumerator ParallelProcessRoutine()
    {
        var start = Clock.RealNow;
        var left = new float[_processes.Count];
        for (var i = 0; i < left.Length; i++)
        {
            Log.Info("NORVANE-INITIALIZE PROCESS " + _processes[i] + " STARTING (PARALLEL)");
            _processes[i].DSContext = DSContext;
            _processes[i].ProcessGuarded();
            left[i] = _processes[i].PatienceLeft;
        }
        while (MustWait(left)) yield return null;
        End(start);
    }

    bool MustWait(float[] left)
    {
        var mustWait = false;
        for (var i = 0; i < left.Length; i++)
        {
            if (_processes[i].IsFinished || left[i] <= 0) continue;
            left[i] -= PassFrame();
            if (left[i] <= 0) Log.Error("Process " + _processes[i].name + " timed out!");
            else mustWait = true;
        }
        return mustWait;
    }

    void End(float start)
    {
        Log.Info("NORVANE-INITIALIZE PROCESS LIST " + name + " FINISH DURATION :" + (Clock.RealNow - start));
        TryNotifyFinished();
    }
}

/// <summary>Lets the start-up continue at once, and starts its process on an event.</summary>
public class EventProcess : InitializeProcess
{
    [Authored] EventField _event = new();
    [Authored] InitializeProcess _process;

    protected override void OnProcess()
    {
        _event.Register(null, OnEvent);
        TryNotifyFinished();
    }

    void OnEvent(EventArgs args)
    {
        _event.Unregister(null, OnEvent);
        _process.DSContext = DSContext;
        _process.Process();
    }
}

public interface IIteratedProcess
{
    void OnIteratedProcess();
}

/// <summary>Runs a list of small steps in order. It can be an entry in another such list.</summary>
[Toolkit]
public class ProcessIterator : DataAsset, IIteratedProcess
{
    [Authored] List<IIteratedProcess> _iteratedProcesses = [];

    public void ProcessAll()
    {
        foreach (var process in _iteratedProcesses) process.OnIteratedProcess();
    }

    public virtual void OnIteratedProcess() => ProcessAll();
}
