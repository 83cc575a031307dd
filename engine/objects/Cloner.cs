using System.Collections.Concurrent;
using System.Reflection;

namespace Engine;

/// <summary>
/// Copies object trees and assets. Only authored fields are copied. Plain objects are deep-copied, and references inside the tree point to
/// the copies. This uses reflection, until a type has been copied often enough that a worker thread compiles a copier for it.
/// </summary>
static class Cloner
{
    [ThreadStatic] static Dictionary<EngineObject, EngineObject>? _spareMap;
    static readonly HashSet<Type> _rehearsed = [];
    static readonly Lock _gate = new();
    static Task _worker = Task.CompletedTask;

    /// <summary>Returns a copy of the tree that is not in any scene yet, so no callbacks are called.</summary>
    public static SceneObject CloneTree(SceneObject original)
    {
        original.BuildIfNot();
        PicturePreloader.Preload(original);
        var map = TakeMap();
        var copy = Build(original, map);
        copy.name = original.name + "(Clone)";
        Fill(map);
        return copy;
    }

    /// <summary>Copies several trees that refer to each other, and keeps their names, as needed for a scene.</summary>
    public static List<SceneObject> CloneTogether(List<SceneObject> originals)
    {
        originals.ForEach(PicturePreloader.Preload);
        var map = TakeMap();
        var copies = originals.ConvertAll(original => Build(original, map));
        Fill(map);
        return copies;
    }

    public static DataAsset CloneAsset(DataAsset original)
    {
        var map = TakeMap();
        var copy = (DataAsset)Factory.New(original.GetType());
        copy.name = original.name + "(Clone)";
        map[original] = copy;
        Fill(map);
        copy.Begin();
        return copy;
    }

    /// <summary>
    /// Copies one component of each new type on the worker thread. The first use of a type is slow, which would otherwise be noticeable
    /// when the first enemy of a kind appears.
    /// </summary>
    public static void Rehearse(IEnumerable<SceneObject> blueprints)
    {
        var samples = new List<Component>();
        foreach (var blueprint in blueprints)
            foreach (var component in blueprint.GetComponentsInChildren<Component>(includeInactive: true))
                if (component.GetType() != typeof(Transform) && _rehearsed.Add(component.GetType())) samples.Add(component);
        if (samples.Count == 0) return;
        OnWorker(() =>
        {
            foreach (var sample in samples)
                try { CopierOf(sample.GetType())(sample, Factory.Create(sample.GetType()), []); }
                catch (Exception) { } // the game may change a blueprint in the meantime; a real error also occurs when it is cloned
        });
    }

    internal static void OnWorker(Action work)
    {
        lock (_gate) _worker = _worker.ContinueWith(_ => work(), TaskScheduler.Default);
    }

    /// <summary>Waits until all rehearsals are finished and all requested copiers are compiled.</summary>
    public static void WaitForCopiers()
    {
        // Work items can queue more work.
        for (Task? last = null; last != _worker;) (last = _worker).Wait();
    }

    static SceneObject Build(SceneObject original, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = SceneObject.Unplaced(original.name);
        copy.Layer = original.Layer;
        copy.Tag = original.Tag;
        copy.SetActiveQuietly(original.ActiveSelf);
        map[original] = copy;
        foreach (var component in original.ComponentList)
        {
            if (component.GetType() == typeof(Transform))
            {
                map[component] = copy.transform;
                continue;
            }
            var twin = Factory.Create(component.GetType());
            twin.enabled = component.enabled;
            copy.Attach(twin);
            map[component] = twin;
        }
        foreach (var child in original.transform.Children)
            Build(child.sceneObject, map).transform.SetParent(copy.transform, keepWorldPose: false);
        return copy;
    }

    static void Fill(Dictionary<EngineObject, EngineObject> map)
    {
        foreach (var (original, copy) in map)
            if (original is not SceneObject) CopierOf(original.GetType())(original, copy, map);
        ReturnMap(map);
    }

    static Dictionary<EngineObject, EngineObject> TakeMap()
    {
        var map = _spareMap ?? new();
        _spareMap = null;
        return map;
    }

    static void ReturnMap(Dictionary<EngineObject, EngineObject> map)
    {
        map.Clear();
        _spareMap = map;
    }

    internal delegate void FieldCopier(object original, object copy, Dictionary<EngineObject, EngineObject> map);

    static readonly ConcurrentDictionary<Type, FieldCopier> _copiers = new();

