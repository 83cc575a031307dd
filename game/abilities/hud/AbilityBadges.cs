namespace Blastrix;

/// <summary>Shows a badge while an ability of the selection panel is highlighted for the player.</summary>
public class ACM_BlastrixAbilitySelectionNotification : ActorBehaviour
{
    [Authored] SceneObject _notificationSceneObject;
    DS_PlayerAbilityLogic _logic = null!;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        _logic = DS_PlayerAbilityLogic.GlobalSingle;
        Evaluate(null);
        _logic.onAbilityNotificationAdded += Evaluate;
        _logic.onAbilityNotificationRemoved += Evaluate;
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _logic.onAbilityNotificationAdded -= Evaluate;
        _logic.onAbilityNotificationRemoved -= Evaluate;
    }

    void Evaluate(ItemKeyProvider? changed) =>
        _notificationSceneObject.SetActive(_logic.AbilityNotifications.Exists(ability =>
            _logic.AbilitiesSelectionPanel.KeyDictionary.ContainsKey(ability.Key)));
}

/// <summary>
/// Shows a ribbon on an unlocked ability that was never used, and afterwards a mark while it is highlighted for the player.
/// </summary>
public class ACM_AbilityDisplayNotification : ActorBehaviour
{
    static readonly Wait CheckInterval = Wait.Seconds(0.1f);

    [Authored] SceneObject _notificationSceneObject, _highlightSceneObject;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        StartRoutine(CheckForUsageCount(Actor.GetVariable<ItemKeyProvider>().Value));
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        StopAllRoutines();
        if (_notificationSceneObject.IsAlive()) Show(false, false);
    }

    IEnumerator CheckForUsageCount(ItemKeyProvider ability)
    {
        var lockedItem = ability.GetDataSet<DS_LockedItem>();
        var stats = GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();
        var notifications = DS_PlayerAbilityLogic.GlobalSingle.AbilityNotifications;
        while (true)
        {
            var isNew = stats.UsedAbilityDictionary.GetValueOrDefault(ability.MinimizedKey) == 0;
            Show(isNew && lockedItem.IsUnlocked, !isNew && notifications.Contains(ability));
            yield return CheckInterval;
        }
    }

    void Show(bool isNew, bool isHighlighted)
    {
        _notificationSceneObject.SetActive(isNew);
        _highlightSceneObject.SetActive(isHighlighted);
    }
}
