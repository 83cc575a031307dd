using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Returns freed memory to the system. Left alone, both the collector and the C library keep the most they ever needed.</summary>
public static unsafe class ProcessMemory
{
    // A software driver takes a hundred blocks of 64 KB and a few bytes for each frame and returns them after it. If they came on new
    // pages every time, that would be a third of its work.
    const int LargeBlockOfFrame = 68 << 10, KeptByFrame = 16 << 20;

    // Between the frames, worker threads use such blocks too, and each of their heaps would keep as much.
    const int LargeBlock = 64 << 10, KeptFree = 4 << 20;

    // The C library's numbers for its settings.
    const int TrimThreshold = -1, MapThreshold = -3, MostArenas = -8;

    const string FileLine = "RssFile:";

    static readonly delegate* unmanaged<int, int, int> setOption = (delegate* unmanaged<int, int, int>)FromCLibrary("mallopt");
    static bool isApart, makesProgram;

    /// <summary>What the textures on the graphics card take. A software driver keeps them inside the process.</summary>
    public static long TextureBytes => Gpu.TextureBytes;

    /// <summary>Pages of program files. The system shares them between processes, and drops them when memory runs short. 0 outside Linux.</summary>
    public static long FileBytes =>
        OperatingSystem.IsLinux() && File.ReadLines("/proc/self/status").FirstOrDefault(static line => line.StartsWith(FileLine)) is { } line
            ? long.Parse(line.AsSpan()[FileLine.Length..^" kB".Length]) << 10
            : 0;

    /// <summary>Lets all threads share two native heaps. Otherwise each has its own, with gaps that no other can fill.</summary>
    internal static void ShareHeaps() => Set(MostArenas, 2);

    /// <summary>Gives large native blocks pages of their own. Among the small ones, each texture that goes would leave a hole.</summary>
    internal static void KeepLargeBlocksApart()
    {
        isApart = true;
        EndFrame();
    }

    /// <summary>To be called around the drawing of a frame.</summary>
    internal static void BeginFrame()
    {
        if (!isApart) return;
        Set(TrimThreshold, KeptByFrame);
        if (!makesProgram) Set(MapThreshold, LargeBlockOfFrame);
    }

    internal static void EndFrame()
    {
        if (!isApart) return;
        Set(TrimThreshold, KeptFree);
        if (!makesProgram) Set(MapThreshold, LargeBlock);
    }

    /// <summary>
    /// To be called around the making of a shader program. A software driver keeps dozens of blocks of 32 KB for each and fills only
    /// a part of them; on new pages, the rest takes no memory.
    /// </summary>
    internal static void BeginProgram()
    {
        // Blocks that fit into a gap get its pages, which are new again after this. It takes a millisecond, too long for the start.
        if (isApart) Trim();
        makesProgram = true;
        Set(MapThreshold, 24 << 10);
    }

    internal static void EndProgram()
    {
        makesProgram = false;
        Set(MapThreshold, LargeBlockOfFrame);
    }

    static void Set(int setting, int value)
    {
        if (setOption is not null) setOption(setting, value);
    }

    /// <summary>A full garbage collection. It takes several frames' time, so it is for moments when the screen is covered.</summary>
    /// <param name="compacts">Whether the gaps in the heap go too, which takes half as long again.</param>
    internal static void GiveBack(bool compacts)
    {
        if (compacts) GC.Collect(GC.MaxGeneration, GCCollectionMode.Aggressive, blocking: true, compacting: true);
        else GC.Collect();
        Gpu.UnloadAbandoned();
        Gpu.RestCompiler();
        Trim();
    }

    /// <summary>Returns the free pages of the native heaps. The driver would keep them all, for the most that any frame has needed.</summary>
    internal static void Trim()
    {
        var trim = (delegate* unmanaged<nuint, int>)FromCLibrary("malloc_trim");
        if (trim is not null) trim(0);
    }

    /// <summary>Returns 0 where the function does not exist.</summary>
    static nint FromCLibrary(string function) =>
        OperatingSystem.IsLinux() && NativeLibrary.TryGetExport(NativeLibrary.GetMainProgramHandle(), function, out var address) ? address : 0;
}
