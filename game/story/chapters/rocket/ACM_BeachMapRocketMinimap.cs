namespace Blastrix;

/// <summary>Shows the rocket on the minimap, and makes the minimap call once there is enough fuel.</summary>
public class ACM_BeachMapRocketMinimap : ActorBehaviour
{
    const float Size = 15;

    public SceneObject MiniMapContent_MissionNotCompleted = null!, MiniMapContent_MissionCompleted = null!;
    DS_MiniMapGlobal miniMap = null!;
    IInventory inventory = null!;
    MiniMapContent? content;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (RocketProgress.IsLaunched) return;
        (miniMap, inventory) = (DS_MiniMapGlobal.GlobalSingle, GlobalDataSets.GetDataSet<IInventory>());
        content = miniMap.AddMiniMapContent<MiniMapContent>(Actor, MiniMapContent_MissionNotCompleted, new(transform.Position.XY() + Vector2.UnitY, Size));
        if (RocketProgress.HasEnoughFuel) ShowReady();
        else inventory.onItemChanged += OnItemChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (content is null) return;
        content = null;
        inventory.onItemChanged -= OnItemChanged;
        miniMap.MinimapNotificationRequesters.Remove(this);
        miniMap.RemoveMiniMapContent<MiniMapContent>(Actor);
    }

    void OnItemChanged(string key, int count)
    {
        if (key != RocketProgress.RequiredFuel.ItemKey.Key || !RocketProgress.HasEnoughFuel) return;
        inventory.onItemChanged -= OnItemChanged;
        ShowReady();
    }

    void ShowReady()
    {
        content!.MiniMapPanelBlueprint = MiniMapContent_MissionCompleted;
        miniMap.MinimapNotificationRequesters[this] = MinimapNotificationType.Important;
        miniMap.AddFocusRequestedPoint(DS_MapLoad.GlobalSingle.CurrentMap, transform.Position.XY());
    }
}
