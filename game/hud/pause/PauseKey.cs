namespace Blastrix;

/// <summary>Lets the button on its object open the pause panel during a run, unless the key that presses it closes something else.</summary>
public class PauseKey : Component
{
    Button _button = null!;
    IInGameInputProvider? _input;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;

    protected override void WhenTicked()
    {
        _input ??= GlobalDataSets.TryGetDataSet<IInGameInputProvider>();
        _button.IsInteractable = BrixGameStateProvider.IsPlayerReleased && _input is { InputBlockers.Count: 0 };
    }
}
