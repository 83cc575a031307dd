namespace Norvane;

/// <summary>Where moments, and the spans between them, are looked up.</summary>
public interface IAnimationMomentHolder : IBindableData
{
    MomentWindowGroup GetWindowGroup(string id);
    MomentWindow GetWindow(string id);
    AnimPlayMoment GetMoment(string id);
    Dictionary<string, AnimPlayMoment> MomentDictionary { get; }
    Dictionary<string, MomentWindow> MomentWindowDict { get; }
    Dictionary<string, MomentWindowGroup> MomentWindowGroupDict { get; }
}

public interface ITarvosAnimationStateInfoHolder
{
    /// <summary>How far the animation is in its present round, from 0 to 1.</summary>
    double NormalizedTime { get; }
}

public interface IAnimationMomentHandler : IAnimationMomentHolder, ITarvosAnimationStateInfoHolder;

/// <summary>A named point of an animation, as a share of its length. It passes once a round.</summary>
public class AnimPlayMoment
{
    public string MomentID = "";
    public double Moment;
    [RunTime] public bool MomentPassed;

    public event Action<AnimPlayMoment>? onMomentPassed;

    public void ResetMoment() => MomentPassed = false;

    public void InvokeMomentIfNotPassed()
    {
        if (MomentPassed) return;
        MomentPassed = true;
        onMomentPassed?.Invoke(this);
    }
}

/// <summary>The same without a name, for whoever asks himself.</summary>
public record struct AnimPlayMomentTransient(double Moment)
{
    public bool MomentPassed { get; private set; }

    public void ResetMoment() => MomentPassed = false;
    public void InvokeMomentIfNotPassed() => MomentPassed = true;
}

/// <summary>Hears of a moment, perhaps only its first few times.</summary>
public class AnimPlayMomentTracker
{
    [Authored] string _momentID = "";
    /// <summary>How often it is told; always unless above 0.</summary>
    [Authored] int _maxCount = -1;
    IAnimationMomentHolder _momentHolder = null!;
    bool _registeredToMoment;
    IActor? _actor;
    int _count;

    public event Action<AnimPlayMoment>? onMoment;

    public IActor? Actor => _actor;

    public void OnGetData(IActor actor, IAnimationMomentHolder holder) => (_actor, _momentHolder) = (actor, holder);

    public void TryStartTracking()
    {
        if (_registeredToMoment) return;
        _count = 0;
        _momentHolder.GetMoment(_momentID).onMomentPassed += OnMoment;
        _registeredToMoment = true;
    }

    public void TryStopTracking()
    {
        if (!_registeredToMoment) return;
        _momentHolder.GetMoment(_momentID).onMomentPassed -= OnMoment;
        _registeredToMoment = false;
    }

    void OnMoment(AnimPlayMoment moment)
    {
        if (_maxCount <= 0 || ++_count <= _maxCount) onMoment?.Invoke(moment);
    }
}

/// <summary>The span between two moments; it can tick while it lasts.</summary>
public class MomentWindow
{
    [Authored] string _windowID = "";
    [Authored] string _startMomentID = "";
    [Authored] string _endMomentID = "";
    [Authored] bool _useUpdateWhileWindow;
    [Authored] ConfiguredUpdateField _updateWhileWindow = new();
    AnimPlayMoment _startMoment = null!, _endMoment = null!;
    IAnimationMomentHandler _momentHandler = null!;

    public event Action<MomentWindow>? whileWindowUpdate;
    public event Action<MomentWindow>? onStartMoment;
    public event Action<MomentWindow>? onEndMoment;

    public string WindowID => _windowID;
    public string StartMomentID => _startMomentID;
    public string EndMomentID => _endMomentID;
    public AnimPlayMoment StartMoment => _startMoment;
    public AnimPlayMoment EndMoment => _endMoment;

    public void Register(IAnimationMomentHandler handler)
    {
        _momentHandler = handler;
        (_startMoment, _endMoment) = (handler.GetMoment(_startMomentID), handler.GetMoment(_endMomentID));
        _startMoment.onMomentPassed += OnStart;
        _endMoment.onMomentPassed += OnEnd;
    }

    public void Unregister()
    {
        _startMoment.onMomentPassed -= OnStart;
        _endMoment.onMomentPassed -= OnEnd;
        StopTicking();
    }

    /// <summary>How far the animation is in the window: below 0 before it, from 1 on behind it.</summary>
    public double CalculateAndGetWindowPercentage() =>
        HMath.GetPercentage((float)_startMoment.Moment, (float)_endMoment.Moment, (float)_momentHandler.NormalizedTime);

    public bool IsInsideWindow() => CalculateAndGetWindowPercentage() is >= 0 and < 1;

    void OnStart(AnimPlayMoment moment)
    {
        onStartMoment?.Invoke(this);
        if (_useUpdateWhileWindow && _momentHandler is IConfiguredUpdateObject ticking) _updateWhileWindow.RegisterUpdate(ticking, OnUpdate);
    }

    void OnEnd(AnimPlayMoment moment)
    {
        onEndMoment?.Invoke(this);
        StopTicking();
    }

    void StopTicking()
    {
        if (_useUpdateWhileWindow && _momentHandler is IConfiguredUpdateObject ticking) _updateWhileWindow.UnregisterUpdate(ticking, OnUpdate);
    }

    void OnUpdate() => whileWindowUpdate?.Invoke(this);
}

/// <summary>Several windows that count as one.</summary>
public class MomentWindowGroup
{
    [Authored] string _groupID = "";
    [Authored] List<string> _groupedWindowIDs = [];
    IAnimationMomentHolder _momentState = null!;
    int _lastUpdateTime = -1;

    public event Action<MomentWindowGroup>? onFirstWindowStarted;
    public event Action<MomentWindowGroup>? onLastWindowEnded;
    /// <summary>At most once a frame, however many of the windows last.</summary>
    public event Action<MomentWindowGroup>? whileGroupUpdate;

    public string GroupID => _groupID;
    public List<string> GroupedWindowIDs => _groupedWindowIDs;

    public MomentWindow GetWindow(string id) => _momentState.GetWindow(id);

    public void Register(IAnimationMomentHolder holder)
    {
        _momentState = holder;
        foreach (var id in _groupedWindowIDs) GetWindow(id).whileWindowUpdate += OnUpdate;
        GetWindow(_groupedWindowIDs[0]).onStartMoment += OnStart;
        GetWindow(_groupedWindowIDs[^1]).onEndMoment += OnEnd;
    }

    public void Unregister()
    {
        foreach (var id in _groupedWindowIDs) GetWindow(id).whileWindowUpdate -= OnUpdate;
        GetWindow(_groupedWindowIDs[0]).onStartMoment -= OnStart;
        GetWindow(_groupedWindowIDs[^1]).onEndMoment -= OnEnd;
    }

    void OnStart(MomentWindow window) => onFirstWindowStarted?.Invoke(this);
    void OnEnd(MomentWindow window) => onLastWindowEnded?.Invoke(this);

    void OnUpdate(MomentWindow window)
    {
        if (_lastUpdateTime == Clock.Frame) return;
        whileGroupUpdate?.Invoke(this);
        _lastUpdateTime = Clock.Frame;
    }
}
