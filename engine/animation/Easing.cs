/*
 * Maps a share of the time to a share of the way with closed formulas that keep no state. At gives
 * the value and SlopeAt its rate of change; both switch over the same eases and throw for an
 * unknown one, so a new ease needs a case in each. Bounce and Spring have slope twins that repeat
 * their constants, so a change to one must be made in the other too.
 */
namespace Engine;

/// <summary>How a motion starts and ends. Some assets store the number, so don't change the order.</summary>
public enum Ease
{
    /// <summary>
    /// InQuad is 0, so a default Ease is InQuad and not Linear, which is 21.
    /// </summary>
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InSine, OutSine, InOutSine,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    Linear,
    Spring,
    InBounce, OutBounce, InOutBounce,
    InBack, OutBack, InOutBack,
    InElastic, OutElastic, InOutElastic,
}

/// <summary>
/// The formulas of the named eases. Each converts a share of the time to a share of the way. Only linear and spring are clamped; the others
/// continue beyond 0 and 1.
/// </summary>
public static class Easing
{
    /// <summary>
    /// Back sets how far the curve overshoots: InBack dips to about -0.1 near t 0.42. BackBoth is
    /// larger because InOutBack halves its result, and so it still dips to about -0.1.
    /// </summary>
    const float Back = 1.70158f, BackBoth = Back * 1.525f;
    /// <summary>
    /// One swing takes 0.3 of the time, and Shift is a quarter of it. The sine in OutElastic is
    /// therefore -1 at t 0, which cancels the added 1.
    /// </summary>
    const float Turn = 2 * MathF.PI / 0.3f, Shift = 0.075f;
    /// <summary>
    /// Five times the natural logarithm of 2. Twice this is the factor that comes from
    /// differentiating 2 to the power of 10t.
    /// </summary>
    const float HalfLog = 3.465736f;

    /// <summary>Returns the share of the way at this share of the time.</summary>
    public static float At(Ease ease, float t)
    {
        // Runs from 0 to 2, so that each half of an InOut ease spans 1. InOutCubic at t 0.75 has w
        // 1.5 and gives (-0.125 + 2) / 2 = 0.9375.
        var w = 2 * t;
        return ease switch
        {
            Ease.InQuad => t * t,
            Ease.OutQuad => -t * (t - 2),
            Ease.InOutQuad => w < 1 ? w * w / 2 : -((w - 1) * (w - 3) - 1) / 2,
            Ease.InCubic => t * t * t,
            Ease.OutCubic => Power(t - 1, 3) + 1,
            Ease.InOutCubic => w < 1 ? Power(w, 3) / 2 : (Power(w - 2, 3) + 2) / 2,
            Ease.InQuart => Power(t, 4),
            Ease.OutQuart => 1 - Power(t - 1, 4),
            Ease.InOutQuart => w < 1 ? Power(w, 4) / 2 : -(Power(w - 2, 4) - 2) / 2,
            Ease.InQuint => Power(t, 5),
            Ease.OutQuint => Power(t - 1, 5) + 1,
            Ease.InOutQuint => w < 1 ? Power(w, 5) / 2 : (Power(w - 2, 5) + 2) / 2,
            Ease.InSine => 1 - MathF.Cos(t * MathF.PI / 2),
            Ease.OutSine => MathF.Sin(t * MathF.PI / 2),
            Ease.InOutSine => (1 - MathF.Cos(MathF.PI * t)) / 2,
            Ease.InExpo => Two(10 * (t - 1)),
            Ease.OutExpo => 1 - Two(-10 * t),
            Ease.InOutExpo => w < 1 ? Two(10 * (w - 1)) / 2 : (2 - Two(-10 * (w - 1))) / 2,
            Ease.InCirc => 1 - MathF.Sqrt(1 - t * t),
            Ease.OutCirc => MathF.Sqrt(1 - (t - 1) * (t - 1)),
            Ease.InOutCirc => w < 1 ? (1 - MathF.Sqrt(1 - w * w)) / 2 : (MathF.Sqrt(1 - (w - 2) * (w - 2)) + 1) / 2,
            Ease.Linear => Math.Clamp(t, 0, 1),
            Ease.Spring => Spring(Math.Clamp(t, 0, 1)),
            Ease.InBounce => 1 - Bounce(1 - t),
            Ease.OutBounce => Bounce(t),
            Ease.InOutBounce => t < 0.5f ? (1 - Bounce(1 - w)) / 2 : (1 + Bounce(w - 1)) / 2,
            Ease.InBack => t * t * ((Back + 1) * t - Back),
            Ease.OutBack => (t - 1) * (t - 1) * ((Back + 1) * (t - 1) + Back) + 1,
            Ease.InOutBack => w < 1
                ? w * w * ((BackBoth + 1) * w - BackBoth) / 2
                : ((w - 2) * (w - 2) * ((BackBoth + 1) * (w - 2) + BackBoth) + 2) / 2,
            Ease.InElastic => t is 0 or 1 ? t : -Two(10 * (t - 1)) * MathF.Sin((t - 1 - Shift) * Turn),
            Ease.OutElastic => t is 0 or 1 ? t : Two(-10 * t) * MathF.Sin((t - Shift) * Turn) + 1,
            Ease.InOutElastic => t is 0 or 1 ? t
                : w < 1 ? -Two(10 * (w - 1)) * MathF.Sin((w - 1 - Shift) * Turn) / 2
                : Two(-10 * (w - 1)) * MathF.Sin((w - 1 - Shift) * Turn) / 2 + 1,
            _ => throw new ArgumentOutOfRangeException(nameof(ease), ease, null),
        };
    }

