namespace Norvane;

/// <summary>Where a getter looks for its data set, relative to the context that it is resolved with.</summary>
public enum DataSetAddressType
{
    Context = 0,
    ContextUser = 1,
    ContextRelative = 2,
    ContextUserRelative = 3,
    Global = 4,
    UserOfUser = 5,
    FinalUser = 6,
    /// <summary>The first member of a global actor group.</summary>
    GlobalTag = 7,
    FinalUserRelative = 8,
    /// <summary>The actor held by an actor variable of the context.</summary>
    ActorVariable = 9,
    ActorVariableStack = 10,
    AssignedItem = 11,
    ContextGetter = 12,
    /// <summary>The context itself or the nearest of its users that has the data set.</summary>
    ContextOrUsers = 13,
}

/// <summary>A path through actor variables.</summary>
public class ActorKeyStack : DataAsset
{
    [Authored] DataSetKey[] _stack = [];

    public DataSetKey[] Stack => _stack;

    /// <summary>Returns the actor at the end of the path or, if a step is missing, the last one reached.</summary>
    public IActor? GetStackActor(IDataSetContext context)
    {
        IActor? reached = null;
        foreach (var key in _stack)
        {
            if ((reached ?? context).TryGetDataSet<IVar<IActor>>(key.ID) is not { } variable) break;
            if (variable.Value is not { } next) return reached;
            reached = next;
        }
        return reached;
    }
}

