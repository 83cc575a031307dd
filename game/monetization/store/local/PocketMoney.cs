namespace Blastrix;

/// <summary>How much of the player's pocket money has been paid out.</summary>
public class DS_PocketMoney : DataSet
{
    /// <summary>The number of levels that have been paid for. The first one includes the starting money.</summary>
    public int PaidLevels;
}

public class MNF_PocketMoney : TemplateSingleDataManifest<DS_PocketMoney>;

/// <summary>
/// Gives the player the pocket money for the local store: some at the start, and more with each new level. An older save gets it for all
/// its levels.
/// </summary>
public class SAB_PocketMoney : AmbrelApplicationBehaviour
{
    /// <summary>In cents.</summary>
    [Authored] ItemKeyProvider _pocketMoney;
    [Authored] int _startingCents = 500;
    [Authored] int _centsPerLevel = 200;
    DS_PlayerExpGlobalPersistent? _playerExp;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _playerExp = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _playerExp.OnPlayerLevelChanged += OnPlayerLevelChanged;
        Pay(_playerExp.PlayerLevel);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _playerExp?.OnPlayerLevelChanged -= OnPlayerLevelChanged;
    }

    void OnPlayerLevelChanged(int oldLevel, int newLevel) => Pay(newLevel);

    void Pay(int level)
    {
        var paid = GlobalDataSets.GetDataSet<DS_PocketMoney>();
        var due = level + 1 - paid.PaidLevels;
        if (due <= 0) return;
        var cents = due * _centsPerLevel + (paid.PaidLevels == 0 ? _startingCents - _centsPerLevel : 0);
        paid.PaidLevels += due;
        DefaultPlayerInventory.AddItem(_pocketMoney, cents, saveImmediately: true);
        paid.SaveData(null);
    }
}

/// <summary>Shows how much pocket money the player has.</summary>
public class PocketMoneyText : Component
{
    [Authored] Label _text;
    [Authored] LocalStore _store;
    [Authored] string _format = "{0}";

    protected override void WhenEnabled()
    {
        DefaultPlayerInventory.RegisterItemChange(_store.PocketMoney.Key, OnChanged);
        Refresh();
    }

    protected override void WhenDisabled() => DefaultPlayerInventory.UnregisterItemChange(_store.PocketMoney.Key, OnChanged);

    void OnChanged(string itemKey, int oldCount, int newCount) => Refresh();
    void Refresh() => _text.Text = string.Format(_format, _store.WritePrice(_store.Balance));
}
