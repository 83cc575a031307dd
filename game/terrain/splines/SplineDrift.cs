namespace Blastrix;

/// <summary>Shows the direction of a flow: copies of a sprite move along a spline and fade out at its ends.</summary>
public class SplineDrift : Component
{
    const float FadeLength = 0.8f;
    /// <summary>Distributes any number of copies evenly over the width, without a visible pattern.</summary>
    const float GoldenRatio = 0.618034f;

    [Authored] Spline _spline;
    /// <summary>An inactive sprite that points to the right.</summary>
    [Authored] SpriteRenderer _sample;
    [Authored] float _spacing = 1, _speed = 2, _width;

    SpriteRenderer[] _copies = [];

    protected override void WhenStarted()
    {
        _copies = new SpriteRenderer[(_spline.Length / _spacing).RoundToInt()];
        for (var i = 0; i < _copies.Length; i++)
        {
            _copies[i] = Objects.Clone(_sample.sceneObject, transform).GetComponent<SpriteRenderer>()!;
            _copies[i].sceneObject.SetActive(true);
        }
    }

    protected override void WhenTicked()
    {
        var length = _spline.Length;
        for (var i = 0; i < _copies.Length; i++)
        {
            var distance = (float)((Clock.Now * _speed + length * i / _copies.Length) % length);
            var along = _spline.TangentAtDistance(distance);
            var aside = new Vector3(-along.Y, along.X, 0) * _width * (i * GoldenRatio % 1 - 0.5f);
            _copies[i].transform.Position = _spline.PointAtDistance(distance) + aside;
            _copies[i].transform.Angle = float.RadiansToDegrees(MathF.Atan2(along.Y, along.X));
            _copies[i].Color = _sample.Color with { A = _sample.Color.A * (MathF.Min(distance, length - distance) / FadeLength).Clamp01() };
        }
    }
}
