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

/// <summary>What an ability costs its user.</summary>
public class MNF_AbilityCosts : TemplateSingleDataManifest<TarvosAttributeCostPropertiesDataSet>;

/// <summary>Refills an attribute after it has not been used for some time.</summary>
public class State_CatchBreath : MonoStateComponent
{
    [Authored] float _seconds = 2.4f;
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _breath = new();
    float _rest;

    protected override void OnEnter()
    {
        base.OnEnter();
        _rest = 0;
        var breath = _breath.Required;
        breath.onCurrentChanged += OnChanged;
        UntilExit(() => breath.onCurrentChanged -= OnChanged);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnChanged(IActor? actor, float old, float now) => _rest = 0;

    void OnUpdate()
    {
        if ((_rest += Clock.Delta) >= _seconds) _breath.Required.SetCurrentMaximum();
    }
}