    internal static FieldCopier CopierOf(Type type) => _copiers.TryGetValue(type, out var known) ? known : StartCopier(type);

    static FieldCopier StartCopier(Type type) => _copiers.GetOrAdd(type, static type =>
    {
        var count = new CopyCount(() => _copiers[type] = CopierCode.Fill<FieldCopier>(type));
        return (original, copy, map) =>
        {
            CopyByReflection(original, copy, map);
            count.Add();
        };
    });

    internal static void CopyByReflection(object original, object copy, Dictionary<EngineObject, EngineObject> map)
    {
        foreach (var field in FieldTable.ArrayOf(original.GetType()))
        {
            var value = field.Get(original);
            field.Set(copy, Nullable.GetUnderlyingType(field.Type) is null ? ObjectCopier.Copy(value, map) : value);
        }
    }

    internal static EngineObject? TwinOf(EngineObject? reference, Dictionary<EngineObject, EngineObject> map) =>
        reference is not null && map.TryGetValue(reference, out var twin) ? twin : reference;

    /// <summary>Returns whether assigning such a value already copies it completely.</summary>
    internal static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || typeof(Type).IsAssignableFrom(type))
            return true;
        if (!type.IsValueType) return false;
        return _plain.GetOrAdd(type, static type =>
            type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).All(field => IsPlain(field.FieldType)));
    }

    static readonly ConcurrentDictionary<Type, bool> _plain = new();
}

/// <summary>
/// Has a copier compiled once it would have been used often. That takes a millisecond and 5 KB, and most of the two thousand types are only
/// copied a few times.
/// </summary>
sealed class CopyCount(Action compile)
{
    public const int Enough = 16;

    int _copies;

    public void Add()
    {
        if (Interlocked.Increment(ref _copies) == Enough) Cloner.OnWorker(compile);
    }
}

/// <summary>
/// Copies plain objects of one exact type. This is a normal object instead of a generic type, because there are a thousand of them, and the
/// runtime needs several kilobytes for each generic type with its delegates.
/// </summary>
sealed class ObjectCopier
{
    delegate object Way(object value, Dictionary<EngineObject, EngineObject> map);

    static readonly ConcurrentDictionary<Type, ObjectCopier> _all = new();
    static readonly MethodInfo _memberwise = typeof(object).GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!;

    readonly Type _type;
    Way? _first, _compiled;

    ObjectCopier(Type type) => _type = type;

    public static ObjectCopier Of(Type type) =>
        _all.TryGetValue(type, out var known) ? known : _all.GetOrAdd(type, static type => new(type));

    /// <summary>Copies a value whose type is only known at run time.</summary>
    public static object? Copy(object? value, Dictionary<EngineObject, EngineObject> map) => CopyKnown(value, map, null);

    /// <param name="likely">
    /// The copier for the declared type of the field, which avoids a lookup if the value has exactly that type.
    /// </param>
    public static object? CopyKnown(object? value, Dictionary<EngineObject, EngineObject> map, ObjectCopier? likely)
    {
        if (value is null) return null;
        if (value is EngineObject reference) return Cloner.TwinOf(reference, map);
        var type = value.GetType();
        var copier = type == likely?._type ? likely : Of(type);
        return (copier._compiled ?? (copier._first ??= copier.Choose()))(value, map);
    }

    Way Choose()
    {
        if (Cloner.IsPlain(_type) || typeof(Delegate).IsAssignableFrom(_type)) return static (value, _) => value;
        if (_type.IsArray) return Make(typeof(ArrayCopier<>), _type.GetElementType()!);
        if (_type.IsGenericType)
        {
            var shape = _type.GetGenericTypeDefinition();
            if (shape == typeof(List<>)) return Make(typeof(ListCopier<>), _type.GetGenericArguments());
            if (shape == typeof(HashSet<>)) return Make(typeof(SetCopier<>), _type.GetGenericArguments());
            if (shape == typeof(Dictionary<,>)) return Make(typeof(DictionaryCopier<,>), _type.GetGenericArguments());
        }
        for (var named = _type.BaseType; named is not null; named = named.BaseType)
        {
            if (!named.IsGenericType) continue;
            if (named.GetGenericTypeDefinition() == typeof(List<>))
                return Make(typeof(NamedListCopier<,>), [_type, .. named.GetGenericArguments()]);
            if (named.GetGenericTypeDefinition() == typeof(Dictionary<,>))
                return Make(typeof(NamedDictionaryCopier<,,>), [_type, .. named.GetGenericArguments()]);
        }

        // A record without a default constructor is immutable, so its values can be shared.
        if (!_type.IsValueType && Constructor is null) return static (original, _) => _memberwise.Invoke(original, null)!;
        if (_type.IsValueType && FieldTable.ArrayOf(_type).Length == 0) return static (original, _) => original;
        var count = new CopyCount(() => _compiled = CopierCode.Copy<Way>(_type, _type.IsValueType ? null : Constructor));
        return (original, map) =>
        {
            var copy = Factory.New(_type);
            Cloner.CopyByReflection(original, copy, map);
            count.Add();
            return copy;
        };
    }

