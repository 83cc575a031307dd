namespace Blastrix;

/// <summary>
/// Letting go of the steering keys ends the touch that they stand for, but without the shot that lifting a finger fires:
/// with keys, firing has a key of its own.
/// </summary>
public class State_SteeringKeysFireNothing : MonoStateComponent
{
    [Authored] EventField _endInput = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        KeyFinger.LettingGo += EndInput;
        UntilExit(() => KeyFinger.LettingGo -= EndInput);
    }

    void EndInput() => _endInput.Raise(Actor);
}
