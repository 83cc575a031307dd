namespace Blastrix;

/// <summary>The player's settings for this computer. Changes apply at once, and are saved by <see cref="SaveSettings"/>.</summary>
public interface IBlastrixSettingsService : IBindableData
{
    bool IsVibrationEnabled { get; set; }
    bool IsSoundEnabled { get; set; }
    bool IsMusicEnabled { get; set; }
    /// <summary>Low quality draws the world at a lower resolution and omits decorative effects.</summary>
    bool IsHighQuality { get; set; }
    /// <summary>True if the debug page has been unlocked on this computer.</summary>
    bool IsDebuggerValidated { get; set; }
    void SaveSettings();
}
