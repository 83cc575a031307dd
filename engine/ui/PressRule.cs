namespace Engine;

/// <summary>
/// Decides which presses count. A press is meant for what the player has seen: when a key passes to another button, or something else
/// appears under the resting mouse, presses do nothing for the first moment. What the player has just opened with another key or the mouse
/// is expected, and takes presses at once. But nobody should throw a bomb or begin a run by clicking through panels: those wait for a pause
/// between the presses, whichever keys those are. Nor do buttons take the presses of a player who is still firing. And a letter that
/// comes too early presses its button as soon as that is there.
/// </summary>
static class PressRule
{
    /// <summary>The time that a player needs to notice a change and to hold back a press.</summary>
    const float SecondsToSee = 0.5f;
    /// <summary>Who fires more slowly is not busy any more.</summary>
    const float SecondsToPause = 0.7f;
    /// <summary>
    /// Presses that follow each other more slowly are not one series. Clicks are, at the pace of a reader; but who answers with another key and
    /// then begins to fire soon means it.
    /// </summary>
    const float SecondsBetweenClicks = 1, SecondsBetweenKeys = 0.35f, SecondsToChange = 0.2f;
    /// <summary>How long a button waits for a pause, and how long bombs and runs do. Later presses are meant for them.</summary>
    const float LongestSeries = 1.5f, LongestBeforeFinal = 3;
    /// <summary>The longest time from a click to the panel that it opens.</summary>
    const float SecondsToOpen = 0.3f;
    /// <summary>How long a letter waits for its button.</summary>
    const float SecondsToWait = 1;

    /// <summary>
    /// The keys that pass from panel to panel, or from thing to thing. All others are only pressed for the one thing that they do.
    /// </summary>
    static readonly Key[] _sharedKeys = [Key.Enter, Key.Space, Key.E];

    /// <summary>What a key or the mouse would press (a control, the play area or nothing), and from when on it does.</summary>
    /// <param name="Latest">When it does even without a pause between the presses.</param>
    /// <param name="FiresUntil">Until then, presses still belong to those that the world has received.</param>
    readonly record struct Target(Component? What, float From = 0, float Latest = 0, float FiresUntil = 0)
    {
        public bool IsReady => Clock.RealNow >= From && (What is PlayArea || !IsFiring || Clock.RealNow >= Latest);

        bool IsFiring => Clock.RealNow < FiresUntil;

        /// <summary>Whether a press can't be taken back, since it throws a bomb, or begins a run or a spin.</summary>
        bool IsFinal => What is PlayArea || What is Button button && button.Key == KeyFinger.FireKey;

        public Target ChangeTo(Component? what, bool isExpected, float pauseAt)
        {
            if (IsFiring && what is PlayArea) return this with { What = what, From = 0 };
            // Where nothing was before, there is nothing else that a press can be meant for.
            var countsAtOnce = isExpected || What is null && Clock.RealNow >= From;
            var next = new Target(what, countsAtOnce ? 0 : Clock.RealNow + SecondsToSee, Clock.RealNow + LongestSeries,
                isExpected ? 0 : FiresUntil);
            return !next.IsFinal ? next
                : next with { From = Math.Max(next.From, pauseAt), Latest = Clock.RealNow + LongestBeforeFinal };
        }

        public Target Follow(bool isHeld, float pauseAt)
        {
            var pause = Clock.RealNow + SecondsToPause;
            var from = What is null && isHeld ? pause
                : IsFinal && Clock.RealNow < From ? Math.Min(Math.Max(From, pauseAt), Latest) : From;
            var fires = What is PlayArea ? IsReady : IsFiring && !IsReady;
            return this with { From = from, FiresUntil = !isHeld ? FiresUntil : fires ? pause : 0 };
        }
    }

    static readonly Target[] _ofKeys = new Target[_sharedKeys.Length];
    static Target _ofMouse;
    /// <summary>When the presses that have begun on a button are over, unless another one follows.</summary>
    static float _mousePauseAt, _keysPauseAt;
    /// <summary>The same for those of the fire key among them.</summary>
    static float _firePauseAt;
    static (Vector2 Mouse, int Changes) _lookedAt;
    /// <summary>A letter that had no button when it was pressed.</summary>
    static (Key Key, float At) _early;
    /// <summary>The key that has clicked the last button, or none for the mouse.</summary>
    static (Key Key, float At) _lastClick;

    static PressRule() => Statics.OnReset(() =>
    {
        Array.Clear(_ofKeys);
        (_ofMouse, _mousePauseAt, _keysPauseAt, _firePauseAt) = (default, 0, 0, 0);
        (_lookedAt, _early, _lastClick) = (default, default, (default, float.MinValue));
    });

    /// <summary>Whether a click counts now.</summary>
    public static bool CountsForMouse => _ofMouse.What is null || _ofMouse.IsReady;

    /// <summary>Returns whether a press of that key counts now.</summary>
    public static bool CountsFor(Key key)
    {
        var index = Array.IndexOf(_sharedKeys, key == Key.KeypadEnter ? Key.Enter : key);
        return index < 0 || _ofKeys[index].IsReady;
    }

    /// <summary>Returns whether the control has only just got its key or appeared under the mouse.</summary>
    public static bool HoldsBack(Control control)
    {
        foreach (var target in _ofKeys)
            if (target.What == control && !target.IsReady) return true;
        return _ofMouse.What == control && !_ofMouse.IsReady;
    }

