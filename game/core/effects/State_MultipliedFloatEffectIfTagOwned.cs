namespace Blastrix;

/// <summary>Changes an attribute by an effect's value, multiplied if the target has a tag: a weakness or a resistance.</summary>
public class State_MultipliedFloatEffectIfTagOwned : AttributeEffectState
{
    [Authored, Resolved] DSGetter<FloatEffectDataset> _floatApplier = new();
    [Authored] GenericKey _comparedTag;
    [Authored] float _multiplier = 2;

    protected override void OnEnter()
    {
        base.OnEnter();
        Handler?.RequestHandle(Request(_floatApplier.Required.Value * (Actor.FinalUser.ContainsTag(_comparedTag.ID) ? _multiplier : 1)));
        FinishIfNot();
    }
}
