namespace Blastrix;

/// <summary>Shows over the whole screen that an item was spent, is missing, or was gained. It does not change the inventory.</summary>
/// <remarks>One animation plays at a time. Each callback is called once: early, if another request cuts its animation short.</remarks>
public interface IBlastrixOverlayUIItemAnimation
{
    void PlayItemConsumeAnimation(ItemKeyProvider consumedItem, Action? onEnded);
    void PlayItemRequiredAnimation(ItemKeyProvider requiredItem, Action? onEnded);
    void PlayItemGainedAnimation(ItemKeyProvider gainedItem, int amount, Action? onEnded);
    bool IsPlayingAnimation { get; }
}
