namespace Blastrix;

/// <summary>Shows a panel behind an interstitial. Afterwards, an image fades out, while a canvas group disappears immediately.</summary>
public class InterstitialPanelHandlingState : MonoStateComponent
{
    const float FadeSeconds = 0.5f;

    [Authored] EventField<AdEventArgs> _showEvent = new();
    [Authored] EventField<AdEventArgs> _hideEvent = new();
    [Authored] bool _useCanvasGroup;
    [Authored] CanvasGroup? _canvasGroup;
    [Authored] Image? _image;
    Tween? _fade;

    protected override void OnEnter()
    {
        base.OnEnter();
        SetAlpha(0);
        RegisterToEventField(_showEvent, OnShow);
        RegisterToEventField(_hideEvent, OnHide);
    }

    void OnShow(EventArgs args, AdEventArgs ad) => SetAlpha(1);

    void OnHide(EventArgs args, AdEventArgs ad)
    {
        _fade?.Kill();
        if (_useCanvasGroup) SetAlpha(0);
        else _fade = _image!.FadeTo(0, FadeSeconds).InRealTime();
    }

    void SetAlpha(float alpha)
    {
        _fade?.Kill();
        if (_useCanvasGroup) _canvasGroup!.Alpha = alpha;
        else _image!.Alpha = alpha;
    }
}
