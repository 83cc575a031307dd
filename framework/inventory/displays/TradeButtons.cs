namespace Norvane;

/// <summary>Handles clicks on buttons that spend something, so that a double click only pays once.</summary>
public static class TradeButtons
{
    /// <summary>A display ignores further clicks for this many real seconds.</summary>
    public const float DoubleClickTime = 0.4f;
    /// <summary>Longer, if the first click was the last that the player could pay, and the next would open a panel instead.</summary>
    const float ChangedClickTime = 0.7f;

    /// <summary>The state that took the last click. Weak, or it would keep the map of its display in memory.</summary>
    static readonly WeakReference _last = new(null);
    static double _lastClickTime;

    static TradeButtons() => Statics.OnReset(() => _last.Target = null);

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
                if (state.IsRunning && TakeClick(state)) onClick(button);
            }
        }
        return remove;
    }

    public static void SetActive(this Button[] buttons, bool isActive)
    {
        foreach (var button in buttons)
            if (button.IsAlive()) button.sceneObject.SetActive(isActive);
    }

    static bool TakeClick(MonoStateComponent state)
    {
        var pause = state == _last.Target ? DoubleClickTime : ChangedClickTime;
        if (_last.Target is MonoStateComponent last && last.Actor == state.Actor && Clock.RealNowExact - _lastClickTime < pause) return false;
        (_last.Target, _lastClickTime) = (state, Clock.RealNowExact);
        return true;
    }
}
