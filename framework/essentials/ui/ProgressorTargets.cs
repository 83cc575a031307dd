namespace Norvane;

/// <summary>Shows the value with a float parameter of an animator.</summary>
[Toolkit]
public class AnimatorProgressorTarget : ProgressorTarget
{
    public Animator? animator;
    public string animatorParameter = "Progress";
    [RunTime] public int hash;

    protected override void WhenCreated()
    {
        animator ??= GetComponent<Animator>();
        hash = Animator.IdOf(animatorParameter);
    }

    public override void SetValue(float value)
    {
        if (sceneObject.IsActive) animator!.SetFloat(hash, value);
    }
}

/// <summary>Shows the value with an image's fill, colour, alpha or corner size.</summary>
public class ImageProgressorTarget : ProgressorTarget
{
    public Image? image;
    [Authored] bool _fill = true;
    [Authored] Vector2 _fillRange = new(0, 1);
    [Authored] bool _colorize;
    [Authored] Gradient _gradient = new();
    [Authored] bool _controlAlpha;
    /// <summary>The values at which it starts to appear and is fully visible.</summary>
    [Authored] Vector2 _alphaStartEndRange;
    [Authored] bool _controlPixelPerUnit;
    [Authored] float _pixelPerUnitMultiplier = 1;

    public override void SetValue(float value)
    {
        // A bar can get a value before it was ever active.
        image ??= GetComponent<Image>();
        if (_fill) image!.FillAmount = Math.Clamp(value, 0, 1).Map(0, 1, _fillRange.X, _fillRange.Y);
        if (_colorize) image!.Color = _gradient.Evaluate(value);
        if (_controlAlpha) image!.Alpha = AlphaAt(value);
        if (_controlPixelPerUnit) image!.BorderScale = 1 / Math.Max(1e-3f, _pixelPerUnitMultiplier * value);
    }

    float AlphaAt(float value)
    {
        var (start, end) = (_alphaStartEndRange.X, _alphaStartEndRange.Y);
        return value < start ? 0 : value < end ? (value - start) / (end - start) : 1;
    }
}

/// <summary>
/// Shows the value by moving the edges of a rectangle within its parent. By default, this is a bar that grows to the right.
/// </summary>
public class RectTransformProgressorTarget : ProgressorTarget
{
    [Authored] RectTransform? _rectTransform;
    [Authored] bool _controlMinXAnchor = true;
    [Authored] float _minXAnchor;
    [Authored] Vector2 _minXAnchorMap = new(0, 1);
    [Authored] bool _controlMaxXAnchor = true;
    [Authored] float _maxXAnchor = 1;
    [Authored] Vector2 _maxXAnchorMap = new(0, 1);
    [Authored] bool _controlMinYAnchor;
    [Authored] float _minYAnchor;
    [Authored] Vector2 _minYAnchorMap = new(0, 1);
    [Authored] bool _controlMaxYAnchor;
    [Authored] float _maxYAnchor = 1;
    [Authored] Vector2 _maxYAnchorMap = new(0, 1);

    public override void SetValue(float value)
    {
        _rectTransform ??= (RectTransform)transform;
        value = Math.Clamp(value, 0, 1);
        var (min, max) = (_rectTransform.AnchorMin, _rectTransform.AnchorMax);
        if (_controlMinYAnchor) min.Y = _minYAnchor * float.Lerp(_minYAnchorMap.X, _minYAnchorMap.Y, value);
        if (_controlMinXAnchor) min.X = _minXAnchor * float.Lerp(_minXAnchorMap.X, _minXAnchorMap.Y, value);
        if (_controlMaxYAnchor) max.Y = _maxYAnchor * float.Lerp(_maxYAnchorMap.X, _maxYAnchorMap.Y, value);
        if (_controlMaxXAnchor) max.X = _maxXAnchor * float.Lerp(_maxXAnchorMap.X, _maxXAnchorMap.Y, value);
        _rectTransform.SetAnchors(min, max);
    }
}

[Toolkit]
public class SliderProgressorTarget : ProgressorTarget
{
    public Slider? slider;

    protected override void WhenCreated() => slider ??= GetComponent<Slider>();

    public override void SetValue(float value)
    {
        if (sceneObject.IsActive) slider!.Value = value;
    }
}

/// <summary>Shows the value as a whole number.</summary>
public class TextMeshProgressorTarget : ProgressorTarget
{
    public Label? textLabel;
    [Authored] bool _setText = true;
    public string prefix = "";
    public string suffix = "";
    public float multiplier = 1;
    /// <summary>If true, shortens large numbers, as in 1.23K.</summary>
    [Authored] bool _useNumberFormatter;
    [Authored] int _decimal = 2;
    [Authored] bool _colorize;
    [Authored] Gradient _gradient = new();

    protected override void WhenCreated() => textLabel ??= GetComponent<Label>();

    public override void SetValue(float value)
    {
        if (_setText)
        {
            var number = (multiplier * value).RoundToInt();
            textLabel!.Text = $"{prefix}{(_useNumberFormatter ? ((long)number).FormatNumber(_decimal) : number)}{suffix}";
        }
        if (_colorize) textLabel!.Color = _gradient.Evaluate(value);
    }
}
