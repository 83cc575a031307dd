namespace Engine;

/// <summary>The keys in this frame. While the player types in a text field, all of them count as released.</summary>
public static class Keyboard
{
    struct State
    {
        public bool IsDown;
        /// <summary>The frames of the last press and release, and the number of physics steps before the press.</summary>
        public int PressedIn, ReleasedIn, StepsAtPress;
    }

    static readonly State[] _keys = new State[512];
    static int _steps;
    static bool _stopsWriting;

    static Keyboard()
    {
        Statics.OnReset(() =>
        {
            Array.Clear(_keys);
            Typed.Clear();
            Pressed.Clear();
            _steps = 0;
            IsWriting = _stopsWriting = false;
        });
        Loop.Add(Phase.Step, static () => _steps++);
    }

    /// <summary>The characters typed in this frame.</summary>
    internal static readonly List<int> Typed = [];

    /// <summary>The keys pressed in this frame.</summary>
    internal static readonly List<Key> Pressed = [];

    /// <summary>Whether a text field has the focus.</summary>
    public static bool IsWriting { get; private set; }

    public static bool IsHeld(Key key) => !IsWriting && _keys[(int)key].IsDown;

    /// <summary>Whether the key was pressed in this frame. In fixed ticks, it is true in exactly one step after the press.</summary>
    public static bool WasPressed(Key key) => !IsWriting && PressedNow(key);

    public static bool WasReleased(Key key) => !IsWriting && _keys[(int)key].ReleasedIn == Clock.Frame && Clock.Frame > 0;

    internal static bool IsDown(Key key) => _keys[(int)key].IsDown;

    internal static bool PressedNow(Key key)
    {
        ref var state = ref _keys[(int)key];
        if (state.PressedIn == 0) return false;
        return Clock.InFixedStep ? state.StepsAtPress == _steps : state.PressedIn == Clock.Frame;
    }

    /// <summary>While a text field has the focus, other code gets no keys until the end of the frame in which it loses it.</summary>
    internal static void SetWriting(bool writes)
    {
        _stopsWriting = !writes;
        if (writes) IsWriting = true;
    }

    internal static void BeginFrame()
    {
        Typed.Clear();
        Pressed.Clear();
        if (_stopsWriting) IsWriting = _stopsWriting = false;
    }

    internal static void Set(Key key, bool down)
    {
        ref var state = ref _keys[(int)key];
        state.IsDown = down;
        if (down) Pressed.Add(key);
        if (down) (state.PressedIn, state.StepsAtPress) = (Clock.Frame, _steps);
        else state.ReleasedIn = Clock.Frame;
    }

    internal static void ReleaseAll()
    {
        Array.Clear(_keys);
        Typed.Clear();
    }
}
