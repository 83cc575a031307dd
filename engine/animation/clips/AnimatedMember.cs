using System.Collections.Concurrent;
using System.Reflection;
using System.Reflection.Emit;

namespace Engine;

/// <summary>For components that need a callback in each frame in which an animation has changed them.</summary>
public interface IAnimated
{
    void WhenAnimated();
}

/// <summary>
/// A member that clips can animate, with accessors compiled once per type. Numbers, vectors and colours are passed as four numbers and can
/// be blended. Other types, such as sprites and booleans, can only be replaced.
/// </summary>
abstract class AnimatedMember
{
    static readonly ConcurrentDictionary<(Type, string), AnimatedMember?> _known = new();

    /// <summary>How many of the four numbers are used; 0 if the value can only be replaced.</summary>
    public int Width { get; protected init; }
    /// <summary>True for angles in degrees, where 359 is next to 0.</summary>
    public bool IsAngle { get; protected init; }
    public Type Type { get; protected init; } = typeof(float);

    public virtual Vector4 Read(object owner) => default;
    public virtual void Write(object owner, Vector4 value) { }
    public virtual object? ReadWhole(object owner) => null;
    public virtual void WriteWhole(object owner, object? value) { }

    /// <summary>
    /// Finds the member by its name in content files. Properties are preferred to their backing fields, so that the owner notices changes.
    /// Returns null if no such member can be animated.
    /// </summary>
    public static AnimatedMember? Find(Type owner, string name) => _known.GetOrAdd((owner, name), static key => Make(key.Item1, key.Item2));

    static AnimatedMember? Make(Type owner, string name)
    {
        if (name.Length == 0) return null;
        if (name.StartsWith("material.", StringComparison.Ordinal)) return MaterialValue.Make(owner, name["material.".Length..]);
        if (owner == typeof(SceneObject))
            return name == "active"
                ? new WholeMember<SceneObject, bool>(static o => o.ActiveSelf, static (o, value) => o.SetActive(value)) : null;

        var title = char.ToUpperInvariant(name[0]) + name[1..];
        MemberInfo? member = typeof(Transform).IsAssignableFrom(owner)
            ? Property(owner, title == "Rotation" ? "LocalEulerAngles" : "Local" + title) : null;
        member ??= Property(owner, title) ?? Property(owner, name)
            ?? (FieldTable.Find(owner, name) ?? FieldTable.Find(owner, title))?.Info as MemberInfo;
        if (member is null) return null;

        var type = member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;
        var shape = Numbers.Shapes.ContainsKey(type) ? typeof(NumberMember<,>)
            : type.IsClass || type.IsInterface || type.IsEnum || type == typeof(bool) ? typeof(WholeMember<,>) : null;
        if (shape is null) return null;

        var angle = member.Name.EndsWith("EulerAngles", StringComparison.Ordinal) || type == typeof(Quaternion);
        object[] arguments = [Getter(member, typeof(Func<,>).MakeGenericType(owner, type)),
            Setter(member, typeof(Action<,>).MakeGenericType(owner, type))];
        return (AnimatedMember)Activator.CreateInstance(shape.MakeGenericType(owner, type),
            shape == typeof(NumberMember<,>) ? [.. arguments, angle] : arguments)!;
    }

    static Delegate Getter(MemberInfo member, Type shape) => member is PropertyInfo property
        ? property.GetMethod!.CreateDelegate(shape)
        : Access((FieldInfo)member, OpCodes.Ldfld, shape, ((FieldInfo)member).FieldType);

    static Delegate Setter(MemberInfo member, Type shape) => member is PropertyInfo property
        ? property.SetMethod!.CreateDelegate(shape)
        : Access((FieldInfo)member, OpCodes.Stfld, shape, typeof(void));

    /// <summary>Creates an accessor with a single instruction on the field.</summary>
    static Delegate Access(FieldInfo field, OpCode instruction, Type shape, Type returned)
    {
        var parameters = shape.GetMethod("Invoke")!.GetParameters();
        var method = new DynamicMethod(field.Name, returned, [.. parameters.Select(parameter => parameter.ParameterType)],
            restrictedSkipVisibility: true);
        var code = method.GetILGenerator();
        for (var i = 0; i < parameters.Length; i++) code.Emit(OpCodes.Ldarg, (short)i);
        code.Emit(instruction, field);
        code.Emit(OpCodes.Ret);
        return method.CreateDelegate(shape);
    }

    static PropertyInfo? Property(Type owner, string name) =>
        owner.GetProperty(name, BindingFlags.Instance | BindingFlags.Public) is { CanRead: true, SetMethod.IsPublic: true } found
            && found.GetIndexParameters().Length == 0 ? found : null;
}