/// <summary>
/// The base class of getters: an authored address, install type and key. Every call does a new lookup. The last result is kept in <see
/// cref="Data"/> and <see cref="Required"/>.
/// </summary>
public abstract class DataAddress<TData>(DataSetInstallType installType, DataSetAddressType addressType) : IDataGetter, ILoaded
    where TData : class
{
    [Authored] protected bool _isOptional;
    [Authored] DataSetInstallType _installType = installType;
    [Authored("address")] DataSetAddressType _addressType = addressType;
    [Authored("key"), Brief] GenericKey? _dictionaryKey;
    [Authored("group")] GenericKey? _groupTag;
    [Authored] int _index;
    [Authored] int _userDepth;
    [Authored] AssetRelationStack? _relationStack;
    [Authored] ActorKeyStack? _actorKeyStack;
    [Authored] DataSetKey? _actorVariableKey;
    [Authored] IContextGetter? _contextGetter;
    TData? _data;
    Component? _owner;
    GetterField? _ownerField;

    /// <summary>The result of the last lookup; null if it found nothing.</summary>
    public TData? Data => _data;
    /// <summary>The result of the last lookup. Throws if there is none, naming the blueprint, component, field and key.</summary>
    public TData Required => _data ?? throw Missing();
    public bool HasData => _data is not null;
    public Type DataType => typeof(TData);
    public DataSetAddressType AddressType => _addressType;
    public DataSetInstallType InstallType => _installType;
    public bool IsOptional => _isOptional;
    public bool IsDirect => _installType == DataSetInstallType.Single;
    public bool IsDictionary => _installType == DataSetInstallType.Key;
    public bool IsIndex => _installType == DataSetInstallType.Index;
    public GenericKey? DictionaryKey { get => _dictionaryKey; set => _dictionaryKey = value; }

    /// <summary>Looks up the data set. Throws if there is none, unless the getter is optional.</summary>
    public TData? GetDataSet(IDataSetContext? context)
    {
        // A fast path for the most common case.
        if (_addressType == DataSetAddressType.Context && IsDirect && context is Actor { IsInstance: true }
            && ContextDataSetRegistry<TData>.Find(context) is { } own)
            return _data = own;
        if (_addressType == DataSetAddressType.Global)
        {
            if (IsIndex) return NotSupported();
            return _data = _isOptional
                ? IsDirect ? DataSetRegistry<TData>.TryGetGlobalData() : DataSetRegistry<TData>.TryGetGlobalData(_dictionaryKey!.ID)
                : IsDirect ? DataSetRegistry<TData>.GetGlobalData() : DataSetRegistry<TData>.GetGlobalData(_dictionaryKey!.ID);
        }
        var target = TargetOf(context);
        return _data = _installType switch
        {
            DataSetInstallType.Single => _isOptional ? target.TryGetDataSet<TData>() : target.GetDataSet<TData>(),
            DataSetInstallType.Key =>
                _isOptional ? target.TryGetDataSet<TData>(_dictionaryKey!.ID) : target.GetDataSet<TData>(_dictionaryKey!.ID),
            _ => target.GetDataSet<TData>(_index),
        };
    }

    /// <summary>Looks up the data set and returns whether it exists. Still throws if the address leads to no context.</summary>
    public bool TryGetDataSet(IDataSetContext? context)
    {
        if (_addressType == DataSetAddressType.Global)
        {
            if (IsIndex) return NotSupported() is not null;
            return IsDirect ? DataSetRegistry<TData>.TryGetGlobalData(out _data)
                : DataSetRegistry<TData>.TryGetGlobalData(_dictionaryKey!.ID, out _data);
        }
        return TryGetFrom(TargetOf(context), out _data);
    }

    /// <inheritdoc cref="TryGetDataSet(IDataSetContext?)"/>
    public bool TryGetDataSet(IDataSetContext? context, [NotNullWhen(true)] out TData? data)
    {
        var isFound = TryGetDataSet(context);
        data = _data;
        return isFound;
    }

    /// <summary>Drops the cached data set, for a getter that outlives the scene it read from.</summary>
    public void Forget() => _data = null;

    /// <summary>Returns the context that the address leads to.</summary>
    public IDataSetContext? GetAddressMain(IDataSetContext? selfMain)
    {
        switch (_addressType)
        {
            case DataSetAddressType.ContextUser: return selfMain!.UserContext;
            case DataSetAddressType.ContextRelative: return ContextWalk.RelativeOf(selfMain!, _relationStack!);
            case DataSetAddressType.ContextUserRelative: return ContextWalk.RelativeOf(selfMain!.UserContext!, _relationStack!);
            case DataSetAddressType.UserOfUser:
                if (!HMainExtension.GetUserAtDepth(selfMain!, _userDepth, out var user, out _)) Log.Error("Depth not found!");
                return user;
            case DataSetAddressType.FinalUser: return HMainExtension.GetFinalUser(selfMain!);
            case DataSetAddressType.GlobalTag: return GetGlobalList(_groupTag!.ID)?.FirstOrDefault();
            case DataSetAddressType.FinalUserRelative:
                return ContextWalk.RelativeOf(HMainExtension.GetFinalUser(selfMain!), _relationStack!);
            case DataSetAddressType.ActorVariable: return selfMain!.GetDataSet<IVar<IActor>>(_actorVariableKey!.ID).Value;
            case DataSetAddressType.ActorVariableStack: return _actorKeyStack!.GetStackActor(selfMain!);
            case DataSetAddressType.AssignedItem:
                OnAssignedItemAsked();
                return selfMain;
            case DataSetAddressType.ContextGetter: return _contextGetter!.GetAddressMain(selfMain!);
            case DataSetAddressType.ContextOrUsers: return FindInSelfOrUsers(selfMain);
            default: return selfMain;
        }
    }

    public static List<IActor>? GetGlobalList(string id) => ActorUtility.GetGlobalList(id);

    protected virtual void OnAssignedItemAsked() { }

    // A key in the content file implies the Key install type.
    void ILoaded.WhenLoaded()
    {
        if (IsDirect && _dictionaryKey.IsAlive()) _installType = DataSetInstallType.Key;
    }

    void IDataGetter.SetOwner(Component owner, GetterField field) => (_owner, _ownerField) = (owner, field);

    void IDataGetter.Resolve(IDataSetContext? context, bool optional)
    {
        try
        {
            if (optional) TryGetDataSet(context);
            else GetDataSet(context);
        }
        catch (Exception cause) { throw Missing(cause); }
    }

    protected string? KeyID => _dictionaryKey?.ID;
    protected int Index => _index;
    protected bool IsGlobal => _addressType == DataSetAddressType.Global;

    protected IDataSetContext TargetOf(IDataSetContext? context) =>
        GetAddressMain(context)
            ?? throw new InvalidOperationException(
                $"The address {_addressType} leads to no context from {context?.name ?? "nowhere"} ({typeof(TData).Name}).");

    bool TryGetFrom(IDataSetContext context, [NotNullWhen(true)] out TData? data) => _installType switch
    {
        DataSetInstallType.Single => context.TryGetDataSet(out data),
        DataSetInstallType.Key => context.TryGetDataSet(_dictionaryKey!.ID, out data),
        _ => context.TryGetDataSet(_index, out data),
    };

    IDataSetContext? FindInSelfOrUsers(IDataSetContext? start)
    {
        for (var at = start; at is not null; at = at.UserContext)
        {
            if (TryGetFrom(at, out _)) return at;
            if (ReferenceEquals(at.UserContext, start)) return null;
        }
        return null;
    }

    InvalidOperationException Missing(Exception? cause = null)
    {
        if (_owner is null) FindOwner();
        var place = _owner is null ? "A getter" : $"{PathOf(_owner.transform)}: {_owner.GetType().Name}.{_ownerField!.Name}";
        var type = typeof(TData) is { GenericTypeArguments: [var value] } ? $"{typeof(TData).Name.Split('`')[0]}<{value.Name}>"
            : typeof(TData).Name;
        var key = IsDictionary ? $" with key \"{KeyID}\"" : IsIndex ? $" at index {_index}" : "";
        var advice = cause is null && _ownerField?.Resolved is null
            ? "Resolve the getter before using it, and check that the data set is installed."
            : "Install the data set there, or correct the getter's key or address.";
        return new($"{place} has no {type}{key} at address {_addressType}. {advice}", cause);
    }

    // Only states register themselves with their getters. For an error message, searching the scenes is acceptable.
    void FindOwner()
    {
        foreach (var component in Objects.FindAll<Component>())
            foreach (var field in GetterField.Of(component.GetType()))
                if (ReferenceEquals(field.GetterOn(component), this)) (_owner, _ownerField) = (component, field);
    }

    // Clones are named after their blueprint, so the path shows which one to open.
    static string PathOf(Transform at) => (at.Parent is { } parent ? PathOf(parent) + "/" : "") + at.name.Replace("(Clone)", "");

    static TData? NotSupported()
    {
        Log.Error("Not supported!");
        return null;
    }
}

