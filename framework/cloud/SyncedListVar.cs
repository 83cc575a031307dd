using System.Text.Json;

namespace Norvane;

/// <summary>
/// Base class for a synced list. It raises an event for each change. When a list from the cloud arrives, it reports which elements were
/// added and removed.
/// </summary>
public abstract class SyncedListVar<T> : IList<T>, ISyncVar<List<T>>, IContainerSyncDateUpdater
{
    static readonly bool _isTypeDerivedFromListElementType = typeof(ISyncListElement).IsAssignableFrom(typeof(T));

    [Authored] List<T> _value = [];
    [Authored] bool _isDirty;

    public event Action<T>? onElementAdded;
    public event Action<T>? onElementRemoved;
    /// <summary>Arguments: old element, new element.</summary>
    public event Action<T, T>? onElementChanged;
    public event Action? onListCleared;
    /// <summary>Raised after each change of elements, but not when the whole list is replaced.</summary>
    public event Action? onListChanged;
    public event Action<List<T>, List<T>>? onValueChanged;

    public int Count => _value.Count;
    public bool IsReadOnly => false;
    public Type ValueType => typeof(List<T>);
    public string ValueTypeName => "S";
    public ICloudDatabaseSynced? SyncedData { get; set; }

    public T this[int index]
    {
        get => _value[index];
        set
        {
            var old = _value[index];
            _value[index] = value;
            if (!DetectChange(old, value)) return;
            IsDirty = true;
            SetBelongList(old, null);
            SetBelongList(value, this);
            onElementChanged?.Invoke(old, value);
            onListChanged?.Invoke();
        }
    }

    /// <summary>Setting it replaces the list, and only raises <see cref="onValueChanged"/>.</summary>
    public List<T> Value
    {
        get => _value;
        set
        {
            var old = _value;
            _value = value ?? [];
            if (ReferenceEquals(value, old)) return;
            onValueChanged?.Invoke(old, _value);
            IsDirty = true;
        }
    }

    /// <summary>Setting it to an array or JSON from the cloud also raises an event for each element that was added or removed.</summary>
    public object? BoxedValue
    {
        get => _value;
        set
        {
            var old = _value;
            try
            {
                _value = value is string json ? JsonSerializer.Deserialize<List<T>>(json) ?? [] : [];
                if (value is not string)
                    TryAddAll(value as IEnumerable ?? throw new ArgumentException("Invalid value type: " + value?.GetType().Name));
            }
            catch
            {
                _value = old;
                throw;
            }
            NotifyChanges(old);
        }
    }

    public bool IsDirty
    {
        get => _isDirty;
        set
        {
            if (value) SyncedData?.DeclareLocalDataIsUpdated();
            _isDirty = value;
        }
    }

    public void IntroduceDatabaseSynced(ICloudDatabaseSynced syncedData)
    {
        SyncedData = syncedData;
        foreach (var item in _value) SetBelongList(item, this);
    }

    /// <summary>Sets <see cref="Value"/> from a JSON array. Unreadable text is logged and changes nothing.</summary>
    public void ParseValue(string value)
    {
        try { Value = JsonSerializer.Deserialize<List<T>>(value) ?? []; }
        catch (JsonException error) { Log.Exception(error); }
    }

    public void Add(T item) => Insert(_value.Count, item);

    public void Insert(int index, T item)
    {
        _value.Insert(index, item);
        SetBelongList(item, this);
        IsDirty = true;
        onElementAdded?.Invoke(item);
        onListChanged?.Invoke();
    }

    public bool Remove(T item)
    {
        var index = _value.IndexOf(item);
        if (index >= 0) RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index)
    {
        var item = _value[index];
        _value.RemoveAt(index);
        IsDirty = true;
        SetBelongList(item, null);
        onElementRemoved?.Invoke(item);
        onListChanged?.Invoke();
    }

    public void Clear()
    {
        if (_value.Count == 0) return;
        foreach (var item in _value) SetBelongList(item, null);
        _value.Clear();
        IsDirty = true;
        onListCleared?.Invoke();
        onListChanged?.Invoke();
    }

    public int IndexOf(T item) => _value.IndexOf(item);
    public bool Contains(T item) => _value.Contains(item);
    public void CopyTo(T[] array, int arrayIndex) => _value.CopyTo(array, arrayIndex);
    public List<T>.Enumerator GetEnumerator() => _value.GetEnumerator();
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => _value.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => _value.GetEnumerator();

    void TryAddAll(IEnumerable received)
    {
        foreach (var item in received)
            if (item is not null && !TryAddInstance(item)) Log.Error("Invalid item type: " + item.GetType().Name);
    }

    /// <summary>Adds an element from the cloud's array, unless it cannot be converted.</summary>
    protected virtual bool TryAddInstance(object item)
    {
        if (!SyncVarExtension.TryConvertTo<T>(item, out var converted)) return false;
        _value.Add(converted);
        return true;
    }

    protected abstract bool DetectChange(T currentValue, T newValue);

    void NotifyChanges(List<T> oldList)
    {
        onValueChanged?.Invoke(oldList, _value);
        var held = _value;
        foreach (var gone in oldList.FindAll(item => !held.Contains(item)))
        {
            onElementRemoved?.Invoke(gone);
            onListChanged?.Invoke();
        }
        foreach (var come in held.FindAll(item => !oldList.Contains(item)))
        {
            onElementAdded?.Invoke(come);
            onListChanged?.Invoke();
        }
        IsDirty = true;
    }

    static void SetBelongList(T item, ISyncVar? list)
    {
        if (_isTypeDerivedFromListElementType && item is ISyncListElement element) element.BelongList = list;
    }
}

public class IntListSyncVar : SyncedListVar<int>
{
    protected override bool DetectChange(int currentValue, int newValue) => currentValue != newValue;
}

public class StringListSyncVar : SyncedListVar<string>
{
    protected override bool DetectChange(string currentValue, string newValue) => currentValue != newValue;
}

/// <summary>Base class for synced lists of objects. Elements that are synced variables are updated to the cloud's value.</summary>
public abstract class RefListSyncVar<T> : SyncedListVar<T> where T : class
{
    protected abstract T CreateInstance();

    protected override bool TryAddInstance(object item)
    {
        if (!typeof(ISyncVar).IsAssignableFrom(typeof(T))) return base.TryAddInstance(item);
        try
        {
            var element = CreateInstance();
            ((ISyncVar)element).BoxedValue = item;
            Value.Add(element);
            return true;
        }
        catch (Exception) { return false; }
    }

    protected override bool DetectChange(T currentValue, T newValue) => !Equals(currentValue, newValue);
}
