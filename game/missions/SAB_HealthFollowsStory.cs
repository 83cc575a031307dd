namespace Blastrix;

/// <summary>Makes the unit tougher with each completed mission of the story, from the next run on, and says so.</summary>
public class SAB_HealthFollowsStory : AmbrelApplicationBehaviour
{
    /// <summary>Until the run's screen has settled.</summary>
    static readonly Wait _noticeDelay = Wait.Seconds(1.5f);

    [Authored] EventField<string> _notice = new();
    [Authored] ItemRepresentationList _story;
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _health = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _health.GetDataSet(null);
        BrixGameStateEventProvider.OnReleased += Grow;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        BrixGameStateEventProvider.OnReleased -= Grow;
    }

    void Grow()
    {
        var (health, upgrades) = (_health.Value, _health.Value.Upgrades()!);
        var level = Math.Min(CompletedStoryMissions(), upgrades.MaxUpgradeLevel);
        if (level <= health.GetCountInDefaultInventory()) return;
        health.SetToDefaultInventory(level);
        StartRoutine(Tell(health.GetDataSet<DS_NumericAttributeItem>().GetAttributeValue(level)));
    }

    int CompletedStoryMissions() => _story.OwnItems()
        .Sum(section => section.GetDataSet<DS_MissionSection>().Missions.OwnItems().Count(mission => mission.GetDataSet<DS_MissionItem>().IsCompleted));

    IEnumerator Tell(float value)
    {
        yield return _noticeDelay;
        _notice.Raise(null, $"Thicker steel! Health {value:0}");
    }
}
