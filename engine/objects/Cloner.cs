using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Engine;

/// <summary>
/// Copies object trees and assets: authored fields only, plain objects in depth, references inside the tree led to the
/// copies. One copier is compiled for each type. That takes about a millisecond, and a map has a thousand types, so it is done on a
/// worker thread; until a type's copier is ready, reflection stands in for it.
/// </summary>
static class Cloner
{
    [ThreadStatic] static Dictionary<EngineObject, EngineObject>? spareMap;
    static readonly HashSet<Type> rehearsed = [];
    static readonly Lock gate = new();
    static Task worker = Task.CompletedTask;

    /// <summary>A copy of the tree that stands nowhere yet and whose callbacks wait.</summary>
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

    /// <summary>Copies of several trees that refer to each other, under their own names, as a scene needs them.</summary>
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

    /// <summary>A deep copy of a plain value; engine objects in it are shared.</summary>
    public static T CopyValue<T>(T value)
    {
        var map = TakeMap();
        var copy = ValueCopier<T>.Copy(value, map);
        ReturnMap(map);
        return copy;
    }

    /// <summary>
    /// Copies one component of each new type on the worker thread, so that the copiers of all types inside it are compiled before
    /// the first enemy of a kind appears.
    /// </summary>
    public static void Rehearse(IEnumerable<SceneObject> blueprints)
    {
        var samples = new List<Component>();
        foreach (var blueprint in blueprints)
            foreach (var component in blueprint.GetComponentsInChildren<Component>(includeInactive: true))
                if (component.GetType() != typeof(Transform) && rehearsed.Add(component.GetType())) samples.Add(component);
        if (samples.Count == 0) return;
        OnWorker(() =>
        {
            foreach (var sample in samples)
                try { CopierOf(sample.GetType())(sample, Factory.Create(sample.GetType()), []); }
                catch (Exception) { } // the game may change a blueprint meanwhile; a real fault shows when it clones
        });
    }

    internal static void OnWorker(Action work)
    {
        lock (gate) worker = worker.ContinueWith(_ => work(), TaskScheduler.Default);
    }

    /// <summary>Blocks until every copier that has been asked for is compiled.</summary>
    public static void WaitForCopiers()
    {
        // Work may queue more work.
        for (Task? last = null; last != worker;) (last = worker).Wait();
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
        var map = spareMap ?? new();
        spareMap = null;
        return map;
    }

    static void ReturnMap(Dictionary<EngineObject, EngineObject> map)
    {
        map.Clear();
        spareMap = map;
    }

    internal delegate void FieldCopier(object original, object copy, Dictionary<EngineObject, EngineObject> map);

    static readonly ConcurrentDictionary<Type, FieldCopier> copiers = new();

    internal static FieldCopier CopierOf(Type type) => copiers.TryGetValue(type, out var known) ? known : StartCopier(type);

    static FieldCopier StartCopier(Type type)
    {
        FieldCopier standIn = CopyByReflection;
        if (copiers.TryAdd(type, standIn)) OnWorker(() => copiers[type] = Compile(type));
        return standIn;
    }

    internal static void CopyByReflection(object original, object copy, Dictionary<EngineObject, EngineObject> map)
    {
        foreach (var field in FieldTable.ArrayOf(original.GetType()))
        {
            var value = field.Get(original);
            field.Set(copy, Nullable.GetUnderlyingType(field.Type) is null ? CopyBoxed(value, map) : value);
        }
    }

    static FieldCopier Compile(Type type)
    {
        var original = Expression.Parameter(typeof(object));
        var copy = Expression.Parameter(typeof(object));
        var map = Expression.Parameter(typeof(Dictionary<EngineObject, EngineObject>));
        var from = Expression.Variable(type);
        var to = Expression.Variable(type);
        var steps = new List<Expression>
        {
            Expression.Assign(from, Expression.Convert(original, type)),
            Expression.Assign(to, Expression.Convert(copy, type)),
        };
        foreach (var field in FieldTable.ArrayOf(type))
            steps.Add(Expression.Assign(Expression.Field(to, field.Info), CopyExpression(Expression.Field(from, field.Info), map)));
        steps.Add(Expression.Empty());
        return Expression.Lambda<FieldCopier>(Expression.Block([from, to], steps), original, copy, map).Compile();
    }

