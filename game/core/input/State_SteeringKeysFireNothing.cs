namespace Blastrix;

/// <summary>
/// Prevents the shot that lifting a finger fires when the steering keys are released. Keyboard players fire with a key of its own.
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
