namespace Norvane;

/// <summary>Keeps one global instance per blueprint, created on first request and kept across scenes.</summary>
public static class GlobalBlueprints
{
    static readonly Dictionary<SceneObject, SceneObject> _instances = [];

    static GlobalBlueprints() => Statics.OnReset(_instances.Clear);

    public static bool Contains(SceneObject template) => _instances.ContainsKey(template);

    /// <summary>Returns the blueprint's global instance. An object that is not a blueprint is returned unchanged.</summary>
    [return: NotNullIfNotNull(nameof(template))]
    public static SceneObject? GetOrAdd(SceneObject? template)
    {
        if (template is null || !template.IsBlueprint) return template;
        if (_instances.TryGetValue(template, out var present)) return present;

        var instance = Objects.Clone(template);
        Scenes.Keep(instance);
        var mark = instance.AddComponent<GlobalBlueprintInstance>();
        mark.Blueprint = template;
        mark.onDestroyed += OnInstanceDestroyed;
        return _instances[template] = instance;
    }

    [return: NotNullIfNotNull(nameof(sceneObject))]
    public static SceneObject? CheckAndGetIfStaticBlueprintInstance(SceneObject? sceneObject) => GetOrAdd(sceneObject);

    static void OnInstanceDestroyed(GlobalBlueprintInstance instance)
    {
        instance.onDestroyed -= OnInstanceDestroyed;
        _instances.Remove(instance.Blueprint);
    }
}

/// <summary>Marks a global instance and reports its destruction.</summary>
public class GlobalBlueprintInstance : Component
{
    [RunTime] public SceneObject Blueprint = null!;

    public event Action<GlobalBlueprintInstance>? onDestroyed;

    // Unlike WhenDestroyed, this also runs for an instance that was never active.
    public GlobalBlueprintInstance() => Gone += _ => onDestroyed?.Invoke(this);
}

/// <summary>Keeps one plain clone per blueprint, created on first request.</summary>
public static class InstanceBlueprintRegistry
{
    static readonly Dictionary<SceneObject, SceneObject> _Dictionary = [];

    static InstanceBlueprintRegistry() => Statics.OnReset(_Dictionary.Clear);

    public static SceneObject GetOrAddIfNotExist(SceneObject template)
    {
        if (!_Dictionary.TryGetValue(template, out var instance) || !instance.IsAlive())
            _Dictionary[template] = instance = Objects.Clone(template);
        return instance;
    }
}
