using System.Reflection;
using System.Reflection.Emit;

namespace Engine;

using TwinMap = Dictionary<EngineObject, EngineObject>;

/// <summary>
/// Generates the code that copies the authored fields of a type, as a method whose last parameter is the map of copies. Expression trees
/// would do the same but use 4 MB of memory.
/// </summary>
sealed class CopierCode
{
    static readonly MethodInfo _twin = typeof(Cloner).GetMethod(nameof(Cloner.TwinOf), BindingFlags.Static | BindingFlags.NonPublic)!;
    static readonly MethodInfo _copyObject = typeof(ObjectCopier).GetMethod(nameof(ObjectCopier.CopyKnown))!;

    readonly DynamicMethod _method;
    readonly ILGenerator _code;
    readonly short _map;
    /// <summary>
    /// The objects that the code refers to. A generated method cannot contain objects, so they are passed as its first argument.
    /// </summary>
    readonly List<ObjectCopier> _copiers = [];

    CopierCode(MethodInfo shape)
    {
        Type[] parameters = [typeof(ObjectCopier[]), .. shape.GetParameters().Select(parameter => parameter.ParameterType)];
        _method = new("Copy", shape.ReturnType, parameters, restrictedSkipVisibility: true);
        _code = _method.GetILGenerator();
        _map = (short)(parameters.Length - 1);
    }

    /// <summary>Generates a method that copies the fields of the first argument to the second one.</summary>
    public static TDelegate Fill<TDelegate>(Type type) where TDelegate : Delegate => Make<TDelegate>(writer =>
    {
        var (from, to) = (writer._code.DeclareLocal(type), writer._code.DeclareLocal(type));
        writer.TakeArgument(1, from);
        writer.TakeArgument(2, to);
        writer.CopyFields(type, from, to);
    });

    /// <summary>Generates a method that returns a copy of the first argument.</summary>
    /// <param name="constructor">The constructor for the copy; null for a struct.</param>
    public static TDelegate Copy<TDelegate>(Type type, ConstructorInfo? constructor) where TDelegate : Delegate => Make<TDelegate>(writer =>
    {
        var (code, returned) = (writer._code, writer._method.ReturnType);
        var (from, to) = (code.DeclareLocal(type), code.DeclareLocal(type));
        writer.TakeArgument(1, from);
        if (constructor is not null)
        {
            code.Emit(OpCodes.Newobj, constructor);
            code.Emit(OpCodes.Stloc, to);
        }
        writer.CopyFields(type, from, to);
        code.Emit(OpCodes.Ldloc, to);
        if (type.IsValueType && !returned.IsValueType) code.Emit(OpCodes.Box, type);
    });

    static TDelegate Make<TDelegate>(Action<CopierCode> write) where TDelegate : Delegate
    {
        var writer = new CopierCode(typeof(TDelegate).GetMethod("Invoke")!);
        write(writer);
        writer._code.Emit(OpCodes.Ret);
        return writer._method.CreateDelegate<TDelegate>(writer._copiers.ToArray());
    }

    void TakeArgument(short index, LocalBuilder local)
    {
        _code.Emit(OpCodes.Ldarg, index);
        if (_method.GetParameters()[index].ParameterType != local.LocalType) _code.Emit(OpCodes.Unbox_Any, local.LocalType);
        _code.Emit(OpCodes.Stloc, local);
    }

    void CopyFields(Type type, LocalBuilder from, LocalBuilder to)
    {
        var load = type.IsValueType ? OpCodes.Ldloca : OpCodes.Ldloc;
        foreach (var field in FieldTable.ArrayOf(type))
        {
            _code.Emit(load, to);
            _code.Emit(load, from);
            _code.Emit(OpCodes.Ldfld, field.Info);
            CopyValue(field.Type);
            _code.Emit(OpCodes.Stfld, field.Info);
        }
    }

    /// <summary>Replaces the value on the stack with a copy.</summary>
    void CopyValue(Type type)
    {
        if (Cloner.IsPlain(type) || typeof(Delegate).IsAssignableFrom(type)) return;
        _code.Emit(OpCodes.Ldarg, _map);
        if (type.IsValueType)
        {
            _code.Emit(OpCodes.Call, typeof(StructCopier<>).MakeGenericType(type).GetMethod(nameof(StructCopier<>.Copy))!);
            return;
        }
        if (typeof(EngineObject).IsAssignableFrom(type)) _code.Emit(OpCodes.Call, _twin);
        else
        {
            _code.Emit(OpCodes.Ldarg_0);
            _code.Emit(OpCodes.Ldc_I4, _copiers.Count);
            _code.Emit(OpCodes.Ldelem_Ref);
            _code.Emit(OpCodes.Call, _copyObject);
            _copiers.Add(ObjectCopier.Of(type));
        }
        _code.Emit(OpCodes.Castclass, type);
    }
}
