namespace Blastrix;

/// <summary>Shows the actor on the minimap with its item's icon while the state runs.</summary>
[Toolkit]
public class State_MiniMapContentRequestFromItemKey : ItemKeyOwnerBaseState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var miniMap = DS_MiniMapGlobal.GlobalSingle;
        var icon = _itemKeyDataset.Value.GetDataSet<DS_MiniMapContentItem>().DiscoveredBlueprint;
        miniMap.AddMiniMapContent<MiniMapContent>(Actor, icon, new(Actor.MovementTransform.Position.XY(), 1));
        UntilExit(() => miniMap.RemoveMiniMapContent<MiniMapContent>(Actor));
    }
}