/// <summary>An authored reference to a data set that a component needs.</summary>
public sealed class DSGetter<T>(DataSetInstallType installType, DataSetAddressType addressType) : DataAddress<T>(installType, addressType)
    where T : class
{
    public DSGetter() : this(DataSetInstallType.Single, DataSetAddressType.Context) { }

    public static DSGetter<T> SingleGlobal() => new(DataSetInstallType.Single, DataSetAddressType.Global);
    public static DSGetter<T> Global(DataSetInstallType installType) => new(installType, DataSetAddressType.Global);

    /// <summary>Passes the action to the context, which looks up the data set itself and ignores the address.</summary>
    public void ExecuteDataSetAction(IDataSetActionExecutioner context, Action<T>? action)
    {
        if (IsDirect) context.ExecuteDataSetAction(action);
        else if (IsDictionary) context.ExecuteDataSetAction(KeyID!, action);
        else context.ExecuteDataSetAction(Index, action);
    }

    /// <summary>Installs a data set at the getter's address. Like reading, throws if the address leads to no context.</summary>
    public void ChangeData(IDataSetContext? context, T? data)
    {
        if (IsIndex) return;
        var target = IsGlobal ? null : TargetOf(context);
        if (IsDirect) DataSetRegistry<T>.SetData(target, data);
        else DataSetRegistry<T>.SetData(target, data, KeyID!);
    }

    /// <summary>Subscribes on the given context, ignoring the address, or on the global store if the context is null.</summary>
    public void RegisterOnChange(IDataSetContext? context, Action<DataChangeArgs<T>> action)
    {
        if (IsDirect) DataSetRegistry<T>.RegisterDataChanged(context, action);
        else if (IsDictionary) DataSetRegistry<T>.RegisterDataChanged(context, KeyID!, action);
    }

    public void UnregisterOnChange(IDataSetContext? context, Action<DataChangeArgs<T>> action)
    {
        if (IsDirect) DataSetRegistry<T>.UnRegisterDataChanged(context, action);
        else if (IsDictionary) DataSetRegistry<T>.UnRegisterDataChanged(context, KeyID!, action);
    }

    protected override void OnAssignedItemAsked() => Log.Info("Use ItemDSGetter");
}

/// <summary>Getters that are resolved together.</summary>
public class NorqDataSetGetterList<T> where T : class
{
    public List<DSGetter<T>> List = [];

    public void GetDataSet(IDataSetContext? context)
    {
        foreach (var getter in List) getter.GetDataSet(context);
    }
}

/// <summary>Untyped access to a variable getter.</summary>
public interface IDataSetVarGetter
{
    GenericKey? DictionaryKey { get; }
    void GetBoxed(IDataSetContext? context);
    IVar? BoxedVariable { get; }
}

/// <summary>An authored reference to a variable, with shortcuts to its value and change event.</summary>
public sealed class DSVarGetter<T>(DataSetInstallType installType, DataSetAddressType addressType)
    : DataAddress<IVar<T>>(installType, addressType), IDataSetVarGetter
{
    public DSVarGetter() : this(DataSetInstallType.Single, DataSetAddressType.Context) { }

    public static DSVarGetter<T> Optional() => new() { _isOptional = true };
    public static DSVarGetter<T> SingleGlobal() => new(DataSetInstallType.Single, DataSetAddressType.Global);

    public IVar? BoxedVariable => Data;

    public T Value
    {
        get => Required.Value;
        set => Required.Value = value;
    }

    public event Action<IDataSetContext?, T, T> onValueChanged
    {
        add => Required.onValueChanged += value;
        remove => Required.onValueChanged -= value;
    }

    public IVar<T>? Get(IDataSetContext? context) => GetDataSet(context);
    public void GetBoxed(IDataSetContext? context) => GetDataSet(context);

    /// <summary>Sets the value if the variable was found.</summary>
    public bool TrySet(T value)
    {
        if (Data is null) return false;
        Data.Value = value;
        return true;
    }
}
