namespace Blastrix;

/// <summary>Sets the size of the unit's collider for a skin, on entry only.</summary>
public class State_BlastrixSkinSetCollider : ItemKeyOwnerBaseState
{
    [Authored, Resolved]
    DSGetter<IBlastrixColliderRadiusService> _physicsDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);

    protected override void OnEnter()
    {
        base.OnEnter();
        var skin = _itemKeyDataset.Value.GetDataSet<DS_BlastrixSkinItem>();
        _physicsDataset.Required.SetOriginalRadius(Actor.transform.LocalScale.X * skin.CircleColliderRadius);
        FinishIfNot();
    }
}
