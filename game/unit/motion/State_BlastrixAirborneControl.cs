namespace Blastrix;

/// <summary>Knows whether the unit is falling.</summary>
public class State_BlastrixAirborneControl : MonoStateComponent
{
    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored] DSVarGetter<bool> _isAirborneVar = new();
    [Authored] float _minSpeedToAirborne;

    protected override void OnGetData()
    {
        base.OnGetData();
        _playerPhysics.GetDataSet(Actor);
        _isAirborneVar.Get(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _isAirborneVar.Value = false;
        RegisterUpdate(UpdateMode.FixedUpdate, Look);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _isAirborneVar.Value = false;
    }

    void Look() => _isAirborneVar.Value = -_playerPhysics.Data!.Rigidbody!.Velocity.Y > _minSpeedToAirborne;
}
