using System.Reflection;
using System.Reflection.Metadata.Ecma335;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Loads and compiles code on a spare core before it is first called. Otherwise, the frame with the first call takes 10 to 20 ms longer,
/// even in a build that is compiled ahead of time.
/// </summary>
public static class CodeWarmUp
{
    /// <summary>
    /// Prepares the engine, the physics solver and these assemblies. Of their code, only methods with <see cref="RehearsalAttribute"/> are
    /// run.
    /// </summary>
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
            // Without an address, the method is abstract or implemented outside the file.
            if (method.RelativeVirtualAddress != 0 && method.GetGenericParameters().Count == 0)
                Prepare(type.Module.ModuleHandle.GetRuntimeMethodHandleFromMetadataToken(MetadataTokens.GetToken(handle)));
        }
    }

    static void Prepare(RuntimeMethodHandle method)
    {
        // A virtual method is only prepared if it has an entry point, which is created by requesting its address.
        method.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method);
    }

    internal static void Rehearse(Assembly assembly)
    {
        foreach (var rehearsal in MethodTable.MarkedWith<RehearsalAttribute>(assembly)) rehearsal.Invoke(null, null);
    }
}

/// <summary>
/// Marks a static method that <see cref="CodeWarmUp"/> calls, for a library that is slow on first use. It runs on a worker thread, so it
/// must not access the game.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class RehearsalAttribute : Attribute;
