namespace Blastrix;

/// <summary>Shows the rocket on the minimap, with a notification once there is enough fuel.</summary>
public class ACM_BeachMapRocketMinimap : ActorBehaviour
{
    const float Size = 15;

    public SceneObject MiniMapContent_MissionNotCompleted, MiniMapContent_MissionCompleted;
    DS_MiniMapGlobal _miniMap = null!;
    IInventory _inventory = null!;
    MiniMapContent? _content;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        if (RocketProgress.IsLaunched) return;
        (_miniMap, _inventory) = (DS_MiniMapGlobal.GlobalSingle, GlobalDataSets.GetDataSet<IInventory>());
        _content = _miniMap.AddMiniMapContent<MiniMapContent>(Actor, MiniMapContent_MissionNotCompleted,
            new(transform.Position.XY() + Vector2.UnitY, Size));
        if (RocketProgress.HasEnoughFuel) ShowReady();
        else _inventory.onItemChanged += OnItemChanged;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        if (_content is null) return;
        _content = null;
        _inventory.onItemChanged -= OnItemChanged;
        _miniMap.MinimapNotificationRequesters.Remove(this);
        _miniMap.RemoveMiniMapContent<MiniMapContent>(Actor);
    }

    void OnItemChanged(string key, int count)
    {
        if (key != RocketProgress.RequiredFuel.ItemKey.Key || !RocketProgress.HasEnoughFuel) return;
        _inventory.onItemChanged -= OnItemChanged;
        ShowReady();
    }

    void ShowReady()
    {
        _content!.MiniMapPanelBlueprint = MiniMapContent_MissionCompleted;
        _miniMap.MinimapNotificationRequesters[this] = MinimapNotificationType.Important;
        _miniMap.AddFocusRequestedPoint(DS_MapLoad.GlobalSingle.CurrentMap, transform.Position.XY());
    }
}
