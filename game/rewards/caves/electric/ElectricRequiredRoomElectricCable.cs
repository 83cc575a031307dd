/*
 * Lights a short stretch of cable for a moment. ShowCable finds the nearest point on the spline,
 * and Flash fades a band in and out there by moving alpha keys through SetLineGradientAlpha. The
 * explosion component triggers it for the player's own blasts while it is enabled, and _isFlashing
 * keeps flashes from overlapping.
 */
namespace Blastrix;

/// <summary>The cable from an electric room to its switch. A part of it can flash through the rock, to show where it leads.</summary>
public class ElectricRequiredRoomElectricCable : Component
{
    const float ShortestLength = 0.01f, BandEdge = 0.001f;

    [Authored] Spline _spline;
    [Authored] LineRenderer _lineRenderer;
    [Authored] float _fadeInDuration = 1, _showDuration = 1, _fadeOutDuration = 1;
    [Authored] float _alphaMultiplier = 1;
    /// <summary>In world units.</summary>
    [Authored] float _showLengthOnAnimation = 5;

    bool _isFlashing;

    public Spline Spline => _spline;

    /// <summary>
    /// Keys 0 and 5 stay clear at both ends, and SetLineGradientAlpha moves the four between them,
    /// so there must be six.
    /// </summary>
    protected override void WhenCreated() =>
        _lineRenderer.Style.Colors.AlphaKeys = [new(0, 0), new(0, 0), new(0, 0), new(0, 1), new(0, 1), new(0, 1)];

    protected override void WhenStarted()
    {
        foreach (var line in GetComponentsInChildren<SplineLine>(true)) line.Draw(new(0, 1));
    }

    /// <summary>
    /// A flash cut short would otherwise leave _isFlashing set, and ShowCable would ignore later
    /// calls.
    /// </summary>
    protected override void WhenDisabled() => _lineRenderer.enabled = _isFlashing = false;

    /// <summary>Flashes the cable from the nearest point towards the switch, unless it is already flashing.</summary>
    public void ShowCable(Vector3 animationPosition)
    {
        if (!_isFlashing) StartRoutine(Flash(_spline.NearestShare(animationPosition)));
    }

    /// <summary>
    /// Start 0.3 and end 0.5 put the inner keys at 0.299, 0.3, 0.5 and 0.501, which gives the band
    /// sharp edges. Positions past the ends of the cable are held within 0 to 1.
    /// </summary>
    public void SetLineGradientAlpha(float startTF, float endTF, float alpha)
    {
        var (start, end, colors) = (MathF.Max(startTF, 0), MathF.Min(endTF, 1), _lineRenderer.Style.Colors);
        colors.SetAlphaKey(1, new(0, MathF.Max(start - BandEdge, 0)));
        colors.SetAlphaKey(2, new(_alphaMultiplier * alpha, start));
        colors.SetAlphaKey(3, new(_alphaMultiplier * alpha, end));
        colors.SetAlphaKey(4, new(0, MathF.Min(end + BandEdge, 1)));
    }

    IEnumerator Flash(float start)
    {
        _lineRenderer.enabled = _isFlashing = true;
        // Turns world units into a share: on a cable of length 50, 5 units are 0.1, so a start of
        // 0.3 ends at 0.4. The minimum length avoids a division by zero.
        var end = start + _showLengthOnAnimation / MathF.Max(_spline.Length, ShortestLength);
        foreach (var (seconds, from, to) in new[] { (_fadeInDuration, 0f, 1f), (_showDuration, 1f, 1f), (_fadeOutDuration, 1f, 0f) })
            for (var timer = new Timer(seconds); timer.Tick();)
            {
                SetLineGradientAlpha(start, end, float.Lerp(from, to, timer.Percentage));
                yield return Wait.Frame;
            }
        _lineRenderer.enabled = _isFlashing = false;
    }
}

/// <summary>Flashes the cable when the player blasts near it.</summary>
public class ElectricRequiredRoomCableAnimationOnExplosion : Component
{
    [Authored] EventField<ExplosionSignalArgs> _explosionEvent = new();
    [Authored] ElectricRequiredRoomElectricCable _cable;

    protected override void WhenEnabled() => _explosionEvent.Register(null, OnExplosion);
    protected override void WhenDisabled() => _explosionEvent.Unregister(null, OnExplosion);

    void OnExplosion(EventArgs args, ExplosionSignalArgs explosion)
    {
        if (explosion.RequestingActor is not { } bomb || bomb.FinalUser != BRIXPlayerHelper_Blastrix.BlastrixActor) return;
        // Depth is ignored. With a radius of 3, a blast flashes the cable if the gap is below 6.
        var gap = Vector2.Distance(explosion.Position.XY(), _cable.Spline.NearestPoint(explosion.Position).XY());
        if (gap < 2 * explosion.ExplosionRadius) _cable.ShowCable(explosion.Position);
    }
}
