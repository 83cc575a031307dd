namespace Blastrix;

/// <summary>Runs one of two states of a cell, depending on whether its mission has been claimed.</summary>
public class SM_MissionClaimable : MoldedStateMachineComponent
{
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _itemKey = new();
    /// <summary>Shared between the section and its cells.</summary>
    [Authored] DSGetter<IMissionsClaimedInfoProvider> _claimedInfoProvider = new();
    [Authored] StateField _claimed = new();
    [Authored] StateField _notClaimed = new();

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _notClaimed;

    bool IsClaimed => _claimedInfoProvider.Required.IsMissionClaimed(_itemKey.Value);

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_claimed, () => IsClaimed);
        AddAnyCallbackTransition(_notClaimed, () => !IsClaimed);
    }

    protected override void OnEnter()
    {
        var claims = _claimedInfoProvider.GetDataSet(Actor)!;
        base.OnEnter();
        claims.OnMissionClaimed += OnMissionClaimed;
        UntilExit(() => claims.OnMissionClaimed -= OnMissionClaimed);
        Evaluate();
    }

    void OnMissionClaimed(ItemKeyProvider mission) => Evaluate();
}

/// <summary>
/// Has one state for a visible cell and one for an invisible cell. It always stays in the latter, because nothing reports visibility.
/// </summary>
[Toolkit]
public class SM_Claimable : MoldedStateMachineComponent
{
    [Authored] StateField _insideVisibleArea = new();
    [Authored] StateField _outsideVisibleArea = new();

    protected override StateField InitialState => _outsideVisibleArea;

    protected override void OnRequireAddTransitions() { }
}
