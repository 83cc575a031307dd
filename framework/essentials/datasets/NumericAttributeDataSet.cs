namespace Norvane;

/// <summary>A number with limits, such as health, fuel, cargo or speed.</summary>
public interface INumericAttribute : IDataSet
{
    float FactorCurrent { get; }
    float GetFactor(string factorName);
    /// <summary>Sets the factor so that the current value becomes the given one.</summary>
    void SetFactorToForceCurrentValue(string factorName, float newCurrentValue) =>
        SetFactor(factorName, newCurrentValue - Current + GetFactor(factorName));
    void SetFactor(string factorName, float value);
    void RemoveFactor(string factorName);
    void ReturnToBaseValuesByCurrentPercentage();
    void SetCurrentMaximum();
    void SetCurrentMinimum();
    float CurrentPercentage { get; }
    float GetCurrentMinimum();
    float GetCurrentMaximum();
    event Action<IActor?> onAnyCurrentChanged;
    event Func<IActor?, float, float, float> onDelegateValue;
    void SetCurrentOverflowing(float value);
    event Action<IActor?, float, float> onCurrentChanged;
    float Current { get; set; }
    void ChangeCurrentKeepingFactors(float newBaseCurrentValue);
    bool IsMinimum => Current <= CurrentMin;
    bool IsMaximum => Current >= CurrentMax;
    event Action<IActor?, float, float> onMinimumReached;
    event Action<IActor?, float, float> onMaximumReached;
    event Action<IActor?, float, float> onCurrentMaxChanged;
    float CurrentMax { get; set; }
    event Action<IActor?, float, float> onCurrentMinChanged;
    float CurrentMin { get; set; }
    float Base { get; set; }
    float BaseMax { get; set; }
    float BaseMin { get; set; }
}

/// <summary>
/// A value between a minimum and a maximum. Named factors can be added and removed without a trace: the value is its own part plus all
/// factors, limited to the range. Can also be looked up as <see cref="INumericAttribute"/>.
/// </summary>
/// <remarks>
/// Listeners may change it again. So each change is stored completely before the events are raised: first that for a reached limit, then
/// that for the change.
/// </remarks>
public class NumericAttributeDataSet : DataSet, INumericAttribute
{
    record struct Factor(float Value, bool IsLeaving);

    [Authored] float _current = 100;
    [Authored("max")] float _currentMax = 100;
    [Authored("min")] float _currentMin;
    // If null, the initial values of the attribute are used.
    [Authored] float? _base;
    [Authored] float? _baseMax;
    [Authored] float? _baseMin;
    /// <summary>The value without its factors; null while there is no difference.</summary>
    float? _selfContribution;
    Dictionary<string, Factor>? _factors;
    float _factorCurrent;
    bool _minimumWasReached, _maximumWasReached;

    public NumericAttributeDataSet() { }

    public NumericAttributeDataSet(float current, float max, float min)
    {
        (_current, _currentMax, _currentMin) = (current, max, min);
        SettleBase();
    }

    public event Action<IActor?>? onAnyCurrentChanged;
    /// <summary>
    /// Can replace each new value. Arguments: actor, old value, proposed value. The result of the last handler is used, even if it is
    /// outside the limits.
    /// </summary>
    public event Func<IActor?, float, float, float>? onDelegateValue;
    public event Action<IActor?, float, float>? onCurrentChanged;
    public event Action<IActor?, float, float>? onMinimumReached;
    public event Action<IActor?, float, float>? onMaximumReached;
    public event Action<IActor?, float, float>? onCurrentMaxChanged;
    public event Action<IActor?, float, float>? onCurrentMinChanged;

    /// <summary>Setting it removes all factors.</summary>
    public float Current
    {
        get => _current;
        set
        {
            _factors?.Clear();
            _factorCurrent = 0;
            _selfContribution = null;
            ApplyCurrentChange(value);
        }
    }

    /// <summary>If the maximum is lowered, the current value is only limited at its next change.</summary>
    public float CurrentMax
    {
        get => _currentMax;
        set
        {
            SettleBase();
            ChangeLimit(ref _currentMax, value, onCurrentMaxChanged);
        }
    }

    public float CurrentMin
    {
        get => _currentMin;
        set
        {
            SettleBase();
            ChangeLimit(ref _currentMin, value, onCurrentMinChanged);
        }
    }

    public float Base { get => _base ?? _current; set => _base = value; }
    public float BaseMax { get => _baseMax ?? _currentMax; set => _baseMax = value; }
    public float BaseMin { get => _baseMin ?? _currentMin; set => _baseMin = value; }

    public bool IsMinimum => _current <= _currentMin;
    public bool IsMaximum => _current >= _currentMax;
    public float GetCurrentMinimum() => _currentMin;
    public float GetCurrentMaximum() => _currentMax;

    /// <summary>From 0 at the minimum to 1 at the maximum; 1 if both are equal.</summary>
    public float CurrentPercentage => HMath.GetPercentage(_currentMin, _currentMax, _current);

    public void SetCurrentMaximum() => Current = _currentMax;
    public void SetCurrentMinimum() => Current = _currentMin;

