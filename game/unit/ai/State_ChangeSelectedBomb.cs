namespace Blastrix;

/// <summary>Asks the unit to select a bomb, which a usage zone may refuse.</summary>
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
