using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>A value that is synced with one field of the player's cloud document.</summary>
public interface ISyncVar
{
    Type ValueType { get; }
    /// <summary>The value in the cloud's representation. For single values, setting it raises no event.</summary>
    object? BoxedValue { get; set; }
    string ValueTypeName { get; }
    /// <summary>True if the value has changed here since it was last uploaded or downloaded.</summary>
    bool IsDirty { get; set; }
}

public interface ISyncVar<TValue> : ISyncVar
{
    TValue Value { get; set; }
    /// <summary>Arguments: old value, new value.</summary>
    event Action<TValue, TValue>? onValueChanged;
}

/// <summary>A variable that notifies its data set of local changes.</summary>
public interface IContainerSyncDateUpdater
{
    ICloudDatabaseSynced? SyncedData { get; }
    void IntroduceDatabaseSynced(ICloudDatabaseSynced syncedData);
}

/// <summary>An element that knows the synced list it belongs to.</summary>
public interface ISyncListElement
{
    ISyncVar? BelongList { get; set; }
}

/// <summary>A changed variable, for logs and reports.</summary>
public record struct SyncVariableInfo(string AttributeName, string NewValue, string ValueType)
{
    public readonly JsonObject ToJSONNode() =>
        new() { [nameof(AttributeName)] = AttributeName, [nameof(NewValue)] = NewValue, [nameof(ValueType)] = ValueType };
    public override readonly string ToString() => $"AttributeName: {AttributeName}, NewValue: {NewValue}, ValueType: {ValueType}";
}

/// <summary>
/// Base class for a synced value. A change marks it for the next upload and updates the date of its data set, at most once per frame or
/// once per <see cref="MinTimeSpanToDeclareDataUpdated"/>.
/// </summary>
public abstract class SyncVar<TValue> : ISyncVar<TValue>, IContainerSyncDateUpdater
{
    [Authored] protected TValue _value = default!;
    [Authored] bool _isDirty;
    double _lastDataUpdatedTime;

    public event Action<TValue, TValue>? onValueChanged;

    public TValue Value
    {
        get => _value;
        set
        {
            var old = _value;
            var changed = IsChanged(old, value);
            _value = value;
            if (!changed) return;
            onValueChanged?.Invoke(old, value);
            IsDirty = true;
        }
    }

    public Type ValueType => typeof(TValue);
    public string ValueTypeName => typeof(TValue).Name;
    public virtual object? BoxedValue { get => _value; set => _value = (TValue)value!; }

    public bool IsDirty
    {
        get => _isDirty;
        set
        {
            if (value && !DoNotDeclareDataUpdatedOnDirty && Clock.NowExact - _lastDataUpdatedTime > MinTimeSpanToDeclareDataUpdated)
            {
                _lastDataUpdatedTime = Clock.NowExact;
                SyncedData?.DeclareLocalDataIsUpdated();
            }
            _isDirty = value;
        }
    }

    /// <summary>The minimum time between two updates of the data set's date, in seconds of game time.</summary>
    public float MinTimeSpanToDeclareDataUpdated { get; set; }
    /// <summary>If true, changes do not update the data set's date.</summary>
    public bool DoNotDeclareDataUpdatedOnDirty { get; set; }
    public ICloudDatabaseSynced? SyncedData { get; set; }

    public void IntroduceDatabaseSynced(ICloudDatabaseSynced syncedData) => SyncedData = syncedData;

    /// <summary>Sets the value from text. Text that cannot be parsed is logged and ignored.</summary>
    public abstract void ParseValue(string value);
    protected abstract bool IsChanged(TValue currentValue, TValue newValue);
}

/// <summary>Base class for synced values that accept other representations from the cloud, such as a 64-bit number or text.</summary>
public abstract class ConvertedSyncVar<TValue> : SyncVar<TValue> where TValue : struct
{
    public override object? BoxedValue
    {
        get => _value;
        set
        {
            if (TryConvert(value, out var converted)) _value = converted;
            else Log.Error($"Invalid type for {Kind}: {value?.GetType().Name}");
        }
    }

