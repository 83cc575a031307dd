namespace Blastrix;

/// <summary>What the player has chosen for this machine. Changes act at once, and are stored by <see cref="SaveSettings"/>.</summary>
public interface IBlastrixSettingsService : IBindableData
{
    bool IsVibrationEnabled { get; set; }
    bool IsSoundEnabled { get; set; }
    bool IsMusicEnabled { get; set; }
    /// <summary>Low quality draws the world with fewer pixels and leaves out decorative effects.</summary>
    bool IsHighQuality { get; set; }
    /// <summary>Whether the debug page has been unlocked on this machine.</summary>
    bool IsDebuggerValidated { get; set; }
    void SaveSettings();
}
