/*
 * Sets the count of a bomb to ten and selects it whenever the player is released, for as long as
 * the component is enabled.
 */
namespace Blastrix;

/// <summary>Gives the player's unit ten of a bomb at each release, and selects it.</summary>
public class SelectBombToRecordVideo : Component
{
    const int Stock = 10;

    [Authored] SOContext_BombItem _bomb;

    protected override void WhenEnabled()
    {
        BrixGameStateProvider.onPlayerReleasedChanged += OnPlayerReleasedChanged;
        // The release may have come before this was enabled, and the event wouldn't report it
        // again.
        OnPlayerReleasedChanged(BrixGameStateProvider.IsPlayerReleased);
    }

    protected override void WhenDisabled() => BrixGameStateProvider.onPlayerReleasedChanged -= OnPlayerReleasedChanged;

    void OnPlayerReleasedChanged(bool isReleased)
    {
        if (!isReleased) return;
        DefaultPlayerInventory.SetItemCount(_bomb, Stock, saveImmediately: false);
        BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!.SelectedBombKey = _bomb;
    }
}
