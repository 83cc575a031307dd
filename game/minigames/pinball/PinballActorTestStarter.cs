namespace Blastrix;

/// <summary>Starts a pinball table on an event, to try it without its cave.</summary>
public class PinballActorTestStarter : Component
{
    [Authored] EventField _playerReleased = new();
    [Authored] Actor _actor;

    protected override void WhenEnabled() => _playerReleased.Register(null, OnPlayerReleased);
    protected override void WhenDisabled() => _playerReleased.Unregister(null, OnPlayerReleased);

    void OnPlayerReleased(EventArgs args)
    {
        _actor.InitializeIfNot();
        _actor.BeginIfNot();
    }
}
