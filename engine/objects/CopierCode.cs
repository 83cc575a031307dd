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
    static readonly MethodInfo twin = typeof(Cloner).GetMethod(nameof(Cloner.TwinOf), BindingFlags.Static | BindingFlags.NonPublic)!;
    static readonly MethodInfo copyObject = typeof(ObjectCopier).GetMethod(nameof(ObjectCopier.CopyKnown))!;

    readonly DynamicMethod method;
    readonly ILGenerator code;
    readonly short map;
    /// <summary>The objects that the code refers to. A generated method cannot contain objects, so they are passed as its first argument.</summary>
    readonly List<ObjectCopier> copiers = [];

    CopierCode(MethodInfo shape)
    {
        Type[] parameters = [typeof(ObjectCopier[]), .. shape.GetParameters().Select(parameter => parameter.ParameterType)];
        method = new("Copy", shape.ReturnType, parameters, restrictedSkipVisibility: true);
        code = method.GetILGenerator();
        map = (short)(parameters.Length - 1);
    }

    /// <summary>Generates a method that copies the fields of the first argument to the second one.</summary>
    public static TDelegate Fill<TDelegate>(Type type) where TDelegate : Delegate => Make<TDelegate>(writer =>
    {
        var (from, to) = (writer.code.DeclareLocal(type), writer.code.DeclareLocal(type));
        writer.TakeArgument(1, from);
        writer.TakeArgument(2, to);
        writer.CopyFields(type, from, to);
    });

    /// <summary>Generates a method that returns a copy of the first argument.</summary>
    /// <param name="constructor">The constructor for the copy; null for a struct.</param>
    public static TDelegate Copy<TDelegate>(Type type, ConstructorInfo? constructor) where TDelegate : Delegate => Make<TDelegate>(writer =>
    {
        var (code, returned) = (writer.code, writer.method.ReturnType);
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
        writer.code.Emit(OpCodes.Ret);
        return writer.method.CreateDelegate<TDelegate>(writer.copiers.ToArray());
    }

    void TakeArgument(short index, LocalBuilder local)
    {
        code.Emit(OpCodes.Ldarg, index);
        if (method.GetParameters()[index].ParameterType != local.LocalType) code.Emit(OpCodes.Unbox_Any, local.LocalType);
        code.Emit(OpCodes.Stloc, local);
    }

    void CopyFields(Type type, LocalBuilder from, LocalBuilder to)
    {
        var load = type.IsValueType ? OpCodes.Ldloca : OpCodes.Ldloc;
        foreach (var field in FieldTable.ArrayOf(type))
        {
            code.Emit(load, to);
            code.Emit(load, from);
            code.Emit(OpCodes.Ldfld, field.Info);
            CopyValue(field.Type);
            code.Emit(OpCodes.Stfld, field.Info);
        }
    }

    /// <summary>Replaces the value on the stack with a copy.</summary>
    void CopyValue(Type type)
    {
        if (Cloner.IsPlain(type) || typeof(Delegate).IsAssignableFrom(type)) return;
        code.Emit(OpCodes.Ldarg, map);
        if (type.IsValueType)
        {
            code.Emit(OpCodes.Call, typeof(StructCopier<>).MakeGenericType(type).GetMethod(nameof(StructCopier<>.Copy))!);
            return;
        }
        if (typeof(EngineObject).IsAssignableFrom(type)) code.Emit(OpCodes.Call, twin);
        else
        {
            code.Emit(OpCodes.Ldarg_0);
            code.Emit(OpCodes.Ldc_I4, copiers.Count);
            code.Emit(OpCodes.Ldelem_Ref);
            code.Emit(OpCodes.Call, copyObject);
            copiers.Add(ObjectCopier.Of(type));
        }
        code.Emit(OpCodes.Castclass, type);
    }
}
