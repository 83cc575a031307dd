using System.Runtime.CompilerServices;

namespace Blastrix;

public enum PlayerDevices { Both, Mouse, Keys }

/// <summary>The scripted player's keyboard and mouse, including the time that a person needs to use them.</summary>
public sealed class Hands
{
    /// <summary>Seconds to read a button and move the mouse to it.</summary>
    const float TimeToAim = 0.9f;
    /// <summary>The sine of 22.5 degrees, from which a direction needs two keys.</summary>
    const float Diagonal = 0.38f;

    Action? _continuation;
    bool _isDragging;

    /// <summary>With both devices, it steers with keys and clicks buttons with the mouse.</summary>
    public PlayerDevices Uses { get; set; }
    public FrameAwaiter NextFrame => new(this);
    public IEnumerable<string> ButtonsInReach => Button.Enabled.Where(IsInReach).Select(button => button.sceneObject.Path);

    /// <summary>Continues the tasks that await <see cref="NextFrame"/>.</summary>
    public void Resume()
    {
        (var waiting, _continuation) = (_continuation, null);
        waiting?.Invoke();
    }

    public async Task Wait(float seconds)
    {
        for (var end = Clock.RealNowExact + seconds; Clock.RealNowExact < end;) await NextFrame;
    }

    /// <summary>Returns false on timeout.</summary>
    public async Task<bool> WaitUntil(Func<bool> condition, float atMost)
    {
        for (var end = Clock.RealNowExact + atMost; !condition(); await Wait(0.1f))
            if (Clock.RealNowExact >= end) return false;
        return true;
    }

    /// <summary>Holds the keys that are closest to the direction; zero releases them.</summary>
    public void Steer(Vector2 direction)
    {
        if (Uses == PlayerDevices.Mouse)
        {
            Drag(direction);
            return;
        }
        var least = Diagonal * direction.Length();
        // Press before releasing, so that a change of direction does not count as lifting the finger.
        (Key Key, bool IsHeld)[] keys =
            [(Key.D, direction.X > least), (Key.A, -direction.X > least), (Key.W, direction.Y > least), (Key.S, -direction.Y > least)];
        foreach (var (key, isHeld) in keys)
            if (isHeld) Devices.Set(key, true);
        foreach (var (key, isHeld) in keys)
            if (!isHeld) Devices.Set(key, false);
    }

    static Vector2 StickCentre => Screen.Center - new Vector2(900, 500);

    void Drag(Vector2 direction)
    {
        const float StickRadius = 220;
        if (direction == Vector2.Zero)
        {
            if (!_isDragging) return;
            Devices.Move(StickCentre); // anywhere else, letting go throws a bomb
            Devices.Set(MouseButton.Left, _isDragging = false);
            return;
        }
        if (!_isDragging)
        {
            Devices.Move(StickCentre);
            Devices.Set(MouseButton.Left, _isDragging = true);
        }
        Devices.Move(StickCentre + Vector2.Normalize(direction) * StickRadius);
    }

    /// <summary>With the mouse only, clicks the button that has the key, or fires.</summary>
    public async Task Tap(Key key)
    {
        if (Uses != PlayerDevices.Mouse)
        {
            Devices.Set(key, true);
            Devices.Set(key, false);
        }
        else if (Button.Enabled.FirstOrDefault(button => button.Key == key && IsInReach(button)) is { } owner)
        {
            Drag(Vector2.Zero);
            await Click(owner);
        }
        else if (key == Key.Space)
        {
            if (!_isDragging) Devices.Move(StickCentre);
            Devices.Set(MouseButton.Right, true);
            Devices.Set(MouseButton.Right, false);
        }
        await Wait(0.05f);
    }

    /// <summary>Buttons are named as in play scripts: <c>Haul/Close</c> is a button Close anywhere below an object Haul.</summary>
    public bool CanPush(string name) => Find(name) is not null;

    /// <summary>Clicks the button. Returns false if it cannot be pressed in time.</summary>
    public async Task<bool> Push(string name, float patience = 3)
    {
        Steer(Vector2.Zero);
        if (!await WaitUntil(() => CanPush(name), patience)) return false;
        await Wait(TimeToAim);
        return Find(name) is { } button && await Click(button);
    }

    /// <summary>Clicks the button. Returns false if it cannot be pressed any more when the mouse gets there.</summary>
    public async Task<bool> Push(Button button)
    {
        Steer(Vector2.Zero);
        await Wait(TimeToAim);
        return button.IsAlive() && IsInReach(button) && await Click(button);
    }

    async Task<bool> Click(Button button)
    {
        if (Uses == PlayerDevices.Keys)
        {
            if (button.Key == Key.None) throw new InvalidOperationException($"{button.sceneObject.Path} has no key.");
            await Tap(button.Key);
            await Wait(0.15f);
            return true;
        }
        await ClickAt(OnScreen.CenterOf(button.transform));
        return true;
    }

    public async Task ClickAt(Vector2 point)
    {
        Devices.Move(point);
        Devices.Set(MouseButton.Left, true);
        Devices.Set(MouseButton.Left, false);
        await Wait(0.2f);
    }

    /// <summary>
    /// Clicks a button, and throws if that fails. Waits longer than <see cref="Push(string, float)"/>, because the scripted player's time can
    /// pass much faster than a panel is loaded.
    /// </summary>
    public async Task MustPush(string name)
    {
        if (!await Push(name, patience: 30)) throw new OutOfReachException($"the player cannot press {name}, only: {string.Join(", ", ButtonsInReach)}.");
    }

    /// <summary>Scrolls a list with the wheel, down and then up, until one of the buttons can be pressed.</summary>
    public async Task Scroll(string list, params string[] buttons)
    {
        const int MaxNotches = 40;
        if (await WaitUntil(() => buttons.Any(CanPush), 1) || OnScreen.FindShowing(list).FirstOrDefault() is not { } view) return;
        Devices.Move(OnScreen.CenterOf(view));
        for (var notch = 0; notch < 2 * MaxNotches && !buttons.Any(CanPush); notch++)
        {
            Devices.Turn(notch < MaxNotches ? -1 : 1);
            await Wait(0.3f);
        }
    }

    // Called many times per second, so start with the cheapest check.
    static Button? Find(string name)
    {
        var ownName = name.AsSpan(name.LastIndexOf('/') + 1);
        foreach (var button in Button.Enabled)
            if (button.name.StartsWith(ownName) && OnScreen.IsCalled(button.transform, name) && IsInReach(button)) return button;
        return null;
    }

    static bool IsInReach(Button button) => OnScreen.ObstacleToPressing(button.transform) is null;

    public readonly struct FrameAwaiter(Hands hands) : INotifyCompletion
    {
        public bool IsCompleted => false;

        public FrameAwaiter GetAwaiter() => this;
        public void OnCompleted(Action continuation) => hands._continuation = continuation;
        public void GetResult() { }
    }
}

public sealed class OutOfReachException(string message) : TimeoutException(message);