    internal static Expression CopyExpression(Expression value, Expression map) => IsPlain(value.Type)
        ? value
        : Expression.Call(typeof(ValueCopier<>).MakeGenericType(value.Type).GetMethod("Copy", BindingFlags.Static | BindingFlags.Public)!, value, map);

    /// <summary>Whether assigning such a value already is a full copy.</summary>
    internal static bool IsPlain(Type type)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string) || type == typeof(decimal) || typeof(Type).IsAssignableFrom(type)) return true;
        if (!type.IsValueType) return false;
        return plain.GetOrAdd(type, static type =>
            type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic).All(field => IsPlain(field.FieldType)));
    }

    static readonly ConcurrentDictionary<Type, bool> plain = new();

    /// <summary>A copy of a value whose type is known only now.</summary>
    internal static object? CopyBoxed(object? value, Dictionary<EngineObject, EngineObject> map)
    {
        if (value is null) return null;
        if (value is EngineObject reference) return map.TryGetValue(reference, out var twin) ? twin : reference;
        if (value is Delegate || IsPlain(value.GetType())) return value;
        return boxed.GetOrAdd(value.GetType(), static type =>
            typeof(BoxedCopier<>).MakeGenericType(type).GetMethod("Copy")!.CreateDelegate<Func<object, Dictionary<EngineObject, EngineObject>, object?>>())(value, map);
    }

    static readonly ConcurrentDictionary<Type, Func<object, Dictionary<EngineObject, EngineObject>, object?>> boxed = new();
}

static class BoxedCopier<T>
{
    public static object? Copy(object value, Dictionary<EngineObject, EngineObject> map) => ValueCopier<T>.CopyExact((T)value, map);
}

/// <summary>The copier for values of one type, chosen once by what the type is.</summary>
static class ValueCopier<T>
{
    delegate T Way(T value, Dictionary<EngineObject, EngineObject> map);

    static readonly bool isOpen = typeof(T).IsInterface || typeof(T).IsAbstract || !typeof(T).IsValueType && !typeof(T).IsSealed;
    static readonly Way first = Choose();
    static Way? compiled;

    public static T Copy(T value, Dictionary<EngineObject, EngineObject> map)
    {
        if (value is null) return value;
        if (value is EngineObject reference) return map.TryGetValue(reference, out var twin) ? (T)(object)twin : value;
        if (isOpen && value.GetType() != typeof(T)) return (T)Cloner.CopyBoxed(value, map)!;
        return CopyExact(value, map);
    }

    public static T CopyExact(T value, Dictionary<EngineObject, EngineObject> map) => (compiled ?? first)(value, map);

    static Way Choose()
    {
        var type = typeof(T);
        if (Cloner.IsPlain(type) || typeof(Delegate).IsAssignableFrom(type)) return (value, _) => value;
        if (type.IsArray) return Make(typeof(ArrayCopier<>), type.GetElementType()!);
        if (type.IsGenericType)
        {
            var shape = type.GetGenericTypeDefinition();
            if (shape == typeof(List<>)) return Make(typeof(ListCopier<>), type.GetGenericArguments());
            if (shape == typeof(HashSet<>)) return Make(typeof(SetCopier<>), type.GetGenericArguments());
            if (shape == typeof(Dictionary<,>)) return Make(typeof(DictionaryCopier<,>), type.GetGenericArguments());
        }
        for (var named = type.BaseType; named is not null; named = named.BaseType)
            if (named.IsGenericType && named.GetGenericTypeDefinition() == typeof(Dictionary<,>))
                return Make(typeof(NamedDictionaryCopier<,,>), [type, .. named.GetGenericArguments()]);

        var hasConstructor = type.IsValueType || !type.IsAbstract && Constructor is not null;
        if (!hasConstructor) return (original, _) => (T)Memberwise(original!);
        if (type.IsValueType && FieldTable.ArrayOf(type).Length == 0) return (original, _) => original;
        Cloner.OnWorker(() => compiled = CompileFields());
        return (original, map) =>
        {
            var copy = Factory.New(type);
            Cloner.CopyByReflection(original!, copy, map);
            return (T)copy;
        };
    }

