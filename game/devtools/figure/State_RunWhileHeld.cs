/*
 * Writes either the walking or the running speed into the move speed attribute on each update, so
 * a Current value set elsewhere lasts only until the next one.
 */
namespace Blastrix;

/// <summary>Lets the player run while a key is held.</summary>
public class State_RunWhileHeld : MonoStateComponent
{
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _moveSpeed = new();
    [Authored] string _button = "Fire3";
    [Authored] float _walkSpeed = 1.5f;
    [Authored] float _runSpeed = 3.75f;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate() => _moveSpeed.Required.Current = InputAxes.IsHeld(_button) ? _runSpeed : _walkSpeed;
}
