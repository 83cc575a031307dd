using System.Reflection;

namespace Norvane;

/// <summary>Convenience extensions for scene objects and components.</summary>
public static class HSceneObjectExtension
{
    public static T? As<T>(this ICastableInterface? castable) where T : class => castable as T;
    public static T? As<T>(this EngineObject? engineObject) where T : class => engineObject as T;
    public static T? InterfaceAs<T>(this ICastableInterface? castable) where T : class => castable as T;

    /// <summary>Returns the component as a T, or else a T on the same object.</summary>
    public static T? ComponentInterfaceAs<T>(this IComponentInterface component) where T : class =>
        component as T ?? component.GetComponent<T>();

    /// <summary>Casts the value; throws if it has another type.</summary>
    public static T? CastObject<T>(this object? value) => (T?)value;

    /// <summary>Converts between numbers and strings.</summary>
    public static T ConvertObject<T>(this object value) =>
        (T)Convert.ChangeType(value, typeof(T), System.Globalization.CultureInfo.InvariantCulture);

    public static T? Get<T>(this SceneObject sceneObject) => sceneObject.GetComponent<T>();
    public static bool HasComponent<T>(this SceneObject sceneObject) where T : class => sceneObject.TryGetComponent<T>(out _);
    public static T GetOrAddComponent<T>(this SceneObject sceneObject) where T : Component =>
        sceneObject.GetComponent<T>() ?? sceneObject.AddComponent<T>();
    public static T AddOrGetComponent<T>(this SceneObject sceneObject) where T : Component => sceneObject.GetOrAddComponent<T>();
    public static T? AddComponent<T>(this SceneObject sceneObject, T template) where T : Component =>
        sceneObject.AddComponent<T>().GetCopyOf(template);

    /// <summary>Copies the fields and properties that the class itself declares, skipping those that cannot be read or written.</summary>
    public static T? GetCopyOf<T>(this Component component, T other) where T : Component
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var type = component.GetType();
        if (type != other.GetType()) return null;
        foreach (var property in type.GetProperties(own))
            if (property.CanWrite)
                try { property.SetValue(component, property.GetValue(other)); }
                catch (Exception) { /* Some properties throw outside their normal use. The copy keeps its own value. */ }
        foreach (var field in type.GetFields(own)) field.SetValue(component, field.GetValue(other));
        return component as T;
    }

    public static void GetInterfaces<T>(this SceneObject sceneObject, out List<T> found) where T : class
    {
        found = [];
        sceneObject.GetComponents(found);
    }

    public static T[] GetAllAndInvoke<T>(this SceneObject sceneObject, Action<T>? action = null)
    {
        var all = sceneObject.GetComponents<T>();
        if (action is not null)
            foreach (var component in all) action(component);
        return all;
    }

    public static void TryGetAndDo<T>(this SceneObject sceneObject, Action<T> action)
    {
        if (sceneObject.TryGetComponent<T>(out var found)) action(found);
    }

    public static void TryGetAndDo<T>(this Component component, Action<T> action) => component.sceneObject.TryGetAndDo(action);

    public static T? GetComponentInParentExcludeSelf<T>(this SceneObject sceneObject) where T : class =>
        sceneObject.transform.Parent?.GetComponentInParent<T>();

    /// <summary>Returns the object that a transform pointer on this object refers to, or this object if it has no pointer.</summary>
    public static SceneObject GetPointedRootSceneObject(this SceneObject sceneObject) =>
        sceneObject.TryGetComponent<IReferencePointer<Transform>>(out var pointer) ? pointer.GetFinal()!.sceneObject : sceneObject;

    public static T? GetComponentInPointedRoot<T>(this SceneObject sceneObject) => sceneObject.GetPointedRootSceneObject().Get<T>();

    /// <summary>Returns whether this is a blueprint rather than an object in a scene.</summary>
    public static bool IsBlueprint(this SceneObject sceneObject) => sceneObject.IsBlueprint;

    /// <summary>Returns the initialized actor of the blueprint's shared instance.</summary>
    public static IActor? GetBlueprintInstanceMain(this SceneObject template)
    {
        if (!template.IsBlueprint)
        {
            Log.Error("Must be blueprint!");
            return null;
        }
        var actor = InstanceBlueprintRegistry.GetOrAddIfNotExist(template).GetComponent<IActor>();
        actor?.InitializeIfNot();
        return actor;
    }

    /// <summary>Returns whether <paramref name="other"/> is an active descendant.</summary>
    public static bool HasChild(this SceneObject sceneObject, SceneObject other) =>
        other != sceneObject && sceneObject.GetChildSceneObjects(true).Contains(other);

    public static List<SceneObject> GetFirstChildren(this SceneObject sceneObject) =>
        [.. sceneObject.transform.Children.Select(child => child.sceneObject)];

    /// <summary>The object and all active ones below it, depth first.</summary>
    public static List<SceneObject> GetChildSceneObjects(this SceneObject sceneObject, bool dontIncludeParent = false)
    {
        var all = sceneObject.GetComponentsInChildren<Transform>().Select(transform => transform.sceneObject).ToList();
        if (dontIncludeParent) all.Remove(sceneObject);
        return all;
    }

    public static List<SceneObject> GetChildSceneObjects(this Component component) => component.sceneObject.GetChildSceneObjects();

    /// <summary>Destroys the object at the end of the frame.</summary>
    public static void Destroy(this EngineObject? engineObject) => Objects.Destroy(engineObject);
    public static void DestroyImmediate(this EngineObject? engineObject) => Objects.DestroyNow(engineObject);

    public static void DestroyAll<T>(this List<T?> objects) where T : EngineObject
    {
        foreach (var one in objects) Objects.Destroy(one);
        objects.Clear();
    }

    public static void DestroyAllSceneObjects(this List<SceneObject?> objects) => objects.DestroyAll();

    public static void SetActiveAll(this IEnumerable<SceneObject?> objects, bool active)
    {
        foreach (var one in objects)
            if (one.IsAlive()) one.SetActive(active);
    }

    public static void SetLayer(this IEnumerable<SceneObject?> objects, string layer)
    {
        var number = Layers.Number(layer);
        foreach (var one in objects)
            if (one.IsAlive()) one.Layer = number;
    }
}
