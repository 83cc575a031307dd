namespace Blastrix;

/// <summary>Runs a wave of light along a row of arrows, its direct children, to show a direction.</summary>
public class SpriteMoveColorAnim : Component
{
    /// <summary>The alpha of an arrow during one cycle of the wave (0 to 1).</summary>
    [Authored] AnimationCurve _animationCurve;
    /// <summary>Cycles per second.</summary>
    [Authored] float _speed = 1;
    /// <summary>The part of a cycle by which each arrow is ahead of the one before.</summary>
    [Authored] float _offsetPerArrow = 0.25f;
    [Authored] float _maxAlpha = 1;
    /// <summary>True if the arrows are UI images, false for sprites.</summary>
    [Authored] bool _useImage;
    readonly List<SpriteRenderer[]> _arrowSprites = [];
    readonly List<Image[]> _arrowImages = [];
    float _time;

    protected override void WhenStarted()
    {
        foreach (var arrow in transform.Children)
            if (_useImage) _arrowImages.Add(arrow.GetComponentsInChildren<Image>());
            else _arrowSprites.Add(arrow.GetComponentsInChildren<SpriteRenderer>());
        _time = 0;
        WhenTicked();
    }

    protected override void WhenTicked()
    {
        _time += Clock.Delta * _speed;
        for (var i = 0; i < _arrowSprites.Count; i++)
        {
            var alpha = AlphaAt(PhaseOf(i));
            foreach (var sprite in _arrowSprites[i]) sprite.Color = sprite.Color.WithAlpha(alpha);
        }
        for (var i = 0; i < _arrowImages.Count; i++)
        {
            var alpha = AlphaAt(MathF.Abs(PhaseOf(i)));
            foreach (var image in _arrowImages[i]) image.Alpha = alpha;
        }
    }

    float PhaseOf(int arrow) => (_time + _offsetPerArrow * arrow) % 1;
    float AlphaAt(float phase) => _animationCurve.Evaluate(phase) * _maxAlpha;
}
