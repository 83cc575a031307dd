/*
 * Animates the machine around a spin whose course is kept in DS_Spin. Its events start the lever's
 * swing and light the bursts, while Move reads its timer every frame to turn the wheel and blink
 * the lamps. The lever only passes a pull on to one of the buttons and swings when the spin really
 * begins.
 */
namespace Blastrix;

/// <summary>Moves the lever, the wheel and the lamps of a spin machine, and lights up the middle row when it has won.</summary>
public class State_SpinMachineMoves : MonoStateComponent
{
    const float LeverDegrees = -62, PullSeconds = 0.18f, ReturnSeconds = 0.6f;
    const float Turns = 3, IdleBlinks = 1.2f, FastBlinks = 9, BurstSeconds = 0.15f;

    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    /// <summary>Pulling it presses the spin button, or the one that offers a spin for a clip.</summary>
    [Authored] Button _lever;
    [Authored] Button _spinButton;
    [Authored] Button? _clipButton;
    [Authored] RectTransform? _wheel;
    [Authored] Image _lampsA, _lampsB;
    [Authored] CanvasGroup _bursts;
    float _blink;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = _spin.Required;
        spin.onIsSpinningChanged += OnIsSpinningChanged;
        spin.onIsCollectingChanged += OnIsCollectingChanged;
        _lever.Clicked += PullLever;
        UntilExit(() =>
        {
            spin.onIsSpinningChanged -= OnIsSpinningChanged;
            spin.onIsCollectingChanged -= OnIsCollectingChanged;
            _lever.Clicked -= PullLever;
            Tweens.Kill(_lever.transform);
            Tweens.Kill(_bursts);
            // A swing that is killed halfway would leave the lever tilted.
            _lever.transform.LocalRotation = Quaternion.Identity;
        });
        _bursts.Alpha = 0;
        RegisterUpdate(UpdateMode.Update, Move);
    }

    void PullLever()
    {
        // Clicking the button instead of starting a spin here leaves the button's own handlers in
        // charge. If neither button can be pressed, the pull does nothing.
        if (_spinButton.CanInteract) _spinButton.Click();
        else if (_clipButton is { CanInteract: true }) _clipButton.Click();
    }

    void OnIsSpinningChanged(IActor actor, bool isSpinning)
    {
        if (!isSpinning) return;
        // The bursts of the last win stay lit until the next spin begins.
        _bursts.Alpha = 0;
        _lever.transform.TurnLocalTo(LeverDegrees, PullSeconds).Eased(Ease.OutQuad)
            .Then(() => _lever.transform.TurnLocalTo(0, ReturnSeconds).Eased(Ease.OutBack));
    }

    void OnIsCollectingChanged(IActor actor, bool isCollecting)
    {
        if (isCollecting) _bursts.FadeTo(1, BurstSeconds);
    }

    void Move()
    {
        var spin = _spin.Required;
        // The curve maps the elapsed share of the spin to the share of the three turns: a value of
        // 0.5 gives -540 degrees. Between spins the wheel keeps its last angle.
        if (spin is { IsSpinning: true, SpinTimer: { } timer })
            _wheel?.LocalRotation = Rotations.AboutZ(-360 * Turns * spin.SpinMovementCurve.Evaluate(timer.Percentage));
        // Runs from 0 to 2 and wraps; the first lamps are lit below 1, the second from 1 on. At
        // 1.2 per second they swap about every 0.83 seconds, at 9 about every 0.11. Real time
        // keeps them blinking while game time stands still.
        _blink = (_blink + Clock.RealDelta * (spin.IsSpinning || spin.IsCollecting ? FastBlinks : IdleBlinks)) % 2;
        (_lampsA.Color, _lampsB.Color) = _blink < 1 ? (Color.White, _dim) : (_dim, Color.White);
    }

    static readonly Color _dim = Palette.Get("Lampless");
}
