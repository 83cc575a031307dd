namespace Blastrix.VideoAd;

/// <summary>
/// Base class for the steps that prepare a capture scene. A step starts when it is enabled, or when an actor enters or leaves its area, and
/// acts as soon as the player's unit has been released. Starting it again replaces the pending start.
/// </summary>
public abstract class VideoAdBaseClass : TriggerArea2D
{
    [Authored] bool _playOnEnable = true;
    [Authored] bool _playOnTriggerEnter;
    [Authored] bool _playOnTriggerExit;
    CancellationTokenSource? _cancellation;

    protected override void WhenEnabled()
    {
        if (_playOnEnable) Play();
    }

    protected override void WhenDisabled() => _cancellation = _cancellation.CancelAndDispose();

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        if (_playOnTriggerEnter) Play();
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        if (_playOnTriggerExit) Play();
    }

    public void Play()
    {
        _cancellation = _cancellation.RefreshToken();
        WaitUntilPlayerReleased(_cancellation.Token).Forget(this);
    }

    async Task WaitUntilPlayerReleased(CancellationToken end)
    {
        do await Wait.Frame.For(end);
        while (!BrixGameStateProvider.IsPlayerReleased);
        await PlayAction(end);
    }

    protected abstract Task PlayAction(CancellationToken end);
}
