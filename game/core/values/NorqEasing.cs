namespace Blastrix;

/// <summary>
/// The engine's easing functions between a start and an end value, selected by name in code or content. They extrapolate outside 0 to 1,
/// except for linear and spring.
/// </summary>
public static class NorqEasing
{
    /// <summary>The numbers must match the engine's eases.</summary>
    public enum Ease
    {
        EaseInQuad, EaseOutQuad, EaseInOutQuad,
        EaseInCubic, EaseOutCubic, EaseInOutCubic,
        EaseInQuart, EaseOutQuart, EaseInOutQuart,
        EaseInQuint, EaseOutQuint, EaseInOutQuint,
        EaseInSine, EaseOutSine, EaseInOutSine,
        EaseInExpo, EaseOutExpo, EaseInOutExpo,
        EaseInCirc, EaseOutCirc, EaseInOutCirc,
        Linear, Spring,
        EaseInBounce, EaseOutBounce, EaseInOutBounce,
        EaseInBack, EaseOutBack, EaseInOutBack,
        EaseInElastic, EaseOutElastic, EaseInOutElastic,
    }

    public delegate float Function(float start, float end, float value);

    /// <summary>Returns null for an undefined value. Get the function once per motion, not each frame.</summary>
    public static Function? GetEasingFunction(Ease ease) =>
        Enum.IsDefined(ease) ? (start, end, value) => Between(ease, start, end, value) : null;

    /// <summary>The derivative of that function.</summary>
    public static Function? GetEasingFunctionDerivative(Ease ease) =>
        Enum.IsDefined(ease) ? (start, end, value) => Slope(ease, start, end, value) : null;

    static float Between(Ease ease, float start, float end, float value)
    {
        var share = Easing.At((Engine.Ease)ease, value);
        return share == 1 ? end : start + (end - start) * share;
    }

    static float Slope(Ease ease, float start, float end, float value) => (end - start) * Easing.SlopeAt((Engine.Ease)ease, value);

    public static float EaseInQuad(float start, float end, float value) => Between(Ease.EaseInQuad, start, end, value);
    public static float EaseOutQuad(float start, float end, float value) => Between(Ease.EaseOutQuad, start, end, value);
    public static float EaseInOutQuad(float start, float end, float value) => Between(Ease.EaseInOutQuad, start, end, value);
    public static float EaseInCubic(float start, float end, float value) => Between(Ease.EaseInCubic, start, end, value);
    public static float EaseOutCubic(float start, float end, float value) => Between(Ease.EaseOutCubic, start, end, value);
    public static float EaseInOutCubic(float start, float end, float value) => Between(Ease.EaseInOutCubic, start, end, value);
    public static float EaseInQuart(float start, float end, float value) => Between(Ease.EaseInQuart, start, end, value);
    public static float EaseOutQuart(float start, float end, float value) => Between(Ease.EaseOutQuart, start, end, value);
    public static float EaseInOutQuart(float start, float end, float value) => Between(Ease.EaseInOutQuart, start, end, value);
    public static float EaseInQuint(float start, float end, float value) => Between(Ease.EaseInQuint, start, end, value);
    public static float EaseOutQuint(float start, float end, float value) => Between(Ease.EaseOutQuint, start, end, value);
    public static float EaseInOutQuint(float start, float end, float value) => Between(Ease.EaseInOutQuint, start, end, value);
    public static float EaseInSine(float start, float end, float value) => Between(Ease.EaseInSine, start, end, value);
    public static float EaseOutSine(float start, float end, float value) => Between(Ease.EaseOutSine, start, end, value);
    public static float EaseInOutSine(float start, float end, float value) => Between(Ease.EaseInOutSine, start, end, value);
    public static float EaseInExpo(float start, float end, float value) => Between(Ease.EaseInExpo, start, end, value);
    public static float EaseOutExpo(float start, float end, float value) => Between(Ease.EaseOutExpo, start, end, value);
    public static float EaseInOutExpo(float start, float end, float value) => Between(Ease.EaseInOutExpo, start, end, value);
    public static float EaseInCirc(float start, float end, float value) => Between(Ease.EaseInCirc, start, end, value);
    public static float EaseOutCirc(float start, float end, float value) => Between(Ease.EaseOutCirc, start, end, value);
    public static float EaseInOutCirc(float start, float end, float value) => Between(Ease.EaseInOutCirc, start, end, value);
    public static float Linear(float start, float end, float value) => Between(Ease.Linear, start, end, value);
    public static float Spring(float start, float end, float value) => Between(Ease.Spring, start, end, value);
    public static float EaseInBounce(float start, float end, float value) => Between(Ease.EaseInBounce, start, end, value);
    public static float EaseOutBounce(float start, float end, float value) => Between(Ease.EaseOutBounce, start, end, value);
    public static float EaseInOutBounce(float start, float end, float value) => Between(Ease.EaseInOutBounce, start, end, value);
    public static float EaseInBack(float start, float end, float value) => Between(Ease.EaseInBack, start, end, value);
    public static float EaseOutBack(float start, float end, float value) => Between(Ease.EaseOutBack, start, end, value);
    public static float EaseInOutBack(float start, float end, float value) => Between(Ease.EaseInOutBack, start, end, value);
    public static float EaseInElastic(float start, float end, float value) => Between(Ease.EaseInElastic, start, end, value);
    public static float EaseOutElastic(float start, float end, float value) => Between(Ease.EaseOutElastic, start, end, value);
    public static float EaseInOutElastic(float start, float end, float value) => Between(Ease.EaseInOutElastic, start, end, value);