    /// <summary>Called when a key, or the mouse, has clicked something.</summary>
    public static void Remember(Key clicked)
    {
        _lastClick = (clicked, Clock.RealNow);
        if (clicked == Key.None) _mousePauseAt = Clock.RealNow + SecondsBetweenClicks;
        else
        {
            _keysPauseAt = Clock.RealNow + SecondsBetweenKeys;
            _firePauseAt = Math.Max(_firePauseAt, Clock.RealNow + (clicked == KeyFinger.FireKey ? SecondsToPause : SecondsToChange));
        }
    }

    /// <summary>Called when a key has been pressed for which there is no button.</summary>
    public static void Await(Key key)
    {
        var isMeantForOne = key is >= Key.A and <= Key.Z and not (Key.W or Key.A or Key.S or Key.D) && !_sharedKeys.Contains(key);
        if (isMeantForOne) _early = (key, Clock.RealNow);
    }

    /// <summary>Returns whether the button of an earlier press is there now, and forgets that press.</summary>
    public static bool TryTakeLate(out Key key, [NotNullWhen(true)] out Button? button)
    {
        key = _early.Key;
        button = key != Key.None && Clock.RealNow - _early.At < SecondsToWait ? ButtonKeys.Find(key) : null;
        if (button is not { CanInteract: true }) return false;
        _early = default;
        return true;
    }

    /// <summary>Looks for changes. Called in every frame, before its presses are handled.</summary>
    public static void Update()
    {
        if (Keyboard.Pressed.Count > 0 || Mouse.WasPressed()) _early = default;
        var now = (Mouse.Position, Canvas.Changes);
        if (now != _lookedAt)
        {
            LookAtMouse();
            for (var i = 0; i < _sharedKeys.Length; i++) LookAtKey(_sharedKeys[i], ref _ofKeys[i]);
            _lookedAt = now;
        }
        if (Mouse.WasPressed()) Prolong(ref _mousePauseAt, SecondsBetweenClicks);
        foreach (var key in _sharedKeys)
            if (Keyboard.WasPressed(key)) Prolong(ref _keysPauseAt, SecondsBetweenKeys);
        if (Keyboard.WasPressed(KeyFinger.FireKey)) Prolong(ref _firePauseAt, SecondsToPause);
        _ofMouse = _ofMouse.Follow(Mouse.IsHeld(), PauseAt(Key.None, _ofMouse.What));
        for (var i = 0; i < _sharedKeys.Length; i++)
            _ofKeys[i] = _ofKeys[i].Follow(Keyboard.IsHeld(_sharedKeys[i]), PauseAt(_sharedKeys[i], _ofKeys[i].What));
    }

    /// <summary>
    /// Until when a press there would belong to earlier ones. A run waits longer than the world, where the player can be in a hurry.
    /// </summary>
    static float PauseAt(Key key, Component? what) => (key == Key.None, what is PlayArea) switch
    {
        (true, true) => _mousePauseAt,
        (false, true) => _firePauseAt,
        (true, false) => _mousePauseAt + SecondsBetweenKeys,
        _ => _keysPauseAt + SecondsBetweenKeys,
    };

    static void Prolong(ref float pauseAt, float pause)
    {
        if (Clock.RealNow < pauseAt) pauseAt = Clock.RealNow + pause;
    }

    static void LookAtMouse()
    {
        var what = WhatIsAt(Mouse.Position);
        if (what == _ofMouse.What) return;
        var hasAimed = Mouse.Position != _lookedAt.Mouse && WhatIsAt(_lookedAt.Mouse) != what;
        // Only scrolling may bring the next item. One that takes the place of another is as unexpected as anywhere.
        var list = _ofMouse.What is { IsActiveAndEnabled: true } old ? old.GetComponentInParent<ScrollList>() : null;
        _ofMouse = hasAimed ? new(what) : _ofMouse.ChangeTo(what, IsExpected(list, Key.None), PauseAt(Key.None, what));
    }

    static Component? WhatIsAt(Vector2 place) => Pointers.HitTest(place) is not { } hit ? null
        : hit.GetComponentInParent<Control>() ?? hit.GetComponentInParent<PlayArea>() as Component;

    static void LookAtKey(Key key, ref Target target)
    {
        var what = ButtonKeys.Find(key) ?? (key == KeyFinger.FireKey ? PlayArea.Open : null) as Component;
        if (what == target.What) return;
        target = target.ChangeTo(what, IsExpected(target.What, key), PauseAt(key, what));
    }

    /// <summary>
    /// Returns whether the player has brought the change about: by a click with another key, or by choosing another item of a list.
    /// </summary>
    static bool IsExpected(Component? old, Key key) =>
        _lastClick.Key != key && Clock.RealNow - _lastClick.At < SecondsToOpen || IsStillThere(old);

    static bool IsStillThere(Component? old)
    {
        if (old is not (Control or ScrollList) || !old.IsActiveAndEnabled) return false;
        var place = old.GetComponentInParent<ScrollList>()?.transform ?? old.transform; // it may have been scrolled out of view
        return Pointers.HitTest(OnScreen.CenterOf(place))?.transform.IsChildOf(place) == true;
    }
}
