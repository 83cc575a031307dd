namespace Blastrix;

/// <summary>What the player has chosen for this machine.</summary>
public interface IBlastrixSettingsService : IBindableData
{
    /// <summary>Whether there is room for what is only beautiful.</summary>
    bool IsHighQuality { get; set; }
}
