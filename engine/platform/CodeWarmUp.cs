using System.Reflection;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Has the runtime load and compile code on a spare core before it is first called. Otherwise the frame in which something happens for
/// the first time pays for that, with 10 to 20 ms even in a build that is compiled ahead.
/// </summary>
public static class CodeWarmUp
{
    /// <summary>Prepares the engine, its solver and these assemblies. Only <see cref="RehearsalAttribute"/> runs any of their code.</summary>
    public static Task Start(TimeSpan delay, params Assembly[] assemblies) => Task.Factory.StartNew(() =>
    {
        Thread.Sleep(delay);
        foreach (var assembly in (Assembly[])[typeof(CodeWarmUp).Assembly, Assembly.Load("Aether.Physics2D"), .. assemblies])
        {
            foreach (var type in assembly.GetTypes()) Prepare(type);
            Rehearse(assembly);
        }
    }, TaskCreationOptions.LongRunning);

    internal static void Prepare(Type type)
    {
        if (type.ContainsGenericParameters || type.IsSubclassOf(typeof(Delegate))) return;
        foreach (var handle in MethodTable.DeclaredBy(type, out var reader))
        {
            var method = reader.GetMethodDefinition(handle);
            // Without an address in the file it is abstract or comes from elsewhere.
            if (method.RelativeVirtualAddress != 0 && method.GetGenericParameters().Count == 0)
                Prepare(type.Module.ModuleHandle.GetRuntimeMethodHandleFromMetadataToken(MetadataTokens.GetToken(handle)));
        }
    }

    static void Prepare(RuntimeMethodHandle method)
    {
        // A virtual method is only prepared once it has an entry point, which asking for its address gives it.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method);
    }

    internal static void Rehearse(Assembly assembly)
    {
        foreach (var rehearsal in MethodTable.MarkedWith<RehearsalAttribute>(assembly)) rehearsal.Invoke(null, null);
    }
}

/// <summary>
/// Marks a static method that <see cref="CodeWarmUp"/> calls, for a library that is slow the first time. It runs on a worker thread, so
/// it must not touch the game.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RehearsalAttribute : Attribute;
