using System.Collections;
using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// An event whose listeners are authored in content as a list of calls on objects of its tree, made in order. Code can also subscribe.
/// <c>"onOpened": [{ "target": "Door/AudioSource", "call": "Play" }]</c>
/// </summary>
public sealed class EngineEvent : IEnumerable<EngineCall>
{
    [Authored] List<EngineCall> _calls = [];

    Action? _listeners;

    public void Add(EngineCall call) => _calls.Add(call);
    public void AddListener(Action listener) => _listeners += listener;
    public void RemoveListener(Action listener) => _listeners -= listener;

    public void Invoke()
    {
        for (var i = 0; i < _calls.Count; i++) _calls[i].Invoke();
        if (_listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(_listeners)) Guard.Run(listener);
    }

    public IEnumerator<EngineCall> GetEnumerator() => _calls.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

/// <summary>
/// An authored call of a method or a property setter. If the target is a scene object, it is called on all of its components that have a
/// member of that name.
/// </summary>
public sealed class EngineCall : ILoaded
{
    [Authored("target")] public EngineObject? Target;
    [Authored("call")] public string Call = "";
    [Inlined] public CallValue Value;

    public void Invoke()
    {
        if (Target.IsAlive()) NamedCalls.Invoke(Target, Call, Value);
    }

    void ILoaded.WhenLoaded()
    {
        if (Target is not null && !NamedCalls.IsKnown(Target, Call))
            throw new InvalidOperationException($"{Target} has no method or property {Call} to call.");
    }
}

/// <summary>The argument of an authored call. At most one field is set.</summary>
public struct CallValue
{
    [Authored("text")] public string? Text;
    [Authored("number")] public float? Number;
    [Authored("flag")] public bool? Flag;
    [Authored("object")] public EngineObject? Object;

    internal readonly object? As(Type type)
    {
        if (type == typeof(string)) return Text ?? "";
        if (type == typeof(bool)) return Flag ?? false;
        if (type.IsEnum) return Text is null ? Enum.ToObject(type, (int)(Number ?? 0)) : Enum.Parse(type, Text);
        if (type.IsPrimitive) return Convert.ChangeType(Number ?? 0, type);
        return type.IsInstanceOfType(Object) ? Object : null;
    }

    internal readonly bool Fits(Type type) =>
        Text is not null ? type == typeof(string) || type.IsEnum
        : Flag is not null ? type == typeof(bool)
        : Number is not null ? type.IsPrimitive && type != typeof(bool) || type.IsEnum
        : Object is not null && type.IsInstanceOfType(Object);
}

/// <summary>Finds methods by the names that content files use.</summary>
static class NamedCalls
{
    static readonly ConcurrentDictionary<(Type, string), MethodInfo[]> _known = new();

    public static bool IsKnown(EngineObject target, string name) =>
        MethodsOf(target.GetType(), name).Length > 0 ||
        target is SceneObject sceneObject && sceneObject.ComponentList.Exists(component => MethodsOf(component.GetType(), name).Length > 0);

    public static void Invoke(EngineObject target, string name, in CallValue value)
    {
        if (MethodsOf(target.GetType(), name) is { Length: > 0 } own) Invoke(target, own, value);
        else if (target is SceneObject sceneObject) InvokeOnComponents(sceneObject, name, value);
    }

    /// <summary>Calls the method on all components of the object that have one of that name.</summary>
    public static void InvokeOnComponents(SceneObject target, string name, in CallValue value)
    {
        var all = Scratch<Component>.Rent();
        all.AddRange(target.ComponentList);
        foreach (var component in all)
            if (!component.IsGone && MethodsOf(component.GetType(), name) is { Length: > 0 } methods) Invoke(component, methods, value);
        Scratch<Component>.Return(all);
    }

    static void Invoke(EngineObject target, MethodInfo[] methods, in CallValue value)
    {
        // If there are several methods of that name, use the one that accepts the value.
        var method = methods[0];
        foreach (var other in methods)
            if (other.GetParameters() is [var only] && value.Fits(only.ParameterType)) method = other;
        try { method.Invoke(target, method.GetParameters() is [var parameter] ? [value.As(parameter.ParameterType)] : null); }
        catch (TargetInvocationException error) { Log.Exception(error.InnerException ?? error, target); }
        catch (Exception error) { Log.Exception(error, target); }
    }

    /// <summary>Returns the methods with at most one parameter, those without one first.</summary>
    static MethodInfo[] MethodsOf(Type type, string name) => _known.GetOrAdd((type, name), static key =>
    {
        const BindingFlags own = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var found = new List<MethodInfo>();
        for (var at = key.Item1; at is not null && at != typeof(object); at = at.BaseType)
        {
            found.AddRange(at.GetMethods(own)
                .Where(method => method.Name == key.Item2 && !method.ContainsGenericParameters && method.GetParameters().Length <= 1));
            if (at.GetProperty(key.Item2, own)?.SetMethod is { } setter) found.Add(setter);
        }
        return [.. found.OrderBy(method => method.GetParameters().Length)];
    });
}
