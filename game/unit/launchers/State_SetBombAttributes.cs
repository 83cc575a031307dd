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
        if (!IsEmpty) BombLevel.Apply(Actor, _itemKeyDataset.Value, _inventory.Data, _bombAttributes.Data!);
        FinishIfNot();
    }
}
