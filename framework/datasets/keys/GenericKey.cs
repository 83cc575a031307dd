namespace Norvane;

/// <summary>
/// An asset that holds a string ID for an event, slot, group or tag. Tables are keyed by the ID, not by the asset, so two keys with the
/// same ID are interchangeable.
/// </summary>
public class GenericKey : DataAsset
{
    [Authored] string? _id;
    [Authored] bool _useAssetNameAsID = true;

    static GenericKey() => Statics.OnReset(() => onCreate = onDestroy = null);

    public static event Action<GenericKey>? onCreate;
    public static event Action<GenericKey>? onDestroy;

    /// <summary>If true, an editor should hide the ID field.</summary>
    public virtual bool HideIDString => _useAssetNameAsID;

    public virtual string ID
    {
        get => _useAssetNameAsID ? name : _id!;
        set
        {
            if (!_useAssetNameAsID) _id = value;
        }
    }

    protected override void WhenCreated() => onCreate?.Invoke(this);
    protected override void WhenDestroyed() => onDestroy?.Invoke(this);
}

/// <summary>Names the slot of a keyed data set.</summary>
public class DataSetKey : GenericKey
{
    [Authored] bool _fullTypeName;
    [Authored] string _dataSetType = "";

    public string DataSetType => _dataSetType;

    public void SetupKey(Type dataSetType, string givenName) => ID = givenName;
}

/// <summary>Names a child transform in an object's hierarchy.</summary>
public class TransformKey : GenericKey
{
    [Authored] string _transformName = "";

    public string TransformName => _transformName;
    public override bool HideIDString => true;

    public override string ID
    {
        get => _transformName;
        set => _transformName = value;
    }

    public Transform? FindInSceneObjectHierarchy(SceneObject sceneObject) => Find(sceneObject.transform);
    public Transform? FindInMainHierarchy(IActor main) => Find(main.transform);

    // Searches depth first, starting with the given transform itself.
    Transform? Find(Transform here)
    {
        if (here.name == _transformName) return here;
        foreach (var child in here.Children)
            if (Find(child) is { } found) return found;
        return null;
    }
}

public interface IBlackboardKey
{
    string BlackboardID { get; }
}

[Toolkit]
public class BlackboardKey : DataAsset, IBlackboardKey
{
    [Authored] string _blackboardId = "";
    [Authored] bool _doNotPersist;

    public string BlackboardID => _blackboardId;
    public bool DoNotPersist => _doNotPersist;

    public string VariableConfigKeyID
    {
        get => _blackboardId;
        set => _blackboardId = value;
    }
}

/// <summary>Names one kind of relation between actors; the asset itself is the identity.</summary>
public class RelationKey : DataAsset;

[Toolkit]
public class GenericKeyList : DataAsset
{
    [Authored] List<GenericKey> _genericKeys = [];

    public List<GenericKey> GenericKeys => _genericKeys;
}

/// <summary>One keyword of an item key, with its value given as text or as a key.</summary>
public struct KeywordInfo
{
    public GenericKey Key;
    [Authored] bool _useKeyForValue;
    public string StringValue;
    public GenericKey? ObjectValue;

    public readonly bool UseKeyForValue => _useKeyForValue;
    public readonly bool LacksValueKey => _useKeyForValue && !ObjectValue.IsAlive();
    public readonly string FinalValue => (!_useKeyForValue ? StringValue
        : LacksValueKey
            ? throw new KeyNotFoundException($"The keyword {Key.name} takes its value from a key, but has none. Set ObjectValue.")
        : ObjectValue!.ID) ?? "";
}

public interface IKeyProvider<out T>
{
    T Key { get; }
}

public abstract class KeyProviderAsset<T> : DataAsset, IKeyProvider<T>
{
    public abstract T Key { get; }
}
