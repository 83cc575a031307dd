namespace Blastrix;

/// <summary>Ends all effects of some kinds on its actor.</summary>
public class State_EndEffects : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EffectApplyAbleDataset> _effectApplyAble = new();
    [Authored] GenericKey[] _kinds = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var kind in _kinds) _effectApplyAble.Required.RemoveAllTypeOfEffects(kind);
        FinishIfNot();
    }
}
