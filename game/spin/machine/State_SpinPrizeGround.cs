namespace Blastrix;

/// <summary>Gives the first new prizes of a spin an opaque ground, because they slide over the prizes of the last spin.</summary>
public class State_SpinPrizeGround : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] SceneObject _ground;
    /// <summary>How far the reels have moved when the last spin's prizes are gone.</summary>
    [Authored] float _goneAfter;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = _spin.Required;
        _ground.SetActive(spin.IsSpinning && spin.CurrentSpinMovement < _goneAfter);
    }
}
