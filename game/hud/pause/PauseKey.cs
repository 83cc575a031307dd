namespace Blastrix;

/// <summary>
/// Lets the button on its object open the pause panel during a run. While another panel is open, the key closes that one.
/// </summary>
public class PauseKey : Component
{
    Button _button = null!;
    IInGameInputProvider? _input;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;

    protected override void WhenTicked()
    {
        _input ??= GlobalDataSets.TryGetDataSet<IInGameInputProvider>();
        _button.enabled = BrixGameStateProvider.IsPlayerReleased && !Clock.IsSuspended && _input is { InputBlockers.Count: 0 };
    }
}
