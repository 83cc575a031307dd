/*
 * Fades one CanvasGroup in answer to two events: the greet event clears the screen from 1 to 0,
 * and the load request darkens it from 0 to 1. Both go through Start, which replaces the running
 * fade. The finalize event is raised when the darkening has ended, so the level change goes on
 * behind a dark screen.
 */
namespace Norvane;

/// <summary>
/// Covers the change of levels with a dark screen. It opens when a level greets the player, and closes before the level is unloaded.
/// </summary>
public class LoadContinueFlow : AmbrelApplicationBehaviour
{
    [Authored] EventField _gameModeGreet = new();
    [Authored] EventField _loadContinueRequestEvent = new();
    [Authored] EventField _requestFinalizeGameModeEvent = new();
    [Authored] CanvasGroup _fadeCanvasGroup;
    [Authored] float _fadeInDuration = 0.5f;
    [Authored] float _fadeInDelay;
    [Authored] float _fadeOutDuration = 0.5f;
    [Authored] float _fadeOutDelay;
    Routine? _fade;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        _fadeCanvasGroup.BlocksInput = false;
        _gameModeGreet.Register(null, OnGameModeGreet);
        _loadContinueRequestEvent.Register(null, OnLoadContinueRequestEvent);
    }

    protected override void OnValidDestroy()
    {
        _gameModeGreet.Unregister(null, OnGameModeGreet);
        _loadContinueRequestEvent.Unregister(null, OnLoadContinueRequestEvent);
    }

    void OnGameModeGreet(EventArgs args) => Start(Fade(1, 0, _fadeInDelay, _fadeInDuration));
    void OnLoadContinueRequestEvent(EventArgs args) =>
        Start(Fade(0, 1, _fadeOutDelay, _fadeOutDuration, () => _requestFinalizeGameModeEvent.Raise(null)));

    void Start(IEnumerator body)
    {
        // Two running fades would both write the alpha. A fade that is stopped here does not reach
        // its callback either.
        StopRoutine(_fade);
        _fade = StartRoutine(body);
    }

    IEnumerator Fade(float from, float to, float delay, float duration, Action? then = null)
    {
        for (var start = Clock.Now; Clock.Now - start < delay;) yield return null;
        // With a duration of 0 the loop ends before the division, and the alpha goes straight to
        // its end value.
        for (var start = Clock.Now; Clock.Now - start < duration;)
        {
            _fadeCanvasGroup.Alpha = float.Lerp(from, to, (Clock.Now - start) / duration);
            yield return null;
        }
        // The loop stops short of the end value, so it is set exactly before the callback runs.
        _fadeCanvasGroup.Alpha = to;
        then?.Invoke();
    }
}