    /// <summary>Returns the speed at this share of the time. Only approximate for eases that change at both ends or oscillate.</summary>
    public static float SlopeAt(Ease ease, float t)
    {
        var w = 2 * t;
        // The signed distance to the nearer end: t 0.75 gives -0.5. Even powers drop the sign, so
        // one formula serves both halves; InOutQuart has an odd power and must flip its factor.
        var near = w < 1 ? w : w - 2;
        // The circular eases are vertical at one point, where the division by zero gives infinity:
        // InCirc at 1, OutCirc at 0 and InOutCirc at 0.5.
        return ease switch
        {
            Ease.InQuad => 2 * t,
            Ease.OutQuad => -t - (t - 2),
            Ease.InOutQuad => w < 1 ? w : 2 - w,
            Ease.InCubic => 3 * t * t,
            Ease.OutCubic => 3 * (t - 1) * (t - 1),
            Ease.InOutCubic => 1.5f * near * near,
            Ease.InQuart => 4 * Power(t, 3),
            Ease.OutQuart => -4 * Power(t - 1, 3),
            Ease.InOutQuart => (w < 1 ? 2 : -2) * Power(near, 3),
            Ease.InQuint => 5 * Power(t, 4),
            Ease.OutQuint => 5 * Power(t - 1, 4),
            Ease.InOutQuint => 2.5f * Power(near, 4),
            Ease.InSine => MathF.PI / 2 * MathF.Sin(t * MathF.PI / 2),
            Ease.OutSine => MathF.PI / 2 * MathF.Cos(t * MathF.PI / 2),
            Ease.InOutSine => MathF.PI / 2 * MathF.Sin(MathF.PI * t),
            Ease.InExpo => 2 * HalfLog * Two(10 * (t - 1)),
            Ease.OutExpo => HalfLog * Two(1 - 10 * t),
            Ease.InOutExpo => w < 1 ? HalfLog * Two(10 * (w - 1)) : HalfLog / Two(10 * (w - 1)),
            Ease.InCirc => t / MathF.Sqrt(1 - t * t),
            Ease.OutCirc => -(t - 1) / MathF.Sqrt(1 - (t - 1) * (t - 1)),
            Ease.InOutCirc => w < 1 ? w / (2 * MathF.Sqrt(1 - w * w)) : -(w - 2) / (2 * MathF.Sqrt(1 - (w - 2) * (w - 2))),
            Ease.Linear => 1,
            Ease.Spring => SpringSlope(Math.Clamp(t, 0, 1)),
            Ease.InBounce => BounceSlope(1 - t),
            Ease.OutBounce => BounceSlope(t),
            Ease.InOutBounce => BounceSlope(t < 0.5f ? 1 - w : w - 1) / 2,
            Ease.InBack => 3 * (Back + 1) * t * t - 2 * Back * t,
            Ease.OutBack => BackSlope(t - 1, Back),
            Ease.InOutBack => w < 1
                ? (BackBoth + 1) / 2 * w * w + w * ((BackBoth + 1) * w - BackBoth)
                : BackSlope(w - 2, BackBoth) / 2,
            Ease.InElastic => Swing(Two(10 * t - 9), 1 - t - Shift),
            Ease.OutElastic => Swing(Two(1 - 10 * t), t - Shift),
            Ease.InOutElastic => InOutElasticSlope(t),
            _ => throw new ArgumentOutOfRangeException(nameof(ease), ease, null),
        };
    }

