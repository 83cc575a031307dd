using System.Reflection;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>
/// Has the runtime load and compile code on a spare core before it is first called. Otherwise the frame in which something happens for
/// the first time pays for that, with 10 to 20 ms even in a build that is compiled ahead.
/// </summary>
public static class CodeWarmUp
{
    const BindingFlags Declared = BindingFlags.DeclaredOnly | BindingFlags.Instance | BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic;

    /// <summary>Prepares the engine, its solver and these assemblies. None of their code runs, not even a static constructor.</summary>
    public static Task Start(TimeSpan delay, params Assembly[] assemblies) => Task.Factory.StartNew(() =>
    {
        Thread.Sleep(delay);
        foreach (var assembly in (Assembly[])[typeof(CodeWarmUp).Assembly, Assembly.Load("Aether.Physics2D"), .. assemblies])
            foreach (var type in assembly.GetTypes()) Prepare(type);
    }, TaskCreationOptions.LongRunning);

    internal static void Prepare(Type type)
    {
        if (type.ContainsGenericParameters || type.IsSubclassOf(typeof(Delegate))) return;
        foreach (var method in (MethodBase[])[.. type.GetConstructors(Declared), .. type.GetMethods(Declared)])
            if (!method.IsAbstract && !method.ContainsGenericParameters && (method.Attributes & MethodAttributes.PinvokeImpl) == 0)
                Prepare(method);
    }

    static void Prepare(MethodBase method)
    {
        // A virtual method is only prepared once it has an entry point, which asking for its address gives it.
        method.MethodHandle.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }
}
