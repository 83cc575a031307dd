namespace Blastrix;

/// <summary>Gives the launcher the numbers of its bomb at the level to which it is upgraded.</summary>
public class State_SetBombAttributes : ItemKeyOwnerBaseState
{
    [Authored] DSGetter<IInventory> _inventory = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored] DSVarGetter<BombAttributes> _bombAttributes = new();

    protected override void OnGetData()
    {
        base.OnGetData();
        _inventory.GetDataSet(Actor);
        _bombAttributes.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsEmpty)
        {
            var bomb = _itemKeyDataset.Value;
            var level = bomb.TryGetDataSet<UpgradeAbleItemDataset>(out var upgrades) ? upgrades.GetUpgradeLevel(_inventory.Data!) : 0;
            _bombAttributes.Value = bomb.GetDataSet<DS_BombAttributesItem>().GetBaseBomAttributesAtLevel(level);
        }
        FinishIfNot();
    }
}
