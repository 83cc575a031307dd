namespace Blastrix;

/// <summary>Sets the switch that lets a unit fire. Leaving the state does not undo it.</summary>
public class State_ToggleAutoExplosionOnEnter : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<bool> _boolDataset = new();
    [Authored] bool _activate;

    protected override void OnEnter()
    {
        base.OnEnter();
        _boolDataset.Required.Value = _activate;
    }
}
