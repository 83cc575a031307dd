namespace Norvane;

/// <summary>Named positions on an actor, such as a muzzle, a hand, or the source of smoke.</summary>
public class TransformRegistryDataSet : DataSet
{
    public struct Setup
    {
        public string TransformName;
        public Transform Transform;
    }

    [Authored] List<Setup> _transformSetups = [];
    readonly Dictionary<string, Transform> _dictionary = [];

    public Dictionary<string, Transform> Dictionary => _dictionary;

    public bool Contains(TransformKey key) => _dictionary.ContainsKey(key.TransformName);

    /// <summary>Throws if there is no transform with this name.</summary>
    public Transform Get(TransformKey key) => _dictionary.TryGetValue(key.TransformName, out var found)
        ? found
        : throw new KeyNotFoundException($"{Context?.name} has no transform called {key.TransformName}.");

    public void AddOrSet(TransformKey key, Transform transform) => _dictionary[key.TransformName] = transform;

    // All transforms of the actor are registered with their own names. Content can add others, or choose between transforms with the same
    // name.
    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (Actor is { } actor)
            foreach (var transform in actor.sceneObject.GetComponentsInChildren<Transform>(includeInactive: true))
                _dictionary[transform.name] = transform;
        foreach (var setup in _transformSetups) _dictionary[setup.TransformName] = setup.Transform;
    }
}
