namespace Blastrix;

/// <summary>Something that keeps an effect running, such as a timer. It only counts while <see cref="CanDelegate"/> is true.</summary>
public interface IDelegationObject
{
    /// <summary>In a sequence, higher priorities come first.</summary>
    int Priority { get; }
    bool CanDelegate { get; set; }
    /// <summary>Raised when it no longer keeps the effect running.</summary>
    event Action<IDelegationObject> DelegationEnded;
}

/// <summary>Ends when everything registered has ended. The entries run in parallel or in sequence.</summary>
public class DelegationClass
{
    readonly List<IDelegationObject> _delegatingObjects = [];
    [Authored] bool _isSequenced;

    [RunTime] public Action<DelegationClass>? onDelegationEnded;

    public DelegationClass() { }

    public DelegationClass(bool isSequenced, Action<DelegationClass>? onDelegationEnded) =>
        (_isSequenced, this.onDelegationEnded) = (isSequenced, onDelegationEnded);

    public IReadOnlyList<IDelegationObject> DelegatingObjects => _delegatingObjects;
    /// <summary>The current entry of a sequence.</summary>
    public IDelegationObject? SequencedDelegatingObject { get; private set; }
    public bool DelegationStarted { get; private set; }
    public bool IsDelegating => _delegatingObjects.Count > 0;

    public bool IsSequenced
    {
        get => _isSequenced;
        set
        {
            if (DelegationStarted) Log.Error("Can not change sequence option after delegation started");
            else _isSequenced = value;
        }
    }

    public void Register(IDelegationObject obj)
    {
        obj.CanDelegate = false;
        _delegatingObjects.AddToOrderedList(obj, other => other.Priority);
        obj.DelegationEnded += UnRegister;
        if (DelegationStarted && !_isSequenced) obj.CanDelegate = true;
    }

    public void UnRegister(IDelegationObject obj)
    {
        if (!_delegatingObjects.Remove(obj)) return;
        obj.DelegationEnded -= UnRegister;
        if (!DelegationStarted) return;
        if (_delegatingObjects.Count == 0) End();
        else if (obj == SequencedDelegatingObject) GiveTurn();
    }

    public void BeginDelegation()
    {
        if (DelegationStarted) return;
        DelegationStarted = true;
        if (_delegatingObjects.Count == 0) End();
        else if (_isSequenced) GiveTurn();
        else
            // An entry can end as soon as it may count, so iterate over a copy.
            foreach (var obj in _delegatingObjects.ToArray())
                if (DelegationStarted && _delegatingObjects.Contains(obj)) obj.CanDelegate = true;
    }

    /// <summary>Removes all entries without raising the end event.</summary>
    public void Clear()
    {
        DelegationStarted = false;
        SequencedDelegatingObject = null;
        while (_delegatingObjects.Count > 0)
        {
            var obj = _delegatingObjects[^1];
            _delegatingObjects.RemoveAt(_delegatingObjects.Count - 1);
            obj.DelegationEnded -= UnRegister;
            obj.CanDelegate = false;
        }
    }

    void GiveTurn()
    {
        SequencedDelegatingObject = _delegatingObjects[0];
        SequencedDelegatingObject.CanDelegate = true;
    }

    void End()
    {
        SequencedDelegatingObject = null;
        DelegationStarted = false;
        onDelegationEnded?.Invoke(this);
    }
}

/// <summary>Keeps an effect running for some seconds of game time.</summary>
public class TimerDelegation(float duration) : Timer(duration), IDelegationObject
{
    bool _canDelegate;

    public int Priority { get; set; }
    public event Action<IDelegationObject>? DelegationEnded;

    public bool CanDelegate
    {
        get => _canDelegate;
        set
        {
            if (_canDelegate == value) return;
            _canDelegate = value;
            if (value) StaticUpdater.onUpdate += Advance;
            else StaticUpdater.onUpdate -= Advance;
        }
    }

    void Advance()
    {
        if (Tick()) return;
        StaticUpdater.onUpdate -= Advance;
        DelegationEnded?.Invoke(this);
    }
}

/// <summary>Keeps an effect running until it is ended by code.</summary>
public class SimpleDelegationObject(int priority) : IDelegationObject
{
    bool _canDelegate;

    public int Priority => priority;
    public event Action<IDelegationObject>? DelegationEnded;
    public event Action? DelegationStarted;

    public bool CanDelegate
    {
        get => _canDelegate;
        set
        {
            if (_canDelegate == value) return;
            _canDelegate = value;
            if (value) DelegationStarted?.Invoke();
        }
    }

    public void EndDelegation() => DelegationEnded?.Invoke(this);
}
