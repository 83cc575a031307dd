namespace Blastrix;

/// <summary>Effects that a phone's vibrator knows by itself.</summary>
public enum AndroidPredefinedEffect { Click = 0, DoubleClick = 1, Tick = 2, Thud = 3, Pop = 4, HeavyClick = 5, TextureTick = 6 }

/// <summary>The same for the other kind of phone.</summary>
public enum iOSPredefinedEffect
{
    NotificationError = 0, NotificationSuccess = 1, NotificationWarning = 2, ImpactLight = 3, ImpactMedium = 4, ImpactHeavy = 5,
    ImpactSoft = 6, ImpactRigid = 7, SelectionFeedback = 8,
}

/// <summary>Plays on the machine's vibrator. Without one every call returns quietly.</summary>
public static class BuzzwellsPlayer
{
    static BuzzwellsPlayer() => Statics.OnReset(() => IsHapticEnabled = true);

    /// <summary>Patterns that already play go on.</summary>
    public static bool IsHapticEnabled { get; set; } = true;

    public static void PlayPredefinedHaptic(iOSPredefinedEffect iOSHaptic, AndroidPredefinedEffect androidHaptic)
    {
        if (IsHapticEnabled) Vibration.Play((VibrationEffect)androidHaptic);
    }
}
