using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Counts mouse presses through a second connection to the X server. Raylib only reports whether a button is down, so a press and release
/// between two polls, such as a tap on a touchpad, would be lost.
/// </summary>
sealed unsafe partial class RawClicks : IDisposable
{
    const string X11 = "libX11.so.6", XInput = "libXi.so.6";
    const int GenericEvent = 35, RawButtonPress = 15, AllMasterDevices = 1;

    readonly int _extension;
    nint _display;

    RawClicks(nint display, int extension) => (_display, _extension) = (display, extension);

    /// <summary>Returns null if there is no X server with XInput 2.</summary>
    public static RawClicks? Open()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad(X11, out _) || !NativeLibrary.TryLoad(XInput, out _)) return null;
        var display = XOpenDisplay(0);
        if (display == 0) return null;

        // From version 2.1 on, raw events also arrive while another connection has grabbed the pointer, which happens while a button is
        // pressed.
        int major = 2, minor = 1;
        if (XQueryExtension(display, "XInputExtension", out var extension, out _, out _) == 0
            || XIQueryVersion(display, ref major, ref minor) != 0)
        {
            XCloseDisplay(display);
            return null;
        }

        var bits = 1 << RawButtonPress;
        var mask = new EventMask { Device = AllMasterDevices, Length = sizeof(int), Bits = &bits };
        XISelectEvents(display, XDefaultRootWindow(display), &mask, 1);
        XSync(display, 0);
        return new RawClicks(display, extension);
    }

    /// <summary>Returns the next press anywhere on the screen; false if there is none.</summary>
    public bool TryTake(out MouseButton button)
    {
        var buffer = stackalloc long[24];   // the size of an X event
        var cookie = (Cookie*)buffer;
        while (XPending(_display) > 0)
        {
            XNextEvent(_display, buffer);
            if (cookie->Type != GenericEvent || cookie->Extension != _extension || XGetEventData(_display, cookie) == 0) continue;
            var physical = cookie->Kind == RawButtonPress ? cookie->Data->Button : 0;
            XFreeEventData(_display, cookie);
            if (Translate(physical) is not { } pressed) continue;
            button = pressed;
            return true;
        }
        button = default;
        return false;
    }

    // Raw events come before the pointer mapping, which swaps the buttons for left-handed users.
    MouseButton? Translate(int physical)
    {
        if (physical is < 1 or > 3) return null;
        var mapping = stackalloc byte[3] { 1, 2, 3 };
        XGetPointerMapping(_display, mapping, 3);
        return mapping[physical - 1] switch { 1 => MouseButton.Left, 2 => MouseButton.Middle, 3 => MouseButton.Right, _ => null };
    }

    public void Dispose()
    {
        if (_display != 0) XCloseDisplay(_display);
        _display = 0;
    }

#pragma warning disable CS0649 // filled by the X library
    struct EventMask
    {
        public int Device, Length;
        public int* Bits;
    }

    struct Cookie
    {
        public int Type;
        public nuint Serial;
        public int WasSent;
        public nint Display;
        public int Extension, Kind;
        public uint Id;
        public RawEvent* Data;
    }

    struct RawEvent
    {
        public int Type;
        public nuint Serial;
        public int WasSent;
        public nint Display;
        public int Extension, Kind;
        public nuint Time;
        public int Device, Source, Button;
    }
#pragma warning restore CS0649

    [LibraryImport(X11)] private static partial nint XOpenDisplay(nint name);
    [LibraryImport(X11)] private static partial int XCloseDisplay(nint display);
    [LibraryImport(X11)] private static partial nuint XDefaultRootWindow(nint display);
    [LibraryImport(X11)] private static partial int XSync(nint display, int discard);
    [LibraryImport(X11)] private static partial int XPending(nint display);
    [LibraryImport(X11)] private static partial int XNextEvent(nint display, long* next);
    [LibraryImport(X11)] private static partial int XGetEventData(nint display, Cookie* cookie);
    [LibraryImport(X11)] private static partial void XFreeEventData(nint display, Cookie* cookie);
    [LibraryImport(X11)] private static partial int XGetPointerMapping(nint display, byte* mapping, int length);
    [LibraryImport(X11, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int XQueryExtension(nint display, string name, out int code, out int firstEvent, out int firstError);
    [LibraryImport(XInput)] private static partial int XIQueryVersion(nint display, ref int major, ref int minor);
    [LibraryImport(XInput)] private static partial int XISelectEvents(nint display, nuint window, EventMask* masks, int count);
}
