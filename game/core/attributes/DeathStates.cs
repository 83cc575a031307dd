/*
 * Reacts to the request that takes an actor's last health, in two independent states. One raises
 * an event with the request, the dead actor and the change. The other adds items to the killer's
 * inventory and then spawns flying icons. Both rely on AttributeChange.IsLethal, which is false if
 * health was already at 0, so a death is not counted again with the next hit.
 */
namespace Blastrix;

/// <summary>Raises an event for the hit that takes the actor's last health.</summary>
public class State_DamageAbleActorDiedEvent : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IAttributeModificationHandler> _healthChangeDS = new();
    [Authored] EventField<DamageAbleActorDiedArgs> _damageAbleActorDied = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Listens to applied requests, not to removed ones, so health lost when a factor ends
        // raises no event.
        _healthChangeDS.Required.onModificationApplied += OnModificationApplied;
        UntilExit(() => _healthChangeDS.Required.onModificationApplied -= OnModificationApplied);
    }

    void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        if (change.IsLethal) _damageAbleActorDied.Raise(Actor, new(args, Actor, change));
    }
}

public readonly record struct DamageAbleActorDiedArgs(AttributeModificationArgs ModificationArgs, IActor DiedActor,
    AttributeChange AttributeChange);

/// <summary>Gives items to the killer of its actor, and flies their icons from the hit to the counter.</summary>
public class State_DamagableGiveItemOnDie : AttributeHandleOwnerState
{
    const float FlightDelay = 0.25f, Scatter = 50;
    const float MinIconsShare = 0.35f, MaxIconsShare = 0.65f;
    /// <summary>Late enemies pay thousands of coins, whose icons would fly for minutes.</summary>
    const int LargestShownCount = 50;

    [Authored, Resolved] DSGetter<ICurveMotionItemSpawner> _curveSpawner = DSGetter<ICurveMotionItemSpawner>.SingleGlobal();
    /// <summary>Resolved on the killer.</summary>
    [Authored] DSGetter<IInventory> _givenInventory = new();
    [Authored] ItemKeyProviderCountPack _givenItem = new();
    Transform? _coinSpawnTransform;

    protected override bool RegisterModificationApplied => true;
    protected override bool RegisterValueChange => false;

    /// <summary>
    /// Created on the first payout and then reused. It is a child of the actor, and each payout
    /// sets its position again.
    /// </summary>
    Transform CoinSpawnTransform
    {
        get
        {
            if (_coinSpawnTransform is not null) return _coinSpawnTransform;
            _coinSpawnTransform = new SceneObject(nameof(CoinSpawnTransform)).transform;
            _coinSpawnTransform.SetParent(Actor.MovementTransform);
            return _coinSpawnTransform;
        }
    }

    protected override void OnModificationApplied(AttributeModificationArgs args, AttributeChange change)
    {
        // The killer is the final user, so a bomb's kill pays the unit behind it. If there is no
        // such actor, or it has no inventory, nothing is paid.
        if (!change.IsLethal || args.RequesterFinalUser is not { } killer || !_givenInventory.TryGetDataSet(killer)) return;
        var count = _givenItem.Count;
        if (count <= 0) return;
        // Adds the full count before any icon is spawned. The cap on icons below does not lower
        // it.
        _givenInventory.Required.AddItem(_givenItem.ItemKey.Key, count, false);

        // Sets the icon range below: 20 items give 7 to 13 icons, 1000 items count as 50, and a
        // single item gives 0 to 1.
        var shown = Math.Min(count, LargestShownCount);
        var applier = args.Applier ?? Actor;
        // Uses the applier's damage position if it has a DamageDataset, otherwise the applier's
        // own position. Without an applier, the dead actor takes its place in both lookups.
        CoinSpawnTransform.Position = applier.TryGetDataSet<DamageDataset>()?.DamagePosition ?? applier.MovementTransform.Position;
        _curveSpawner.Required.SpawnItem(new()
        {
            MovementArgs = new()
            {
                SpawnTransform = CoinSpawnTransform, InitialDelay = FlightDelay, LeanType = CurveMotionSplineLeanType.LeanToLeft
            },
            ItemFlowArgs = new()
            {
                GivenItems = [_givenItem],
                SpawnCountRange = new((shown * MinIconsShare).RoundToInt(), (shown * MaxIconsShare).RoundToInt()),
                SpawnPositionRandomnessForAxises = new(Scatter),
            },
        });
    }
}
