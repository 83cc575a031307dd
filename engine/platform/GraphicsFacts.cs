using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>Reads information about the graphics card and the monitor from the open window.</summary>
static unsafe class GraphicsFacts
{
    const int Renderer = 0x1F01, Version = 0x1F02;

    /// <summary>The names of drivers that draw on the processor.</summary>
    static readonly string[] _softwareDrivers = ["llvmpipe", "softpipe", "SwiftShader", "Microsoft Basic Render", "GDI Generic"];

    /// <summary>The name and version of the driver of the open window.</summary>
    public static string Driver => $"{Ask(Renderer)} {Ask(Version)}";

    /// <summary>Whether the driver of the open window draws on the processor instead of a graphics card.</summary>
    public static bool IsSoftware => Ask(Renderer) is var driver
        && _softwareDrivers.Any(name => driver.Contains(name, StringComparison.OrdinalIgnoreCase));

    public static DeviceFacts AddTo(DeviceFacts facts)
    {
        if (!MainThread.IsHere || !Raylib.IsWindowReady()) return facts;
        var monitor = Raylib.GetCurrentMonitor();
        var millimetres = Raylib.GetMonitorPhysicalWidth(monitor);
        return facts with
        {
            GraphicsDevice = Ask(Renderer),
            GraphicsInterface = "OpenGL " + Ask(Version),
            ScreenDensity = millimetres > 0 ? Raylib.GetMonitorWidth(monitor) / (millimetres / 25.4f) : 0,
        };
    }

    static string Ask(int what) => Function("glGetString") is not 0 and var getString
        ? Marshal.PtrToStringUTF8(((delegate* unmanaged<int, nint>)getString)(what)) ?? ""
        : "";

    /// <summary>Returns 0 if the graphics driver does not have the function.</summary>
    public static nint Function(string name)
    {
        var library = OperatingSystem.IsWindows() ? "opengl32"
            : OperatingSystem.IsMacOS() ? "/System/Library/Frameworks/OpenGL.framework/OpenGL" : "libGL.so.1";
        if (!NativeLibrary.TryLoad(library, out var gl)) return 0;
        if (NativeLibrary.TryGetExport(gl, name, out var function)) return function;
        // The library of Windows only has the oldest functions itself.
        if (!OperatingSystem.IsWindows() || !NativeLibrary.TryGetExport(gl, "wglGetProcAddress", out var find)) return 0;
        var text = Marshal.StringToCoTaskMemUTF8(name);
        function = ((delegate* unmanaged<nint, nint>)find)(text);
        Marshal.FreeCoTaskMem(text);
        return function;
    }
}
