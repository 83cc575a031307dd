namespace Blastrix;

/// <summary>Sets on entry whether letting go fires; the fire key always does. This is not reset on exit.</summary>
[Toolkit]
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
