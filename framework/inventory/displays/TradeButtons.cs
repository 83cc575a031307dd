namespace Norvane;

/// <summary>Handles clicks on buttons that spend something, so that a double click only pays once.</summary>
public static class TradeButtons
{
    /// <summary>A display ignores further clicks for this many real seconds.</summary>
    public const float DoubleClickTime = 0.3f;

    // Stored per display, not per state, because after the first click another state's button can be under the pointer. Weak, or it would
    // keep the display's map in memory.
    static readonly WeakReference _lastDisplay = new(null);
    static double _lastClickTime;

    static TradeButtons() => Statics.OnReset(() => _lastDisplay.Target = null);

    /// <summary>Adds a listener to each button, and returns the action that removes them.</summary>
    public static Action Listen(MonoStateComponent state, Button[] buttons, Action<Button> onClick)
    {
        Action remove = () => { };
        foreach (var button in buttons)
        {
            button.Clicked += OnClicked;
            remove += () => button.Clicked -= OnClicked;

            void OnClicked()
            {
                if (state.IsRunning && TakeClick(state.Actor)) onClick(button);
            }
        }
        return remove;
    }

    public static void SetActive(this Button[] buttons, bool isActive)
    {
        foreach (var button in buttons)
            if (button.IsAlive()) button.sceneObject.SetActive(isActive);
    }

    static bool TakeClick(IActor display)
    {
        if (display == _lastDisplay.Target && Clock.RealNowExact - _lastClickTime < DoubleClickTime) return false;
        (_lastDisplay.Target, _lastClickTime) = (display, Clock.RealNowExact);
        return true;
    }
}