    /// <summary>Also raises the maximum if necessary.</summary>
    public void SetCurrentOverflowing(float value)
    {
        if (value > _currentMax) CurrentMax = value;
        Current = value;
    }

    /// <summary>Changes the attribute's own part without removing the factors.</summary>
    public void ChangeCurrentKeepingFactors(float newBaseCurrentValue)
    {
        _selfContribution = _factors is { Count: > 0 } ? newBaseCurrentValue : null;
        ApplyCurrentChange(newBaseCurrentValue + _factorCurrent);
    }

    public float FactorCurrent => _factorCurrent;
    public float GetFactor(string factorName) =>
        _factors is not null && _factors.TryGetValue(factorName, out var factor) ? factor.Value : 0;

    public void SetFactor(string factorName, float value)
    {
        _selfContribution ??= _current;
        (_factors ??= [])[factorName] = new(value, IsLeaving: false);
        ApplyFactors();
    }

    /// <summary>Sets the factor so that the current value becomes the given one.</summary>
    public void SetFactorToForceCurrentValue(string factorName, float newCurrentValue)
    {
        var others = _factorCurrent;
        if (_factors is not null && _factors.TryGetValue(factorName, out var factor) && !factor.IsLeaving) others -= factor.Value;
        SetFactor(factorName, newCurrentValue - (_selfContribution ?? _current) - others);
    }

    public void RemoveFactor(string factorName)
    {
        if (_factors is null || !_factors.TryGetValue(factorName, out var factor) || factor.IsLeaving) return;
        _selfContribution ??= _current;
        // Listeners to the change can still see the factor, and may set it again.
        _factors[factorName] = factor with { IsLeaving = true };
        ApplyFactors();
        if (_factors.TryGetValue(factorName, out factor) && factor.IsLeaving) _factors.Remove(factorName);
        if (_factors.Count == 0) _selfContribution = null;
    }

    /// <summary>Restores the base limits and keeps the percentage.</summary>
    public void ReturnToBaseValuesByCurrentPercentage()
    {
        var percentage = CurrentPercentage.Clamp01();
        CurrentMax = BaseMax;
        CurrentMin = BaseMin;
        Current = _currentMin + percentage * (_currentMax - _currentMin);
    }

    /// <summary>Sets limits and base values and sets the value to the maximum, without raising events.</summary>
    public void SetAll(float max, float min)
    {
        (_baseMax, _baseMin, _base) = (max, min, max);
        (_currentMax, _currentMin, _current) = (max, min, max);
        _selfContribution = null;
    }

    public void CopyAllFrom(NumericAttributeDataSet other)
    {
        (BaseMax, BaseMin) = (other.BaseMax, other.BaseMin);
        CopyCurrentFrom(other);
    }

    public void CopyCurrentFrom(NumericAttributeDataSet other)
    {
        CurrentMax = other.CurrentMax;
        CurrentMin = other.CurrentMin;
        Current = other.Current;
    }

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        SettleBase();
        BindField<INumericAttribute>(context);
    }

    void SettleBase()
    {
        _base ??= _current;
        _baseMax ??= _currentMax;
        _baseMin ??= _currentMin;
    }

    void ChangeLimit(ref float limit, float value, Action<IActor?, float, float>? changed)
    {
        var old = limit;
        limit = value;
        if (old == value) return;
        changed?.Invoke(Actor, old, value);
        onAnyCurrentChanged?.Invoke(Actor);
    }

    // Add them up from scratch, so that no rounding error remains when all factors have been removed.
    void ApplyFactors()
    {
        _factorCurrent = 0;
        foreach (var factor in _factors!.Values)
            if (!factor.IsLeaving) _factorCurrent += factor.Value;
        ApplyCurrentChange(_selfContribution!.Value + _factorCurrent);
    }

    void ApplyCurrentChange(float value)
    {
        SettleBase();
        var old = _current;
        value = value < _currentMin ? _currentMin : value > _currentMax ? _currentMax : value;
        if (onDelegateValue is not null) value = onDelegateValue(Actor, old, value);
        _current = value;

        CheckLimit(ref _minimumWasReached, _currentMin, old, value, onMinimumReached);
        CheckLimit(ref _maximumWasReached, _currentMax, old, value, onMaximumReached);
        if (value == old) return;
        onCurrentChanged?.Invoke(Actor, old, value);
        onAnyCurrentChanged?.Invoke(Actor);
    }

    // Raised once until the value leaves the limit, which may already happen in the event for the other limit.
    void CheckLimit(ref bool wasReached, float limit, float old, float value, Action<IActor?, float, float>? reached)
    {
        if (wasReached == (_current == limit)) return;
        wasReached = !wasReached;
        if (wasReached) reached?.Invoke(Actor, old, value);
    }
}

/// <summary>Gives an actor its attributes.</summary>
public class NumericAttributeListManifest : MBDataSetManifest
{
    [Authored] List<DSInstaller<NumericAttributeDataSet>> _attributeList = [];

    public override void OnInstallManifestData(IActor? actor)
    {
        foreach (var attribute in _attributeList)
        {
            attribute.InstallField(actor);
            attribute.BindField<INumericAttribute>(actor);
        }
    }
}
