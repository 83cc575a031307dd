namespace Norvane;

/// <summary>Marks framework objects that may be cast with <c>As</c>.</summary>
public interface ICastableInterface;

/// <summary>Marks everything that belongs to the framework.</summary>
public interface INorvaneObject;

/// <summary>Marks anything that can be installed or shared as data: data sets, pools, services.</summary>
public interface IBindableData : ICastableInterface, INorvaneObject;

public interface IEngineObjectInterface
{
    string name { get; }
}

/// <summary>What an actor or state offers of the component it is.</summary>
public interface IComponentInterface : ICastableInterface, IEngineObjectInterface
{
    SceneObject sceneObject { get; }
    Transform transform { get; }
    bool enabled { get; set; }
    T? GetComponent<T>();
    T[] GetComponents<T>();
    T? GetComponentInParent<T>();
    T[] GetComponentsInParent<T>();
    T? GetComponentInChildren<T>();
    T[] GetComponentsInChildren<T>();
    bool TryGetComponent<T>([NotNullWhen(true)] out T? found);
}

/// <summary>Something that is initialized once, whoever asks first.</summary>
public interface IInitializedBehaviour
{
    void InitializeIfNot();
}

public interface IRunningBehaviour
{
    void BeginIfNot();
    void StopIfNot();
}

/// <summary>Something whose run ends once, finished or cancelled.</summary>
public interface IFinishableBehaviour
{
    bool IsFinishedOrCancelled { get; }
    void CheckoutFinished(string eventID);
    void CheckoutCancelled(string eventID);
    /// <summary>Asks listeners to cancel, then cancels.</summary>
    void ForceCancel(string requestID);
}

/// <summary>An object that others initialize with what it works on.</summary>
public interface IInitializedNorvaneObject<in T>
{
    bool IsInitialized { get; set; }
    void Initialize(T with);
}

/// <summary>Points to another object, perhaps through further pointers.</summary>
public interface IReferencePointer<out T>
{
    T? Pointed { get; }
    /// <summary>The object at the end of the chain.</summary>
    T? GetFinal();
}

/// <summary>Gives a scene object its string ID.</summary>
public interface IIDDefiner
{
    string ID { get; set; }
}

public interface ITagContainer
{
    HashSet<string> Tags { get; }
}

public interface ITagDefiner
{
    string Tag { get; }
}

/// <summary>An object whose tags change while it runs.</summary>
public interface ITagOwner : IComponentInterface
{
    event Action<ITagOwner, string> onTagAdded;
    event Action<ITagOwner, string> onTagRemoved;
    event Action<ITagOwner, string> onTagsChanged;
    bool ContainsTag(string tag);
    void AddTag(string tag);
    void RemoveTag(string tag);
    /// <summary>Adds or removes the tag where that changes anything.</summary>
    void ModifyFlagTag(string t, bool flagValue);
}
