namespace Blastrix;

/// <summary>Sets the launcher's bomb attributes for the current upgrade level.</summary>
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
