/*
 * Compares the falling speed with a minimum in each physics step and writes the result to a bool
 * variable, which is reset on exit.
 */
namespace Blastrix;

/// <summary>Detects whether the unit is falling.</summary>
public class State_BlastrixAirborneControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored, Resolved] DSVarGetter<bool> _isAirborneVar = new();
    [Authored] float _minSpeedToAirborne;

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

    /// <summary>
    /// Falling has a negative Y: with a minimum of 2, a Y of -3 gives true, -2 or 5 false.
    /// </summary>
    void Look() => _isAirborneVar.Value = -_playerPhysics.Required.Rigidbody!.Velocity.Y > _minSpeedToAirborne;
}
