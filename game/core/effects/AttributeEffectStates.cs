namespace Blastrix;

/// <summary>
/// Base class for states through which an effect changes an attribute of its target. Does nothing if the target has no such attribute.
/// </summary>
public abstract class AttributeEffectState : MonoStateComponent
{
    [Authored] protected DSGetter<EffectApplierDataset> _applier = new();
    [Authored] DSGetter<IAttributeModificationHandler> _handle = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    /// <summary>Null if the target has no such attribute.</summary>
    protected IAttributeModificationHandler? Handler { get; private set; }

    protected override void OnEnter()
    {
        base.OnEnter();
        Handler = _handle.TryGetDataSet(Actor) ? _handle.Data : null;
    }

    protected AttributeModificationArgs Request(float amount, bool isFactor = false, bool movesMaximum = false) =>
        _applier.GetDataSet(Actor)!.Request(amount, isFactor, movesMaximum);
}

/// <summary>Changes the attribute once and permanently: a hit, a cure.</summary>
public class FloatApplierState : AttributeEffectState
{
    [Authored] DSGetter<FloatEffectDataset> _floatApplier = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        Handler?.RequestHandle(Request(_floatApplier.GetDataSet(Actor)!.Value));
        FinishIfNot();
    }
}

/// <summary>Changes the attribute while the effect runs: a boost.</summary>
public class FloatFactorApplierState : AttributeEffectState
{
    [Authored] DSGetter<FloatEffectDataset> _floatApplier = new();
    [Authored] bool _increaseMaxValue;
    AttributeModificationArgs? _attributeModification;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Handler is { } handler)
        {
            var entry = Entry;
            var request = _attributeModification = Request(_floatApplier.GetDataSet(Actor)!.Value, isFactor: true, _increaseMaxValue);
            handler.RequestHandle(request);
            // The change itself may have ended the effect, before OnExit knew the request.
            if (entry != Entry) handler.RequestRemove(request);
        }
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_attributeModification is not null) Handler!.RequestRemove(_attributeModification);
        _attributeModification = null;
    }
}

/// <summary>Changes the attribute permanently in steps: a burn.</summary>
public class FloatOverTimeApplierState : AttributeEffectState
{
    [Authored] DSGetter<FloatOverTimeEffectDataset> _floatApplier = new();
    Routine? _coroutine;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Handler is null) FinishIfNot();
        else _coroutine = StartRoutine(Apply(_floatApplier.GetDataSet(Actor)!));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_coroutine);
    }

    IEnumerator Apply(FloatOverTimeEffectDataset change)
    {
        if (change.InitialDelay > 0) yield return Wait.Seconds(change.InitialDelay);
        var entry = Entry;
        var timer = new Timer(change.AdditionInterval);
        while (entry == Entry)
        {
            if (!timer.Tick())
            {
                timer.Reset();
                Handler!.RequestHandle(Request(change.AdditionInterval * change.ValueAdditionPerSecond));
            }
            yield return null;
        }
    }
}

/// <summary>Raises a boost evenly to its full value and keeps it while the effect runs.</summary>
[Toolkit]
public class FloatOverTimeFactorApplierState : AttributeEffectState
{
    [Authored] DSGetter<FloatEffectDataset> _floatApplier = new();
    [Authored] float _duration;
    [Authored] float _initialDelay;
    [Authored] bool _increaseMaxValue;
    AttributeModificationArgs? _attributeModification;
    Routine? _coroutine;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Handler is not null) _coroutine = StartRoutine(Grow(_floatApplier.GetDataSet(Actor)!.Value));
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_coroutine);
        if (_attributeModification is not null) Handler!.RequestRemove(_attributeModification);
        _attributeModification = null;
    }

    IEnumerator Grow(float value)
    {
        if (_initialDelay > 0) yield return Wait.Seconds(_initialDelay);
        var (entry, handler) = (Entry, Handler!);
        var request = _attributeModification = Request(0, isFactor: true, _increaseMaxValue);
        var start = Clock.Now;
        while (entry == Entry && Clock.Now < start + _duration)
        {
            handler.RequestRemove(request);
            request.ReinitializeValues(value * ((Clock.Now - start) / _duration).Clamp01());
            handler.RequestHandle(request);
            if (entry != Entry) handler.RequestRemove(request);
            yield return null;
        }
    }
}

/// <summary>Raises an event with the change and leaves the rest to the listeners.</summary>
[Toolkit]
public class NumericAttributeEffectApplierState : MonoStateComponent
{
    [Authored] DSGetter<EffectApplierDataset> _applier = new();
    [Authored] DSGetter<FloatEffectDataset> _floatApplier = new();
    [Authored] EventField<AttributeModificationArgs> _modifyEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _modifyEvent.Raise(Actor, _applier.GetDataSet(Actor)!.Request(_floatApplier.GetDataSet(Actor)!.Value));
        FinishIfNot();
    }
}
