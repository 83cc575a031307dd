namespace Blastrix;

/// <summary>
/// Raises the unit's health with each completed story mission when it is at the base, and shows a message about it in the next run.
/// </summary>
public class SAB_HealthFollowsStory : AmbrelApplicationBehaviour
{
    /// <summary>Gives the HUD time to appear.</summary>
    static readonly Wait _noticeDelay = Wait.Seconds(1.5f);

    [Authored] EventField<string> _notice = new();
    [Authored] ItemRepresentationList _story;
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _health = new();
    bool _isNews;
    /// <summary>The unit's health in the last run. With another shell, it can be less in spite of the new steel.</summary>
    float _lastHealth;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _health.GetDataSet(null);
        BrixGameStateEventProvider.OnRebased += Grow;
        BrixGameStateEventProvider.OnReleased += OnReleased;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateEventProvider.OnRebased -= Grow;
        BrixGameStateEventProvider.OnReleased -= OnReleased;
    }

    void Grow()
    {
        var (health, upgrades) = (_health.Value, _health.Value.Upgrades()!);
        var level = Math.Min(CompletedStoryMissions(), upgrades.MaxUpgradeLevel);
        if (level <= health.GetCountInDefaultInventory()) return;
        health.SetToDefaultInventory(level);
        _isNews = true;
    }

    void OnReleased()
    {
        Grow();
        StartRoutine(Tell(_isNews));
        _isNews = false;
    }

    int CompletedStoryMissions() => _story.OwnItems()
        .Sum(section =>
            section.GetDataSet<DS_MissionSection>().Missions.OwnItems().Count(mission => mission.GetDataSet<DS_MissionItem>().IsCompleted));

    IEnumerator Tell(bool isNews)
    {
        yield return _noticeDelay;
        if (BRIXPlayerHelper_Blastrix.BlastrixActor?.TryGetDataSet<IBlastrixAttributeProvider>()?.HealthAttribute
            is not { CurrentMax: var health }) yield break;
        var hasGrown = health > _lastHealth;
        _lastHealth = health;
        if (!isNews || !hasGrown) yield break;
        while (DS_DialogueSystem.GlobalSingle is not { ActiveDialogue: null, Remarks.Count: 0 }) yield return _noticeDelay;
        _notice.Raise(null, $"Thicker steel! Health {health:0}");
    }
}
