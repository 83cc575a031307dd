namespace Engine;

/// <summary>
/// Hosts and play scripts report mouse and key events here, in order. Each frame takes at most one change per button, so a click that
/// starts and ends between two frames is still reported as pressed and then released.
/// </summary>
public static class Devices
{
    enum Kind { Move, Button, Key, Text, Wheel }

    readonly record struct Report(Kind Kind, int Code, bool IsDown, Vector2 Value);

    static readonly Queue<Report> _waiting = new();
    static readonly HashSet<int> _changed = [];

    static Devices()
    {
        Statics.OnReset(() => { _waiting.Clear(); _changed.Clear(); LastPlace = default; });
        Loop.Add(Phase.Input, BeginFrame);
    }

    /// <summary>Reports a mouse movement to a screen point.</summary>
    public static void Move(Vector2 point)
    {
        LastPlace = point;
        _waiting.Enqueue(new(Kind.Move, 0, false, point));
    }

    /// <summary>The mouse position after all pending events.</summary>
    internal static Vector2 LastPlace { get; private set; }

    public static void Set(MouseButton button, bool down) => _waiting.Enqueue(new(Kind.Button, (int)button, down, default));
    public static void Set(Key key, bool down) => _waiting.Enqueue(new(Kind.Key, (int)key, down, default));
    public static void Type(int character) => _waiting.Enqueue(new(Kind.Text, character, false, default));
    /// <summary>Reports a turn of the wheel by this many notches; positive is up.</summary>
    public static void Turn(float notches) => _waiting.Enqueue(new(Kind.Wheel, 0, false, new(0, notches)));

    static void BeginFrame()
    {
        Keyboard.BeginFrame();
        Mouse.BeginFrame();
        _changed.Clear();
        while (_waiting.TryPeek(out var report) && Take(report)) _waiting.Dequeue();
        Touches.BeginFrame();
        InputAxes.BeginFrame();
    }

    static bool Take(Report report)
    {
        switch (report.Kind)
        {
            case Kind.Move:
                // A press or release must happen at the position that the mouse had then.
                if (_changed.Contains(~(int)MouseButton.Left)) return false;
                Mouse.Position = report.Value;
                return true;
            case Kind.Wheel: Mouse.Wheel += report.Value.Y; return true;
            case Kind.Text: Keyboard.Typed.Add(report.Code); return true;
            case Kind.Button:
                if (Mouse.IsHeld((MouseButton)report.Code) == report.IsDown) return true;
                if (!_changed.Add(~report.Code)) return false;
                Mouse.Set((MouseButton)report.Code, report.IsDown);
                return true;
            default:
                if (Keyboard.IsDown((Key)report.Code) == report.IsDown) return true;
                if (!_changed.Add(report.Code)) return false;
                Keyboard.Set((Key)report.Code, report.IsDown);
                return true;
        }
    }

    /// <summary>Releases all buttons, because a window without the focus gets no release events.</summary>
    internal static void ReleaseAll()
    {
        _waiting.Clear();
        Keyboard.ReleaseAll();
        Mouse.ReleaseAll();
        Touches.CancelAll();
    }
}
