namespace Blastrix;

/// <summary>Gives the player a gun for a boss fight, and takes it back afterwards.</summary>
public class BossFightGunSwitcher : Component
{
    /// <summary>A player who is still firing at the boss must not drop bombs by accident.</summary>
    const float SecondsToLetGo = 1;

    [Authored] ItemKeyProvider _bossFightItemGunKey;

    static IInventory Inventory => DefaultPlayerInventory.Data;

    protected override void WhenStarted() => ResetCount();

    public void EnableBossFightGun()
    {
        Inventory.SetItemCount(_bossFightItemGunKey.Key, 0, saveImmediately: false);
        var unit = BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset!;
        unit.SelectedBombKeys.Add(_bossFightItemGunKey);
        unit.SelectedBombKey = _bossFightItemGunKey;
    }

    /// <summary>
    /// Does nothing unless the unit has the gun, because chambers also stop while the player is elsewhere with another bomb.
    /// </summary>
    public void DisableBossFightGun()
    {
        if (!BRIXPlayerHelper_Blastrix.BlastrixActor.IsAlive()) return;
        if (BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset is not { } unit || !unit.SelectedBombKeys.Contains(_bossFightItemGunKey))
            return;
        unit.SelectedBombKey = unit.DefaultBomb;
        unit.RemainingCooldown = SecondsToLetGo;
        unit.SelectedBombKeys.Remove(_bossFightItemGunKey);
        ResetCount();
    }

    void ResetCount()
    {
        if (Inventory.GetItemCount(_bossFightItemGunKey.Key) != 0)
            Inventory.SetItemCount(_bossFightItemGunKey.Key, 0, saveImmediately: true);
    }
}
