namespace Blastrix;

/// <summary>Shows the badge of a chapter's tab while it has rewards to collect.</summary>
public class ACM_ItemDiscoveryPanelTabNotification : ActorBehaviour
{
    [Authored] DSGetter<DS_DiscoveryEventGlobal> _discoveryEventGlobal = new();
    [Authored] DSGetter<DS_DiscoveryEventGlobalPersistent> _discoveryEventGlobalPersistent = new();
    [Authored] SceneObject _notificationSceneObject;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _discoveryEventGlobal.GetDataSet(Actor);
        var collected = _discoveryEventGlobalPersistent.GetDataSet(Actor)!;
        collected.OnRewardPointCollected += OnCollected;
        collected.OnSingularRewardCollected += OnCollected;
        UpdateBadge();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _discoveryEventGlobalPersistent.Data?.OnRewardPointCollected -= OnCollected;
        _discoveryEventGlobalPersistent.Data?.OnSingularRewardCollected -= OnCollected;
        _notificationSceneObject.SetActive(false);
    }

    void OnCollected(int index) => UpdateBadge();

    void UpdateBadge() => _notificationSceneObject.SetActive(_discoveryEventGlobal.Required.HasCollectableRewards);
}

/// <summary>Shows the badge of the book's button if any chapter has rewards to collect.</summary>
public class State_ItemDiscoveryEventPanelButton : MonoStateComponent
{
    [Authored] List<DSGetter<DS_DiscoveryEventGlobal>> _discoveryEventGlobalDatasets = [];
    [Authored] SceneObject _notificationBadge;

    protected override void OnEnter()
    {
        base.OnEnter();
        _notificationBadge.SetActive(_discoveryEventGlobalDatasets.Exists(chapter => chapter.GetDataSet(Actor)!.HasCollectableRewards));
    }
}

/// <summary>Requests the book's button at the base, from a certain player level on.</summary>
public class State_ItemDiscoveryEventNotificationRequest() : PointNotificationRequestState("MineDiscovery")
{
    [Authored] int _unlockedLevel;

    protected override void OnEnter()
    {
        base.OnEnter();
        Request(GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel >= _unlockedLevel);
    }
}

/// <summary>Requires a tab group on the book.</summary>
public class State_ItemDiscoveryPanelTabsControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _toggleableGroupDataSet = new();
}