    static ConstructorInfo? Constructor => typeof(T).GetConstructor(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic, []);

    static Way Make(Type copier, params Type[] arguments) =>
        copier.MakeGenericType(arguments).GetMethod("Copy")!.CreateDelegate<Way>();

    static Way CompileFields()
    {
        var type = typeof(T);
        var value = Expression.Parameter(type);
        var map = Expression.Parameter(typeof(Dictionary<EngineObject, EngineObject>));
        var copy = Expression.Variable(type);
        var steps = new List<Expression>();
        steps.Add(Expression.Assign(copy, type.IsValueType ? Expression.New(type) : Expression.New(Constructor!)));
        foreach (var field in FieldTable.ArrayOf(type))
            steps.Add(Expression.Assign(Expression.Field(copy, field.Info), Cloner.CopyExpression(Expression.Field(value, field.Info), map)));
        steps.Add(copy);
        return Expression.Lambda<Way>(Expression.Block([copy], steps), value, map).Compile();
    }

    // A record that can only be made whole cannot change either: its values are taken as they are.
    static readonly MethodInfo memberwise = typeof(object).GetMethod("MemberwiseClone", BindingFlags.Instance | BindingFlags.NonPublic)!;
    static object Memberwise(object original) => memberwise.Invoke(original, null)!;
}

static class ArrayCopier<T>
{
    public static T[] Copy(T[] from, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new T[from.Length];
        if (Cloner.IsPlain(typeof(T))) Array.Copy(from, copy, from.Length);
        else for (var i = 0; i < from.Length; i++) copy[i] = ValueCopier<T>.Copy(from[i], map);
        return copy;
    }
}

static class ListCopier<T>
{
    public static List<T> Copy(List<T> from, Dictionary<EngineObject, EngineObject> map)
    {
        if (Cloner.IsPlain(typeof(T))) return [.. from];
        var copy = new List<T>(from.Count);
        foreach (var item in from) copy.Add(ValueCopier<T>.Copy(item, map));
        return copy;
    }
}

static class SetCopier<T>
{
    public static HashSet<T> Copy(HashSet<T> from, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new HashSet<T>(from.Count, from.Comparer);
        foreach (var item in from) copy.Add(ValueCopier<T>.Copy(item, map));
        return copy;
    }
}

static class DictionaryCopier<TKey, TValue> where TKey : notnull
{
    public static Dictionary<TKey, TValue> Copy(Dictionary<TKey, TValue> from, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new Dictionary<TKey, TValue>(from.Count, from.Comparer);
        foreach (var (key, value) in from) copy.Add(ValueCopier<TKey>.Copy(key, map), ValueCopier<TValue>.Copy(value, map));
        return copy;
    }
}

/// <summary>For types of their own that are dictionaries.</summary>
static class NamedDictionaryCopier<TDictionary, TKey, TValue> where TDictionary : Dictionary<TKey, TValue>, new() where TKey : notnull
{
    public static TDictionary Copy(TDictionary from, Dictionary<EngineObject, EngineObject> map)
    {
        var copy = new TDictionary();
        foreach (var (key, value) in from) copy.Add(ValueCopier<TKey>.Copy(key, map), ValueCopier<TValue>.Copy(value, map));
        return copy;
    }
}
