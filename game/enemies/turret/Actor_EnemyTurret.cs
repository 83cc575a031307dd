/*
 * Pays a turret's reward once and records the turret as completed in the persistent environment
 * data. A lethal change starts Die, which plays the reward sequence and collects the item at its
 * end. If the actor stops before that, OnStop pays from _owed instead. Both paths finish in
 * Complete, which clears the debt and marks the turret, so the next OnBegin shows it without its
 * barrel.
 */
namespace Blastrix;

/// <summary>A fixed gun. Destroying it pays a reward once; afterwards only its base remains.</summary>
public class Actor_EnemyTurret : CoreActor
{
    [Authored] DSGetter<INumericAttribute> _healthAttribute = new();
    [Authored] DSGetter<IAttributeModificationHandler> _attributeModificationHandler = new();
    [Authored] SceneObject _turretBarrel;
    [Authored] TimelineDirector _rewardTimeline;
    [Authored] Actor _rewardActor;
    [Authored] SceneObject _rewardActorParent;
    [Authored] float _rewardTimelinePlayDelay = 0.5f;
    [Authored] float _rewardParentActivateDelay = 0.5f;
    [Authored] float _rewardCollectDelay = 2.5f;

    DS_EnvironmentGlobalPersistent _environment = null!;
    Routine? _dying;
    /// <summary>The reward between the kill and its payment.</summary>
    DS_GivenItem? _owed;

    public bool IsCollected => _environment.IsAttackLayerCompleted(this);

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _healthAttribute.GetDataSet(this);
        _attributeModificationHandler.GetDataSet(this);
        _environment = DS_EnvironmentGlobalPersistent.GlobalSingle;
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _rewardActorParent.SetActive(false);
        var health = _healthAttribute.Required;
        _turretBarrel.SetActive(!IsCollected);
        // A collected turret starts at zero health and, below, gets no handler, so it can't pay
        // again.
        health.Current = IsCollected ? 0 : health.CurrentMax;
        if (!IsCollected) _attributeModificationHandler.Required.onModificationApplied += OnAttributeModified;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _attributeModificationHandler.Required.onModificationApplied -= OnAttributeModified;
        // Stopped before paying, so the routine can't collect the same reward later.
        StopRoutine(_dying);
        if (_owed is { } reward)
        {
            // Adds the item directly, as the sequence that would have collected it has been cut
            // short.
            reward.GivenInventory.AddItem(reward.CountPack.ItemKey.Key, reward.CountPack.Count, true);
            Complete();
        }
        if (_rewardActor.IsAlive()) _rewardActor.StopIfNot();
        _rewardActorParent.SetActive(false);
    }

    void OnAttributeModified(AttributeModificationArgs args, AttributeChange change)
    {
        if (change.IsLethal) _dying = StartRoutine(Die());
    }

    IEnumerator Die()
    {
        // Keeps a second lethal hit during the sequence from starting another payment.
        _attributeModificationHandler.Required.onModificationApplied -= OnAttributeModified;
        _rewardActor.InitializeIfNot();
        // From here until Complete, a stop still pays the reward. With the default delays that is
        // about 3.5 seconds.
        _owed = _rewardActor.GetDataSet<DS_GivenItem>();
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
        _owed = null;
        _environment.AddCompletedAttackLayer(this);
    }
}
