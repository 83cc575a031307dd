namespace Blastrix;

/// <summary>A fixed gun. Destroying it pays a reward once; from then on only its foot is left.</summary>
public class Actor_EnemyTurret : CoreActor
{
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _attributeModificationHandler = new();
    [Authored] SceneObject _turretBarrel = null!;
    [Authored] TimelineDirector _rewardTimeline = null!;
    [Authored] Actor _rewardActor = null!;
    [Authored] SceneObject _rewardActorParent = null!;
    [Authored] float _rewardTimelinePlayDelay = 0.5f;
    [Authored] float _rewardParentActivateDelay = 0.5f;
    [Authored] float _rewardCollectDelay = 2.5f;

    DS_EnvironmentGlobalPersistent environment = null!;
    Routine? dying;
    /// <summary>The reward, from the kill until it is paid.</summary>
    DS_GivenItem? owed;

    public bool IsCollected => environment.IsAttackLayerCompleted(this);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _healthAttribute.GetDataSet(this);
        _attributeModificationHandler.GetDataSet(this);
        environment = DS_EnvironmentGlobalPersistent.GlobalSingle;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _rewardActorParent.SetActive(false);
        var health = _healthAttribute.Required;
        _turretBarrel.SetActive(!IsCollected);
        health.Current = IsCollected ? 0 : health.CurrentMax;
        if (!IsCollected) _attributeModificationHandler.Required.onModificationApplied += OnAttributeModified;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _attributeModificationHandler.Required.onModificationApplied -= OnAttributeModified;
        StopRoutine(dying);
        if (owed is { } reward)
        {
            reward.GivenInventory.AddItem(reward.CountPack.ItemKey.Key, reward.CountPack.Count, true);
            Complete();
        }
        if (_rewardActor.IsAlive()) _rewardActor.StopIfNot();
        _rewardActorParent.SetActive(false);
    }

    void OnAttributeModified(AttributeModificationArgs args, AttributeChange change)
    {
        if (change.IsLethal) dying = StartRoutine(Die());
    }

    IEnumerator Die()
    {
        _attributeModificationHandler.Required.onModificationApplied -= OnAttributeModified;
        _rewardActor.InitializeIfNot();
        owed = _rewardActor.GetDataSet<DS_GivenItem>();
        yield return Wait.Seconds(_rewardTimelinePlayDelay);
        _rewardTimeline.Play();
        yield return Wait.Seconds(_rewardParentActivateDelay);
        _rewardActorParent.SetActive(true);
        yield return Wait.Seconds(_rewardCollectDelay);
        _rewardActor.BeginIfNot();
        _rewardActor.GetDataSet<ICollectableItem>().Collect(null);
        Complete();
    }

    void Complete()
    {
        owed = null;
        environment.AddCompletedAttackLayer(this);
    }
}
