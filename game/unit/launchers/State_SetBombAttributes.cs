namespace Blastrix;

/// <summary>Gives the launcher the numbers of its bomb at the level to which it is upgraded.</summary>
public class State_SetBombAttributes : ItemKeyOwnerBaseState
{
    [Authored, Resolved] DSGetter<IInventory> _inventory = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved] DSVarGetter<BombAttributes> _bombAttributes = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!IsEmpty) BombLevel.Apply(Actor, _itemKeyDataset.Value, _inventory.Data, _bombAttributes.Required);
        FinishIfNot();
    }
}
