namespace Norvane;

/// <summary>Untyped access to a variable.</summary>
public interface IVar : IDataSet
{
    Type ValueType { get; }
    object? BoxedValue { get; set; }
}

/// <summary>A shared value with a change event.</summary>
public interface IVar<T> : IVar
{
    T Value { get; set; }
    /// <summary>Raised when the value changes, with the owning actor (null for other contexts), the old value and the new value.</summary>
    event Action<IDataSetContext?, T, T> onValueChanged;
}

/// <summary>A data set that holds one value. It can also be looked up as <see cref="IVar{T}"/>.</summary>
public class Var<T> : DataSet, IVar<T>
{
    [Authored] T _value = default!;

    public event Action<IDataSetContext?, T, T>? onValueChanged;

    public virtual T Value
    {
        get => _value;
        set => HandleSetOperation(value);
    }

    public virtual Type ValueType => typeof(T);

    public virtual object? BoxedValue
    {
        get => _value;
        set => HandleSetOperation((T)value!);
    }

    protected virtual void HandleSetOperation(T newValue) => DefaultSetOperation(newValue);

    /// <summary>Always stores the value, but raises the event only if it changed.</summary>
    protected void DefaultSetOperation(T newValue)
    {
        var old = _value;
        var changed = DetectChange(old, newValue);
        _value = newValue;
        if (changed) onValueChanged?.Invoke(Actor, old, newValue);
    }

    protected virtual bool DetectChange(T currentValue, T newValue) => !EqualityComparer<T>.Default.Equals(currentValue, newValue);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<IVar<T>>(context);
    }
}

/// <summary>A variable that compares its values by reference. It can also be looked up as <see cref="Var{T}"/>.</summary>
public class RefVar<T> : Var<T> where T : class?
{
    protected override bool DetectChange(T currentValue, T newValue) => !ReferenceEquals(currentValue, newValue);

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        BindField<Var<T>>(context);
    }
}

public class BoolVar : Var<bool>;

public class IntVar : Var<int>;

public class FloatVar : Var<float>
{
    // NaN always counts as a change.
    protected override bool DetectChange(float currentValue, float newValue) => currentValue != newValue;
}

[Toolkit]
public class Vector3Var : Var<Vector3>
{
    const float SameWithin = 9.9999994e-11f;

    protected override bool DetectChange(Vector3 currentValue, Vector3 newValue)
    {
        var step = currentValue - newValue;
        return !(step.X * step.X + step.Y * step.Y + step.Z * step.Z < SameWithin);
    }
}

public class StringVar : RefVar<string?>;

/// <summary>An authored override: it replaces the current value only if <c>CanChange</c> is set.</summary>
public struct ChangeableArgument<T>
{
    public bool CanChange;
    public T Value;

    public readonly T Get(T inValue) => CanChange ? Value : inValue;
}

/// <summary>A mutable box through which listeners return a value to the caller.</summary>
public class DelegatedObject<T>
{
    public T? DelegateObject;
}
