namespace Blastrix;

/// <summary>Selects a bomb of the unit, if it is allowed at the unit's position.</summary>
[Toolkit]
public class State_ChangeSelectedBomb : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Blastrix> _blastrixDataset = new();
    [Authored] ItemKeyProvider _shotgunKP;

    protected override void OnEnter()
    {
        base.OnEnter();
        _blastrixDataset.Required.TrySetSelectedBombKey(_shotgunKP);
        FinishIfNot();
    }
}
