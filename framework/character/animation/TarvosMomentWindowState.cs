namespace Norvane;

/// <summary>
/// Base class for states that act during windows of the actor's animation. Windows that overlap count as one, which closes when the first
/// of them does.
/// </summary>
public abstract class TarvosMomentWindowState : InitializedMonoStateComponent
{
    [Authored, Resolved] DSGetter<IAnimationMomentHolder> _momentHolder = new();
    [Authored] List<string> _windowIDs = [];
    readonly List<MomentWindow> _windows = [];
    MomentWindow? _latestWindow;
    bool _isUpdating;

    /// <summary>The window that has started last.</summary>
    protected MomentWindow? LatestWindow => _latestWindow;

    protected override void OnInitialize(ISOPool? pool) { }

    protected override void OnEnter()
    {
        base.OnEnter();
        _momentHolder.RegisterOnChange(Actor, OnMomentHolderChanged);
        UntilExit(() => _momentHolder.UnregisterOnChange(Actor, OnMomentHolderChanged));
        Listen(_momentHolder.Data);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Listen(null);
        StopIfNot();
    }

    /// <summary>Called whenever a window starts, just before <see cref="OnBegin"/>.</summary>
    protected virtual void OnLatestWindowChanged() { }
    protected virtual void OnBegin() { }
    /// <summary>Called every frame between <see cref="OnBegin"/> and <see cref="OnStop"/>.</summary>
    protected virtual void OnUpdate() { }
    protected virtual void OnStop() { }

    void OnMomentHolderChanged(DataChangeArgs<IAnimationMomentHolder> change)
    {
        _momentHolder.TryGetDataSet(Actor);
        Listen(_momentHolder.Data);
        // Without animations, no window would ever end.
        if (_momentHolder.Data is null) StopIfNot();
    }

    void Listen(IAnimationMomentHolder? holder)
    {
        foreach (var window in _windows)
        {
            window.onStartMoment -= OnStartMoment;
            window.onEndMoment -= OnEndMoment;
        }
        _windows.Clear();
        if (holder is null) return;
        foreach (var id in _windowIDs)
        {
            var window = holder.GetWindow(id);
            window.onStartMoment += OnStartMoment;
            window.onEndMoment += OnEndMoment;
            _windows.Add(window);
        }
    }

    void OnStartMoment(MomentWindow window)
    {
        _latestWindow = window;
        OnLatestWindowChanged();
        if (_isUpdating) return;
        _isUpdating = true;
        OnBegin();
        RegisterUpdate(UpdateMode.Update, UpdateWhenWindow);
    }

    void OnEndMoment(MomentWindow window) => StopIfNot();

    void StopIfNot()
    {
        if (!_isUpdating) return;
        _isUpdating = false;
        UnregisterUpdate(UpdateMode.Update, UpdateWhenWindow);
        OnStop();
    }

    void UpdateWhenWindow()
    {
        if (_isUpdating) OnUpdate();
    }
}

/// <summary>Changes the speed of the actor's animation during a window, for weight in a blow.</summary>
public class TarvosMomentWindowAnimPlayerSlowMoState : TarvosMomentWindowState, IChecked
{
    /// <summary>The factor for the speed.</summary>
    [Authored] float _value = 1;
    [Authored, Resolved] DSGetter<TarvosAnimatedCharacterDataSet> _animatedCharacter = new();

    protected override void OnBegin()
    {
        base.OnBegin();
        Layer.Speed *= _value;
    }

    protected override void OnStop()
    {
        base.OnStop();
        Layer.Speed /= _value;
    }

    IEnumerable<string> IChecked.Faults()
    {
        if (_value == 0) yield return "An animation that stands still never leaves its window. Use a \"value\" above 0.";
    }

    AnimationLayer Layer => _animatedCharacter.Required.AnimPlayer!.Layer(0);
}