    public override void ParseValue(string value)
    {
        if (TryConvert(value, out var parsed)) Value = parsed;
        else Log.Error($"Failed to parse value to {TypeWord}, value: {value}");
    }

    protected virtual string Kind => GetType().Name;
    protected abstract string TypeWord { get; }
    protected virtual bool TryConvert(object? value, out TValue result) => SyncVarExtension.TryConvertTo(value, out result);
    protected override bool IsChanged(TValue currentValue, TValue newValue) =>
        !EqualityComparer<TValue>.Default.Equals(currentValue, newValue);
}

public class BoolSyncVar : ConvertedSyncVar<bool>
{
    protected override string TypeWord => "bool";

    public static explicit operator bool(BoolSyncVar variable) => variable.Value;
}

public class IntSyncVar : ConvertedSyncVar<int>
{
    protected override string TypeWord => "int";
}

public class LongSyncVar : ConvertedSyncVar<long>
{
    protected override string TypeWord => "long";
}

public class FloatSyncVar : ConvertedSyncVar<float>
{
    protected override string TypeWord => "float";

    protected override bool IsChanged(float currentValue, float newValue) =>
        !(MathF.Abs(newValue - currentValue) < MathF.Max(0.000001f * MathF.Max(MathF.Abs(currentValue), MathF.Abs(newValue)),
            8 * float.Epsilon));
}

public class DoubleSyncVar : ConvertedSyncVar<double>
{
    protected override string TypeWord => "double";
    protected override bool IsChanged(double currentValue, double newValue) => Math.Abs(currentValue - newValue) >= float.Epsilon;
}

public class StringSyncVar : SyncVar<string?>
{
    public override void ParseValue(string value) => Value = value;
    protected override bool IsChanged(string? currentValue, string? newValue) => currentValue != newValue;
}

public class EnumSyncVar<T> : ConvertedSyncVar<T> where T : struct, Enum
{
    protected override string Kind => "EnumSyncVar";
    protected override string TypeWord => typeof(T).Name;

    // Accepts names and numbers, including numbers without a member.
    protected override bool TryConvert(object? value, out T result)
    {
        result = default;
        return value is not null && Enum.TryParse(value.ToString(), out result);
    }
}

/// <summary>
/// A synced date, stored in ticks. Only an increase of more than 50 milliseconds counts as a change, and the data set is notified once
/// until the next upload.
/// </summary>
public class DateTimeSyncVar : ISyncVar<DateTime>, IContainerSyncDateUpdater
{
    static readonly TimeSpan _sameWithin = TimeSpan.FromMilliseconds(50);

    [Authored] long _value;
    [Authored] bool _isDirty;

    public event Action<DateTime, DateTime>? onValueChanged;

    public DateTime Value
    {
        get => new(Math.Clamp(_value, 0, DateTime.MaxValue.Ticks));
        set
        {
            var old = Value;
            _value = value.Ticks;
            if (!DetectChange(old, value)) return;
            onValueChanged?.Invoke(old, value);
            IsDirty = true;
        }
    }

    public Type ValueType => typeof(DateTime);
    public string ValueTypeName => nameof(Int64);

    public object? BoxedValue
    {
        get => _value;
        set
        {
            if (SyncVarExtension.TryConvertToLong(value, out var ticks)) _value = ticks;
            else Log.Error("Invalid type for DateTimeSyncVar: " + value?.GetType().Name);
        }
    }

    public bool IsDirty
    {
        get => _isDirty;
        set
        {
            if (value && !_isDirty) SyncedData?.DeclareLocalDataIsUpdated();
            _isDirty = value;
        }
    }

    public ICloudDatabaseSynced? SyncedData { get; set; }

    public void IntroduceDatabaseSynced(ICloudDatabaseSynced syncedData) => SyncedData = syncedData;

    public void ParseValue(string value) => Value = new(long.Parse(value));

    protected virtual bool DetectChange(DateTime currentValue, DateTime newValue) => newValue - currentValue > _sameWithin;
}
