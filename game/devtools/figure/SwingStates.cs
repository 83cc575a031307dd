namespace Blastrix;

/// <summary>Lets the actor hold a tool, which its abilities find by the relation.</summary>
public class State_HoldTool : MonoStateComponent
{
    [Authored] TarvosSlotEquipment _equipment;
    [Authored] RelationKey _relation;
    [Authored, Resolved] DSGetter<RelationDataSet> _relations = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tool = _equipment.GetComponent<IActor>()!;
        tool.InitializeIfNot();
        tool.UserActor = Actor;
        _equipment.Slot(Actor);
        _relations.Required.TryAddRelation(_relation, tool);
        tool.BeginIfNot();
        UntilExit(() =>
        {
            tool.StopIfNot();
            _relations.Required.TryRemoveRelative(tool);
            if (!Actor.IsBeingDestroyed) _equipment.Unslot(Actor);
        });
    }
}

/// <summary>Finishes the actor at a moment of its animation.</summary>
public class State_FinishAtMoment : BaseMomentActionState
{
    protected override void OnMomentAction() => Actor.CheckoutFinished("Done");
}
