namespace Blastrix;

public interface IFirstComeWinPlayerDataController
{
    /// <summary>The level of the player's Power, to which the rivals are matched.</summary>
    int PlayerPowerUpgradeLevel { get; }
}

/// <summary>
/// Gives the player's shell, Power and special bombs to the unit of the race. Bombs that it uses are taken from the player.
/// </summary>
public class ACS_EM_FirstComeWinSetPlayerData : ActorMonoService<IFirstComeWinPlayerDataController>, IFirstComeWinPlayerDataController
{
    [Authored] DSGetter<InventoryData> _globalInventory = DSGetter<InventoryData>.SingleGlobal();
    [Authored] DSGetter<IInventory> _playerInventory = new();
    [Authored] DSVarGetter<string> _selectedShellGlobal = DSVarGetter<string>.SingleGlobal();
    [Authored] DSVarGetter<ItemKeyProvider> _selectedShell = new();
    [Authored] ItemKeyProvider[] _allowedBombs = [];

    public int PlayerPowerUpgradeLevel { get; private set; }

    protected override bool BeginOnActorInitialize => true;
    protected override IFirstComeWinPlayerDataController Service => this;

    public override void OnServiceBegin()
    {
        var (own, lent) = (_globalInventory.GetDataSet(Actor)!, _playerInventory.GetDataSet(Actor)!);
        if (HInventoryExtensions.TryGetItemKeyProviderFromItemKey(_selectedShellGlobal.Get(Actor)!.Value ?? "", out var skin))
            _selectedShell.Get(Actor)!.Value = skin;

        var power = BRIXPlayerHelper_Upgrade.PowerKey;
        PlayerPowerUpgradeLevel = power.GetDataSet<UpgradeAbleItemDataset>().GetUpgradeLevel(own);
        lent.SetItemCount(power, PlayerPowerUpgradeLevel, saveImmediately: true);
        foreach (var bomb in _allowedBombs) lent.SetItemCount(bomb, own.GetItemCount(bomb), saveImmediately: false);
        // Only from now on, because the player has not used what the preparation changes.
        BrixGameStateEventProvider.OnReleased += FollowBombs;
    }

    public override void OnServiceStop()
    {
        BrixGameStateEventProvider.OnReleased -= FollowBombs;
        foreach (var bomb in _allowedBombs) _playerInventory.Data?.UnregisterItemChange(bomb.Key, OnBombCountChanged);
    }

    void FollowBombs()
    {
        BrixGameStateEventProvider.OnReleased -= FollowBombs;
        foreach (var bomb in _allowedBombs) _playerInventory.Required.RegisterItemChange(bomb.Key, OnBombCountChanged);
    }

    void OnBombCountChanged(string bomb, int old, int count) => _globalInventory.Required.SetItemCount(bomb, count, saveImmediately: true);
}
