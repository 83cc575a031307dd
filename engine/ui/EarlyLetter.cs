namespace Engine;

/// <summary>
/// A letter that the player has pressed a moment before its button appears. It presses that button as soon as it can. Until then, a digit
/// does nothing: it is meant for the panel that the letter opens, and would pay for something else.
/// </summary>
static class EarlyLetter
{
    const float SecondsToWait = 1;

    static (Key Key, float At) _early;

    static EarlyLetter() => Statics.OnReset(Forget);

    public static void Forget() => _early = default;

    /// <summary>Called when a key has been pressed for which there is no button.</summary>
    public static void Await(Key key)
    {
        // The others steer, or would answer whatever comes.
        if (key is >= Key.A and <= Key.Z and not (Key.W or Key.A or Key.S or Key.D or Key.E)) _early = (key, Clock.RealNow);
    }

    static bool IsAwaited => _early.Key != Key.None && Clock.RealNow - _early.At < SecondsToWait;

    /// <summary>Returns whether the key was pressed for the panel of an earlier letter. Any other key shows that the player goes on.</summary>
    public static bool Precedes(Key key)
    {
        if (IsAwaited && key is >= Key.Digit0 and <= Key.Digit9) return true;
        Forget();
        return false;
    }

    /// <summary>Returns whether the button of an earlier press is there now, and forgets that press.</summary>
    public static bool TryTake(out Key key, [NotNullWhen(true)] out Button? button)
    {
        key = _early.Key;
        button = IsAwaited ? ButtonKeys.Find(key) : null;
        if (button is not { CanInteract: true }) return false;
        Forget();
        return true;
    }
}