    /// <summary>
    /// With 10 * (t - 1) as the power, the result doubles with every tenth of the time, from 1/1024
    /// at t 0 to 1 at t 1.
    /// </summary>
    static float Two(float power) => MathF.Pow(2, power);

    /// <summary>
    /// Multiplies repeatedly, so a negative base keeps its sign for odd powers, as the Out eases
    /// need with t - 1. The power must be at least 1; the callers pass 3 to 5.
    /// </summary>
    static float Power(float value, int power)
    {
        var result = value;
        for (; power > 1; power--) result *= value;
        return result;
    }

    /// <summary>
    /// Four pieces of one parabola, whose factor is 2.75 squared so that the first reaches 1 at t
    /// 1/2.75. Each later piece is half as wide as the one before and dips a quarter as deep, to
    /// 0.75, 0.9375 and 0.984375, and they meet at 1.
    /// </summary>
    static float Bounce(float t)
    {
        const float step = 2.75f;
        return t < 1 / step ? 7.5625f * t * t
            : t < 2 / step ? Arc(t - 1.5f / step) + 0.75f
            : t < 2.5 / step ? Arc(t - 2.25f / step) + 0.9375f
            : Arc(t - 2.625f / step) + 0.984375f;

        static float Arc(float t) => 7.5625f * t * t;
    }

    /// <summary>
    /// Twice the factor times the distance from the lowest point of the current piece. The sign
    /// jumps at each impact: at t 1/2.75 the slope goes from 5.5 to -2.75.
    /// </summary>
    static float BounceSlope(float t)
    {
        const float step = 2.75f;
        return 2 * 7.5625f * (t < 1 / step ? t : t < 2 / step ? t - 1.5f / step : t < 2.5 / step ? t - 2.25f / step : t - 2.625f / step);
    }

    /// <summary>
    /// Needs t from 0 to 1, because a negative number to the power of 2.2 is NaN; At clamps it
    /// first. The wobble and the extra factor both fade out with the time left, so the result at 1
    /// is exactly 1.
    /// </summary>
    static float Spring(float t)
    {
        var left = 1 - t;
        return (t + MathF.Pow(left, 2.2f) * MathF.Sin(MathF.PI * t * (0.2f + 2.5f * t * t * t))) * (1 + 1.2f * left);
    }

    static float SpringSlope(float t)
    {
        var left = 1 - t;
        // The same angle as in Spring. Its own rate of change is the bracket that multiplies cos
        // below.
        var (sin, cos) = MathF.SinCos(MathF.PI * t * (0.2f + 2.5f * t * t * t));
        var fading = MathF.Pow(left, 2.2f);
        return (1 + 1.2f * left)
            * (cos * fading * (7.5f * MathF.PI * t * t * t + MathF.PI * (0.2f + 2.5f * t * t * t)) - 2.2f * MathF.Pow(left, 1.2f) * sin + 1)
            - 6 * (t / 5 + fading * sin);
    }

    /// <summary>
    /// Product rule on u * u * ((back + 1) * u + back), where u is the distance past the end and so
    /// negative before it. The slope is back + 3 at u -1 and 0 at u 0, where the motion comes to
    /// rest.
    /// </summary>
    static float BackSlope(float u, float back) => (back + 1) * u * u + 2 * u * ((back + 1) * u + back);

    /// <summary>
    /// The slope of a fading sine. The size is passed doubled, as in Two(1 - 10 * t), which makes
    /// up for the halved factors here. InElastic passes the mirrored time, as it is OutElastic run
    /// backwards.
    /// </summary>
    static float Swing(float size, float place) =>
        MathF.PI * size * MathF.Cos(place * Turn) / 0.3f - HalfLog * size * MathF.Sin(place * Turn);

    static float InOutElasticSlope(float t)
    {
        var u = t - 1;
        var (sin, cos) = MathF.SinCos((u - Shift) * Turn);
        var size = Two(10 * u);
        return t < 1
            ? -HalfLog * size * MathF.Sin((u - 2) * Turn) - MathF.PI * size * cos / 0.3f
            : MathF.PI * cos / (size * 0.3f) - HalfLog * sin / size;
    }
}