sealed class NumberMember<TOwner, T> : AnimatedMember
{
    static readonly (int Width, Func<T, Vector4> Split, Func<Vector4, T> Join) _shape =
        ((int, Func<T, Vector4>, Func<Vector4, T>))Numbers.Shapes[typeof(T)];

    readonly Func<TOwner, T> _get;
    readonly Action<TOwner, T> _set;

    public NumberMember(Func<TOwner, T> get, Action<TOwner, T> set, bool isAngle)
    {
        (_get, _set) = (get, set);
        (Width, Type, IsAngle) = (_shape.Width, typeof(T), isAngle);
    }

    public override Vector4 Read(object owner) => _shape.Split(_get((TOwner)owner));
    public override void Write(object owner, Vector4 value) => _set((TOwner)owner, _shape.Join(value));
}

sealed class WholeMember<TOwner, T> : AnimatedMember
{
    readonly Func<TOwner, T> _get;
    readonly Action<TOwner, T> _set;

    public WholeMember(Func<TOwner, T> get, Action<TOwner, T> set) => (_get, _set, Type) = (get, set, typeof(T));

    public override object? ReadWhole(object owner) => _get((TOwner)owner);
    public override void WriteWhole(object owner, object? value) => _set((TOwner)owner, (T)value!);
}

/// <summary>A value of a renderer or graphic that overrides the one of its material.</summary>
sealed class MaterialValue : AnimatedMember
{
    static readonly PropertySet _values = new();

    readonly int _id;
    readonly bool _isInWorld;

    MaterialValue(string name, bool isInWorld)
    {
        (_id, _isInWorld) = (PropertyId.Of(name), isInWorld);
        (Width, Type) = (4, typeof(Vector4));
    }

    public static MaterialValue? Make(Type owner, string name) => name.Contains('.') ? null :
        typeof(Renderer).IsAssignableFrom(owner) ? new(name, true) : typeof(Graphic).IsAssignableFrom(owner) ? new(name, false) : null;

    public override Vector4 Read(object owner)
    {
        Take(owner);
        if (_values.Has(_id)) return _values.GetVector(_id);
        return (_isInWorld ? ((Renderer)owner).SharedMaterial : ((Graphic)owner).SharedMaterial)?.GetVector(_id) ?? default;
    }

    public override void Write(object owner, Vector4 value)
    {
        Take(owner);
        _values.SetVector(_id, value);
        if (_isInWorld) ((Renderer)owner).SetProperties(_values);
        else ((Graphic)owner).SetProperties(_values);
    }

    void Take(object owner)
    {
        if (_isInWorld) ((Renderer)owner).GetProperties(_values);
        else ((Graphic)owner).GetProperties(_values);
    }
}

/// <summary>Converts the types that can be blended to four numbers and back.</summary>
static class Numbers
{
    public static readonly Dictionary<Type, object> Shapes = new()
    {
        [typeof(float)] = Shape(1, static (float v) => new(v, 0, 0, 0), static v => v.X),
        [typeof(int)] = Shape(1, static (int v) => new(v, 0, 0, 0), static v => (int)MathF.Round(v.X)),
        [typeof(Vector2)] = Shape(2, static (Vector2 v) => new(v, 0, 0), static v => new Vector2(v.X, v.Y)),
        [typeof(Vector3)] = Shape(3, static (Vector3 v) => new(v, 0), static v => new Vector3(v.X, v.Y, v.Z)),
        [typeof(Vector4)] = Shape(4, static (Vector4 v) => v, static v => v),
        [typeof(Color)] = Shape(4, static (Color v) => v, static v => (Color)v),
        [typeof(Rect)] = Shape(4, static (Rect v) => new(v.X, v.Y, v.Width, v.Height), static v => new Rect(v.X, v.Y, v.Z, v.W)),
        [typeof(Quaternion)] = Shape(3, static (Quaternion v) => new(Rotations.ToEuler(v), 0),
            static v => Rotations.FromEuler(new(v.X, v.Y, v.Z))),
    };

    static (int, Func<T, Vector4>, Func<Vector4, T>) Shape<T>(int width, Func<T, Vector4> split, Func<Vector4, T> join) =>
        (width, split, join);

    /// <summary>Interpolates each number by its own share. A share of 1 gives exactly the target.</summary>
    public static Vector4 Mix(Vector4 from, Vector4 to, Vector4 share, bool isAngle)
    {
        var way = to - from;
        if (isAngle) way -= 360 * Vector4.Round(way / 360);
        var mixed = from + way * share;
        if (share.X == 1) mixed.X = to.X;
        if (share.Y == 1) mixed.Y = to.Y;
        if (share.Z == 1) mixed.Z = to.Z;
        if (share.W == 1) mixed.W = to.W;
        return mixed;
    }
}
