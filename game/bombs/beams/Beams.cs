namespace Blastrix;

/// <summary>Helpers for the laser bombs.</summary>
static class Beams
{
    /// <summary>Lifts an effect off the rock, towards the camera.</summary>
    public static readonly Vector3 InFront = new(0, 0, -0.36f);
    static readonly int _textureScale = PropertyId.Of("_MainTexScale"), _noiseScale = PropertyId.Of("_NoiseScale");

    /// <summary>Draws the line between two points, with a marker at its end. The pattern repeats every world unit.</summary>
    public static void Span(this LineRenderer line, Vector3 start, Vector3 end, SceneObject tip)
    {
        line.SetPoints(start, end);
        var repeats = new Vector4(Vector3.Distance(start, end), 1, 0, 0);
        line.Material.SetVector(_textureScale, repeats);
        line.Material.SetVector(_noiseScale, repeats);
        tip.transform.Position = end;
    }

    /// <summary>Sets the opacity at the start, and the one that applies from a share of the length on.</summary>
    public static void Fade(this LineRenderer line, float startAlpha, float endAlpha, float endsAt)
    {
        line.Style.Colors.SetAlphaKey(0, new(startAlpha, 0));
        line.Style.Colors.SetAlphaKey(1, new(endAlpha, endsAt));
    }

    /// <summary>Shows an effect and scales it up from nothing.</summary>
    public static IEnumerator Grow(SceneObject effect, float duration)
    {
        effect.SetActive(true);
        for (var timer = new Timer(duration); !timer.IsFinished;)
        {
            effect.transform.LocalScale = new(timer.Percentage);
            timer.Tick();
            yield return null;
        }
    }

    /// <summary>Explodes at once, without the bomb's explosion effect and sound, because the beam has its own.</summary>
    public static void ExplodeUnseen(this IBlastrixBombExplodeService service, Vector3 position) =>
        service.Explode(service.Create(position, rotation: 0, onExplosionCalculated: null, isUrgent: false, main: null));
}

/// <summary>The overlapping blasts with which a beam cuts its tunnel.</summary>
/// <param name="Width">The distance between two blasts.</param>
public readonly record struct BeamSteps(float Radius, float Width, int Count)
{
    const float WidthPerRadius = 0.75f;

    public static BeamSteps At(Vector3 position, IBlastrixBombExplodeService service, BombAttributes bomb) =>
        Of(bomb.Radius, bomb.Range, service.GetRadiusMultiplierAtDepth(position));

    public static BeamSteps Of(float radius, float range, float depthFactor)
    {
        var width = depthFactor * radius * WidthPerRadius;
        // Leave out the depth factor: it cancels out, and rounding could cost a step.
        return new(depthFactor * radius, width, width > 0 ? (int)(range / (radius * WidthPerRadius)) : 0);
    }
}
