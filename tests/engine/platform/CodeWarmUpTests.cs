/*
 * Tests that CodeWarmUp compiles the methods of a type ahead of time without running its static
 * initialisation, and that it runs the methods marked as rehearsals. The nested types count in
 * begun and rehearsed whatever was set off.
 */
using System.Runtime;
using System.Runtime.CompilerServices;

namespace Engine.Tests;

public class CodeWarmUpTests
{
    static int begun, rehearsed;

    class WithConstructor
    {
        static readonly List<int> list = [];

        static WithConstructor() => begun++;

        public virtual int Count() => list.Count;
    }

    /// <summary>
    /// Without an explicit static constructor the runtime is freer to choose when the initialiser
    /// runs, so this case is tested separately.
    /// </summary>
    static class WithInitializer
    {
        static readonly int number = ++begun;

        [MethodImpl(MethodImplOptions.AggressiveOptimization)]
        public static int Read() => number;
    }

    static class WithRehearsal
    {
        [Rehearsal]
        static void Rehearse() => rehearsed++;
    }

    // Static constructors register loop callbacks, which is only allowed on the main thread and in a fixed order.
    [Fact]
    public void Compiles_code_and_runs_rehearsals_but_no_static_constructors()
    {
        // Counting only this thread keeps out methods that other threads compile meanwhile.
        var compiled = JitInfo.GetCompiledMethodCount(currentThread: true);
        CodeWarmUp.Prepare(typeof(WithConstructor));
        CodeWarmUp.Prepare(typeof(WithInitializer));
        CodeWarmUp.Rehearse(typeof(WithRehearsal).Assembly);

        Assert.True(JitInfo.GetCompiledMethodCount(currentThread: true) > compiled);
        Assert.Equal(0, begun);
        Assert.Equal(1, rehearsed);
    }
}
