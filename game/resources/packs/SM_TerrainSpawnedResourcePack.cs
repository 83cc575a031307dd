/*
 * Switches a pack between an inactive and an active state according to the player's height. An
 * update callback refreshes the player's transform every sixth frame and then evaluates the two
 * transitions. Their conditions share ReCalculatedTime: a switch caused by distance stamps it, and
 * until ReCalculationDelay has passed no further switch by distance is possible. Blocking entries
 * and undetectable VIP packs override the distance.
 */
namespace Blastrix;

/// <summary>Activates a pack when the player is near its depth, and deactivates it otherwise.</summary>
public class SM_TerrainSpawnedResourcePack : MoldedStateMachineComponent
{
    const int FramesBetweenChecks = 6;

    [Authored] StateField _activeState = new();
    [Authored] StateField _inactiveState = new();
    [Authored, Resolved]
    DSGetter<DS_TerrainSpawnedResourcesGlobal> _resourceController = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcePackActivation> _activationDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _itemPackDataset = new();
    int _framesToCheck;

    public DS_TerrainSpawnedResourcePackActivation ActivationData => _activationDataset.Required;
    public DS_TerrainSpawnedResourcesGlobal ResourceController => _resourceController.Required;
    public DS_TerrainSpawnedItemPack ItemPack => _itemPackDataset.Required;

    protected override StateField InitialState => _inactiveState;
    protected override bool ForceManualUpdate => true;

    bool IsWaiting => Clock.Now - ActivationData.ReCalculatedTime < ActivationData.ReCalculationDelay;
    bool IsHeldBack => ResourceController.MineSpawnBlockingList.Count > 0 || !CanActivateIfVIPBury();
    /// <summary>
    /// Compares heights and ignores the horizontal distance. Without a living player transform the
    /// result is false, so an active pack is then left as if the player were far away.
    /// </summary>
    bool IsPlayerNear => ActivationData.PlayerTransform.IsAlive()
        && MathF.Abs(Actor.transform.Position.Y - ActivationData.PlayerTransform.Position.Y) < ActivationData.ActivationDistance;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_inactiveState, _activeState, IsActive);
        AddCallbackTransition(_activeState, _inactiveState, IsInActive);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Random, so that packs which begin together are not checked in the same frame.
        _framesToCheck = Chance.Range(0, 5);
        RegisterUpdate(UpdateMode.Update, CheckNowAndThen);
    }

    public bool CanActivateIfVIPBury() => ResourceController.IsVIPBuryEnabled || ItemPack is not { IsBuried: true, IsVIPBury: true };

    public bool IsActive() => !IsWaiting && !IsHeldBack && IsPlayerNear && SwitchFrom(_inactiveState);
    /// <summary>
    /// A held-back pack leaves at once: the first operand skips both the delay and SwitchFrom, so
    /// this exit does not restart the delay.
    /// </summary>
    public bool IsInActive() => IsHeldBack || !IsWaiting && !IsPlayerNear && SwitchFrom(_activeState);

    /// <summary>
    /// Must stay last in its &amp;&amp; chain, because it stamps the time as a side effect. The
    /// state check keeps a call made in the other state from restarting the delay.
    /// </summary>
    bool SwitchFrom(StateField state)
    {
        if (ReferenceEquals(CurrentState, state.State)) ActivationData.ReCalculatedTime = Clock.Now;
        return true;
    }

    void CheckNowAndThen()
    {
        if (_framesToCheck-- > 0) return;
        // With 5 stored, five frames return early and the sixth checks again.
        _framesToCheck = FramesBetweenChecks - 1;
        // The unit may be created after the ground.
        ActivationData.PlayerTransform = BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull()?.MovementTransform;
        Evaluate();
    }
}
