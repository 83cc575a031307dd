/*
 * Runs an endless back-and-forth colour tween on an image from the ending of the game mode until
 * its end.
 */
namespace Norvane;

/// <summary>Blinks an image while the game mode is ending.</summary>
[Toolkit]
public class ImageEndingBlinkAnimation : AmbrelGameModeBehaviour
{
    [Authored] Image _image;
    [Authored] Color _toColor = Color.White;
    [Authored] float _blinkDuration = 0.5f;
    Tween? _tweener;

    public override void OnGameModeEnding(bool wasEnding)
    {
        base.OnGameModeEnding(wasEnding);
        // A repeated call would otherwise leave two tweens working on the same colour.
        _tweener?.Kill();
        _tweener = _image.ColorTo(_toColor, _blinkDuration).Repeated(Tween.Endless, backAndForth: true);
    }

    public override void OnGameModeEnd(bool wasEnded)
    {
        base.OnGameModeEnd(wasEnded);
        _tweener?.Kill();
    }
}