    ConstructorInfo? Constructor => _type.GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []);

    static Way Make(Type copier, params Type[] arguments) =>
        copier.MakeGenericType(arguments).GetMethod("Copy")!.CreateDelegate<Way>();
}

/// <summary>Copies values of a struct that contains references. The compiled version does not box them.</summary>
static class StructCopier<T>
{
    delegate T Way(T value, Dictionary<EngineObject, EngineObject> map);

    static Way? _first, _compiled;

    public static T Copy(T value, Dictionary<EngineObject, EngineObject> map) => (_compiled ?? (_first ??= Choose()))(value, map);

    static Way Choose()
    {
        if (FieldTable.ArrayOf(typeof(T)).Length == 0) return static (original, _) => original;
        var count = new CopyCount(static () => _compiled = CopierCode.Copy<Way>(typeof(T), null));
        return (original, map) =>
        {
            count.Add();
            return (T)ObjectCopier.Copy(original, map)!;
        };
    }
}

/// <summary>Copies the elements of a collection.</summary>
readonly struct ElementCopier<T>(Dictionary<EngineObject, EngineObject> map)
{
    readonly bool _isPlain = Cloner.IsPlain(typeof(T));
    readonly ObjectCopier? _copier = typeof(T).IsValueType ? null : ObjectCopier.Of(typeof(T));

    public T Copy(T value) => _isPlain ? value
        : _copier is null ? StructCopier<T>.Copy(value, map)
        : (T)ObjectCopier.CopyKnown(value, map, _copier)!;
}

static class ArrayCopier<T>
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var from = (T[])original;
        var copy = new T[from.Length];
        var elements = new ElementCopier<T>(map);
        if (Cloner.IsPlain(typeof(T))) Array.Copy(from, copy, from.Length);
        else for (var i = 0; i < from.Length; i++) copy[i] = elements.Copy(from[i]);
        return copy;
    }
}

static class ListCopier<T>
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var from = (List<T>)original;
        if (Cloner.IsPlain(typeof(T))) return new List<T>(from);
        var copy = new List<T>(from.Count);
        var elements = new ElementCopier<T>(map);
        foreach (var item in from) copy.Add(elements.Copy(item));
        return copy;
    }
}

/// <summary>For classes that derive from a list.</summary>
static class NamedListCopier<TList, T> where TList : List<T>, new()
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new TList();
        copy.AddRange((List<T>)ListCopier<T>.Copy(original, map));
        return copy;
    }
}

static class SetCopier<T>
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var from = (HashSet<T>)original;
        var copy = new HashSet<T>(from.Count, from.Comparer);
        var elements = new ElementCopier<T>(map);
        foreach (var item in from) copy.Add(elements.Copy(item));
        return copy;
    }
}

static class DictionaryCopier<TKey, TValue> where TKey : notnull
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var from = (Dictionary<TKey, TValue>)original;
        var copy = new Dictionary<TKey, TValue>(from.Count, from.Comparer);
        CopyEntries(from, copy, map);
        return copy;
    }

    public static void CopyEntries(Dictionary<TKey, TValue> from, Dictionary<TKey, TValue> copy, Dictionary<EngineObject, EngineObject> map)
    {
        var (keys, values) = (new ElementCopier<TKey>(map), new ElementCopier<TValue>(map));
        foreach (var (key, value) in from) copy.Add(keys.Copy(key), values.Copy(value));
    }
}

/// <summary>For classes that derive from a dictionary.</summary>
static class NamedDictionaryCopier<TDictionary, TKey, TValue> where TDictionary : Dictionary<TKey, TValue>, new() where TKey : notnull
{
    public static object Copy(object original, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new TDictionary();
        DictionaryCopier<TKey, TValue>.CopyEntries((TDictionary)original, copy, map);
        return copy;
    }
}
