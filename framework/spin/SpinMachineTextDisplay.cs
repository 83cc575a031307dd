/*
 * Slides a label vertically each time IsActive changes, and stops the tween still running first,
 * so that two never pull at the same position.
 */
namespace Norvane;

/// <summary>A text on a spin machine that rises into place, and rises further when it leaves.</summary>
public class SpinMachineTextDisplay : Component, ISpinMachineDisplay
{
    public Label? Text;
    public string Suffix = "<size=60%><voffset=0.1em>SPINS";
    public float FadeAnimationOffsetHeight, FadeAnimationEndHeight, FadeAnimationDuration;
    RectTransform _rectTransform = null!;
    bool _isActive;

    protected override void WhenCreated() => _rectTransform = (RectTransform)transform;

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value) return;
            _isActive = value;
            Tweens.Kill(_rectTransform);
            // With an end height of 100 and an offset of 30, the text jumps to 70 and rises to
            // 100; on leaving it goes on to 130.
            if (value) _rectTransform.AnchoredPosition =
                _rectTransform.AnchoredPosition with { Y = FadeAnimationEndHeight - FadeAnimationOffsetHeight };
            _rectTransform.MoveAnchoredYTo(value ? FadeAnimationEndHeight : FadeAnimationEndHeight + FadeAnimationOffsetHeight,
                FadeAnimationDuration);
        }
    }

    public void SetText(string text) => Text?.Text = text + Suffix;
}
