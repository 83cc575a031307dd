namespace Norvane;

/// <summary>Provides moments and time windows by name.</summary>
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
    /// <summary>The position in the current loop, from 0 to 1.</summary>
    double NormalizedTime { get; }
}

public interface IAnimationMomentHandler : IAnimationMomentHolder, ITarvosAnimationStateInfoHolder;

/// <summary>A named point in an animation, as a share of its length. It is raised once per loop.</summary>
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

/// <summary>A moment without a name, for code that checks it directly.</summary>
public record struct AnimPlayMomentTransient(double Moment)
{
    public bool MomentPassed { get; private set; }

    public void ResetMoment() => MomentPassed = false;
    public void InvokeMomentIfNotPassed() => MomentPassed = true;
}

/// <summary>Calls back at a moment, optionally only the first few times.</summary>
public class AnimPlayMomentTracker
{
    [Authored] string _momentID = "";
    /// <summary>The maximum number of calls; unlimited unless above 0.</summary>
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

/// <summary>The time between two moments. It can raise an event every frame.</summary>
public class MomentWindow
{
    [Authored] string _windowID = "";
    [Authored] string _startMomentID = "";
    [Authored] string _endMomentID = "";
    [Authored] bool _useUpdateWhileWindow;
    [Authored] ConfiguredUpdateField? _updateWhileWindow;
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
    /// <summary>True from the start moment until the end moment, or until the animation is interrupted.</summary>
    public bool IsOpen { get; private set; }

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
        CloseIfOpen();
    }

    /// <summary>Ends the window early, because its animation does not continue. Otherwise an interrupted blow would hit for ever.</summary>
    public void CloseIfOpen()
    {
        if (!IsOpen) return;
        IsOpen = false;
        onEndMoment?.Invoke(this);
        StopTicking();
    }

    /// <summary>Returns the position in the window: below 0 before it, 1 or more after it.</summary>
    public double CalculateAndGetWindowPercentage() =>
        HMath.GetPercentage((float)_startMoment.Moment, (float)_endMoment.Moment, (float)_momentHandler.NormalizedTime);

    public bool IsInsideWindow() => CalculateAndGetWindowPercentage() is >= 0 and < 1;

    void OnStart(AnimPlayMoment moment)
    {
        IsOpen = true;
        onStartMoment?.Invoke(this);
        // A listener may have interrupted the animation.
        if (IsOpen && _useUpdateWhileWindow && _momentHandler is IConfiguredUpdateObject ticking)
            _updateWhileWindow!.RegisterUpdate(ticking, OnUpdate);
    }

    void OnEnd(AnimPlayMoment moment)
    {
        IsOpen = false;
        onEndMoment?.Invoke(this);
        StopTicking();
    }

    void StopTicking()
    {
        if (_useUpdateWhileWindow && _momentHandler is IConfiguredUpdateObject ticking)
            _updateWhileWindow!.UnregisterUpdate(ticking, OnUpdate);
    }

    void OnUpdate() => whileWindowUpdate?.Invoke(this);
}

/// <summary>Several windows that are treated as one.</summary>
public class MomentWindowGroup
{
    [Authored] string _groupID = "";
    [Authored] List<string> _groupedWindowIDs = [];
    IAnimationMomentHolder _momentState = null!;
    int _lastUpdateTime = -1;

    public event Action<MomentWindowGroup>? onFirstWindowStarted;
    public event Action<MomentWindowGroup>? onLastWindowEnded;
    /// <summary>Raised at most once per frame, even if several windows are active.</summary>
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