    public static float EaseInQuadD(float start, float end, float value) => Slope(Ease.EaseInQuad, start, end, value);
    public static float EaseOutQuadD(float start, float end, float value) => Slope(Ease.EaseOutQuad, start, end, value);
    public static float EaseInOutQuadD(float start, float end, float value) => Slope(Ease.EaseInOutQuad, start, end, value);
    public static float EaseInCubicD(float start, float end, float value) => Slope(Ease.EaseInCubic, start, end, value);
    public static float EaseOutCubicD(float start, float end, float value) => Slope(Ease.EaseOutCubic, start, end, value);
    public static float EaseInOutCubicD(float start, float end, float value) => Slope(Ease.EaseInOutCubic, start, end, value);
    public static float EaseInQuartD(float start, float end, float value) => Slope(Ease.EaseInQuart, start, end, value);
    public static float EaseOutQuartD(float start, float end, float value) => Slope(Ease.EaseOutQuart, start, end, value);
    public static float EaseInOutQuartD(float start, float end, float value) => Slope(Ease.EaseInOutQuart, start, end, value);
    public static float EaseInQuintD(float start, float end, float value) => Slope(Ease.EaseInQuint, start, end, value);
    public static float EaseOutQuintD(float start, float end, float value) => Slope(Ease.EaseOutQuint, start, end, value);
    public static float EaseInOutQuintD(float start, float end, float value) => Slope(Ease.EaseInOutQuint, start, end, value);
    public static float EaseInSineD(float start, float end, float value) => Slope(Ease.EaseInSine, start, end, value);
    public static float EaseOutSineD(float start, float end, float value) => Slope(Ease.EaseOutSine, start, end, value);
    public static float EaseInOutSineD(float start, float end, float value) => Slope(Ease.EaseInOutSine, start, end, value);
    public static float EaseInExpoD(float start, float end, float value) => Slope(Ease.EaseInExpo, start, end, value);
    public static float EaseOutExpoD(float start, float end, float value) => Slope(Ease.EaseOutExpo, start, end, value);
    public static float EaseInOutExpoD(float start, float end, float value) => Slope(Ease.EaseInOutExpo, start, end, value);
    public static float EaseInCircD(float start, float end, float value) => Slope(Ease.EaseInCirc, start, end, value);
    public static float EaseOutCircD(float start, float end, float value) => Slope(Ease.EaseOutCirc, start, end, value);
    public static float EaseInOutCircD(float start, float end, float value) => Slope(Ease.EaseInOutCirc, start, end, value);
    public static float LinearD(float start, float end, float value) => Slope(Ease.Linear, start, end, value);
    public static float SpringD(float start, float end, float value) => Slope(Ease.Spring, start, end, value);
    public static float EaseInBounceD(float start, float end, float value) => Slope(Ease.EaseInBounce, start, end, value);
    public static float EaseOutBounceD(float start, float end, float value) => Slope(Ease.EaseOutBounce, start, end, value);
    public static float EaseInOutBounceD(float start, float end, float value) => Slope(Ease.EaseInOutBounce, start, end, value);
    public static float EaseInBackD(float start, float end, float value) => Slope(Ease.EaseInBack, start, end, value);
    public static float EaseOutBackD(float start, float end, float value) => Slope(Ease.EaseOutBack, start, end, value);
    public static float EaseInOutBackD(float start, float end, float value) => Slope(Ease.EaseInOutBack, start, end, value);
    public static float EaseInElasticD(float start, float end, float value) => Slope(Ease.EaseInElastic, start, end, value);
    public static float EaseOutElasticD(float start, float end, float value) => Slope(Ease.EaseOutElastic, start, end, value);
    public static float EaseInOutElasticD(float start, float end, float value) => Slope(Ease.EaseInOutElastic, start, end, value);
}
