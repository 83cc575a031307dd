namespace Norvane;

public interface IEngineObjectInterface
{
    string name { get; }
}

/// <summary>The component members that are reachable through an actor or state interface.</summary>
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
