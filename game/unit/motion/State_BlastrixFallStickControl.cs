/*
 * Adds an effect to the unit when it collides hard enough in a place where sticking is allowed.
 * The state listens to the collision controller from enter to exit, and OnBump goes through its
 * conditions one by one, giving up at the first that forbids it.
 */
namespace Blastrix;

/// <summary>Makes the unit stick to the ground after a hard landing.</summary>
public class State_BlastrixFallStickControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixFallStick> _playerFallExplosionDataset = new();
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataSet = new();
    [Authored, Resolved] DSGetter<BasePhysicsStatsDataset> _physicsStatsDataset = new();
    /// <summary>Areas in which it never sticks.</summary>
    [Authored, Resolved] DSGetter<ListDataSet<Rect>> _stickForbiddenArea = DSGetter<ListDataSet<Rect>>.Global(DataSetInstallType.Key);

    DS_BlastrixFallStick Settings => _playerFallExplosionDataset.Required;
    DS_Blastrix Unit => _blastrixDataSet.Required;
    Vector2 Place => Actor.MovementTransform.Position.XY();

    protected override void OnEnter()
    {
        base.OnEnter();
        Settings.Collision2DController.Register(OnBump);
        UntilExit(() => Settings.Collision2DController.Unregister(OnBump));
    }

    /// <summary>
    /// Without a list of areas, nothing is forbidden.
    /// </summary>
    public bool IsInForbiddenArea()
    {
        if (_stickForbiddenArea.Data is not { } areas) return false;
        var place = Place;
        foreach (var area in areas.List)
            if (area.Contains(place)) return true;
        return false;
    }

    // Use the speed before the collision, because the body has already been stopped.
    void OnBump(Contact bump)
    {
        if (Settings.DisablingMains.Count > 0) return;
        // Subtracts the lengths, not the vectors, and takes 0 for a contact without a body. With a
        // minimum of 8, a unit at 12 that hits a body at 5 gets 7 and does not stick; without a
        // body it gets 12 and passes.
        if (_physicsStatsDataset.Required.LatestVelocity.Length() - (bump.Body?.Velocity.Length() ?? 0) <= Settings.MinimumFallSpeed)
            return;
        if (Unit.ActiveUsableInstance.IsAlive() || Unit.ExplosionBlockers.Count > 0) return;
        if (IsInForbiddenArea() || !Unit.ModificationZones.IsCapableOfUsingAny(Place)) return;
        Actor.TryAddEffect(Actor.FinalUser, Actor, Settings.EffectToSpawnOnStick, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
    }
}
