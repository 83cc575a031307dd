namespace Engine;

/// <summary>
/// Decides which presses count. When something else takes the place of what a key or the mouse would press, the next press is hardly meant for
/// it. So it does nothing until the player has paused: for half a second, or longer if it would throw a bomb or begin a run. Who goes on
/// pressing for three times as long means it. Until then, the key on the button is pale. No pause is needed after what the player has brought
/// about with another key or the mouse. But Space, right after a panel that Enter has answered, still belongs to that.
/// </summary>
static class PressRule
{
    const float Pause = 0.5f, PauseBeforeFinal = 1.2f;
    const int LongestInPauses = 3;
    /// <summary>The longest time from a click to the panel that it opens.</summary>
    const float SecondsToOpen = 0.3f;

    /// <summary>
    /// The mouse, and the keys that pass from panel to panel or from thing to thing. All others are only pressed for the one thing that they do.
    /// </summary>
    static Finger[] _fingers = MakeFingers();

    static (Vector2 Mouse, int Changes) _lookedAt;
    static (Key By, float At) _lastClick;

    static PressRule() => Statics.OnReset(() =>
    {
        _fingers = MakeFingers();
        (_lookedAt, _lastClick) = (default, default);
    });

    static Finger[] MakeFingers() => [new(Key.None), new(Key.Enter), new(KeyFinger.FireKey), new(Key.E)];

    /// <summary>Returns whether a press of that key, or a click if it is none, counts now.</summary>
    public static bool CountsFor(Key key)
    {
        foreach (var finger in _fingers)
            if (finger.Key == (key == Key.KeypadEnter ? Key.Enter : key)) return finger.Counts;
        return true;
    }

    /// <summary>Returns whether the control has only just got its key or appeared under the mouse.</summary>
    public static bool HoldsBack(Control control) => _fingers.Any(finger => finger.Target == control && finger.IsTooEarly);

    /// <summary>Called when a key, or the mouse if it is none, has clicked something.</summary>
    public static void Remember(Key by) => _lastClick = (by, Clock.RealNow);

    /// <summary>Looks for changes. Called in every frame, before its presses are handled.</summary>
    public static void Update()
    {
        var now = (Mouse.Position, Canvas.Changes);
        if (now != _lookedAt)
        {
            foreach (var finger in _fingers) finger.Look();
            _lookedAt = now;
        }
        foreach (var finger in _fingers) finger.Follow();
    }

    /// <summary>A key, or the mouse if it is none.</summary>
    sealed class Finger(Key key)
    {
        float _from, _latest, _lastPress = float.MinValue;

        public Key Key => key;

        /// <summary>What it would press now: a control, the play area or nothing.</summary>
        public Component? Target { get; private set; }

        public bool Counts => !IsTooEarly && !FollowsEnter;

        public bool IsTooEarly => Clock.RealNow < _from;

        // In the world, the player can be in a hurry.
        bool FollowsEnter => key == KeyFinger.FireKey && _lastClick.By == Key.Enter
            && Clock.RealNow - _lastClick.At < (Target is PlayArea ? Pause : PauseBeforeFinal);

        bool IsMouse => key == Key.None;

        float NeededPause => Target is PlayArea || Target is Button button && button.Key == KeyFinger.FireKey
            ? PauseBeforeFinal : Pause;

        public void Look()
        {
            var old = Target;
            Target = IsMouse ? WhatIsAt(Mouse.Position)
                : ButtonKeys.Find(key) ?? (key == KeyFinger.FireKey ? PlayArea.Open : null) as Component;
            if (Target == old) return;
            ShowKey(old, counts: true);
            if (HasChosen(old))
            {
                _from = 0;
                return;
            }
            // Where nothing was before, there is nothing else that a press can be meant for.
            var isExpected = old is null || _lastClick.By != key && Clock.RealNow - _lastClick.At < SecondsToOpen;
            _from = (isExpected ? _lastPress : Clock.RealNow) + NeededPause;
            _latest = Clock.RealNow + NeededPause * LongestInPauses;
        }

        public void Follow()
        {
            if (IsMouse ? Mouse.WasPressed() : Keyboard.WasPressed(key))
            {
                _lastPress = Clock.RealNow;
                if (IsTooEarly) _from = Math.Min(_lastPress + NeededPause, _latest);
            }
            ShowKey(Target, Counts);
        }

        void ShowKey(Component? target, bool counts)
        {
            if (target is Button button && button.Key == key) button.IsKeyTooEarly = !counts;
        }

        /// <summary>Returns whether the player has moved the mouse to the target, or the key to another item in view.</summary>
        bool HasChosen(Component? old) => IsMouse ? Mouse.Position != _lookedAt.Mouse && WhatIsAt(_lookedAt.Mouse) != Target
            : old is Control { IsActiveAndEnabled: true } && IsInView(old.GetComponentInParent<ScrollList>()?.transform ?? old.transform);

        static bool IsInView(Transform place) => Pointers.HitTest(OnScreen.CenterOf(place))?.transform.IsChildOf(place) == true;

        static Component? WhatIsAt(Vector2 place) => Pointers.HitTest(place) is not { } hit ? null
            : hit.GetComponentInParent<Control>() ?? hit.GetComponentInParent<PlayArea>() as Component;
    }
}
