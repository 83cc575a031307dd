/*
 * Turns a percentage into a colour or a number and writes it to images, labels, sprites,
 * materials, animators or renderers. Setting ActivationPercentage stores the value, derives the
 * effect once and hands it to SetActiveSingle for each object. Subclasses supply those two steps:
 * colours are blended with clamping, numbers are remapped without it. Packs that address a
 * property by id resolve it in Initialize, which therefore has to run before the percentage is
 * set. Renderer packs write through OwnValues and take their value back in OnDestroy.
 */
namespace Blastrix;

/// <summary>Objects whose look follows a percentage, from 0 (inactive) to 1 (active).</summary>
public interface IActivationPercentage
{
    float ActivationPercentage { get; set; }
    void OnDestroy();
    void Initialize(IActor? actor);
}

public abstract class PercentageEffectedObjects<TObject, TEffect> : IActivationPercentage
{
    public List<TObject> Objects = [];
    float _percentage;

    public virtual float ActivationPercentage
    {
        get => _percentage;
        set
        {
            // Stored first because PercentageEffect reads it back through ActivationPercentage.
            // Setting the same value again still writes to the objects.
            _percentage = value;
            var effect = PercentageEffect;
            foreach (var one in Objects) SetActiveSingle(one, effect);
        }
    }

    protected abstract TEffect PercentageEffect { get; }
    protected abstract void SetActiveSingle(TObject one, TEffect effect);

    public virtual void Initialize(IActor? actor) { }
    public virtual void OnDestroy() { }
}

/// <summary>A number that is extrapolated if the percentage leaves 0 to 1.</summary>
public abstract class FloatObjectsPack<TObject>(string name) : PercentageEffectedObjects<TObject, float>
{
    /// <summary>The name of the shader property or parameter.</summary>
    [Authored] string _floatString = name;
    /// <summary>
    /// End may lie below Start to reverse the direction: with Start 1 and End 0, a percentage of
    /// 0.25 gives 0.75.
    /// </summary>
    public float Start, End = 1;
    protected int _hash;

    protected override float PercentageEffect => ReMap(ActivationPercentage, 0, 1, Start, End);

    public override void Initialize(IActor? actor)
    {
        base.Initialize(actor);
        _hash = IdOf(_floatString);
    }

    protected virtual int IdOf(string name) => PropertyId.Of(name);

    /// <summary>
    /// Maps a value linearly from the first range to the second, without clamping: 1.5 from 0..1 to
    /// 2..6 gives 1.5 * 4 + 2 = 8. If start1 equals stop1 the division by zero yields NaN or
    /// infinity, which is logged but still returned.
    /// </summary>
    public static float ReMap(float value, float start1, float stop1, float start2, float stop2)
    {
        var result = (value - start1) / (stop1 - start1) * (stop2 - start2) + start2;
        if (float.IsNaN(result)) Log.Error("NaN (not a number) warning");
        else if (float.IsInfinity(result)) Log.Error("infinity warning");
        return result;
    }
}

public abstract class ColoredObjectsPack<TObject> : PercentageEffectedObjects<TObject, Color>
{
    public Color ActiveColor = Color.White;
    public Color DeActiveColor = new(0.65f, 0.65f, 0.65f);

    /// <summary>
    /// With the default colours, 0.5 gives a grey of 0.825. A percentage of 1.5 gives exactly
    /// ActiveColor, because the clamp stops at 1.
    /// </summary>
    protected override Color PercentageEffect => Color.Lerp(DeActiveColor, ActiveColor, ActivationPercentage.Clamp01());
}

public class ColoredImagesPack : ColoredObjectsPack<Image>
{
    protected override void SetActiveSingle(Image image, Color color) => image.Color = color;
}

public class ColoredTextMeshesPack : ColoredObjectsPack<Label>
{
    protected override void SetActiveSingle(Label text, Color color) => text.Color = color;
}

public class ColoredSpritePack : ColoredObjectsPack<SpriteRenderer>
{
    protected override void SetActiveSingle(SpriteRenderer sprite, Color color) => sprite.Color = color;
}

// A material in this list changes everything that is drawn with it.

public class ColoredMaterialPack : ColoredObjectsPack<Material>
{
    [Authored] string _colorString = "_BaseColor";
    int _hash;

    public override void Initialize(IActor? actor)
    {
        base.Initialize(actor);
        _hash = PropertyId.Of(_colorString);
    }

    protected override void SetActiveSingle(Material material, Color color) => material.SetColor(_hash, color);
}

public class FloatMaterialPack() : FloatObjectsPack<Material>("ColorMultiplier")
{
    protected override void SetActiveSingle(Material material, float value) => material.SetFloat(_hash, value);
}

public class FloatAnimatorPack() : FloatObjectsPack<Animator>("Progress")
{
    /// <summary>
    /// Animator parameters are looked up by the animator's own ids, not by the shader property ids
    /// that the base class uses.
    /// </summary>
    protected override int IdOf(string name) => Animator.IdOf(name);
    protected override void SetActiveSingle(Animator animator, float value) => animator.SetFloat(_hash, value);
}

// Renderers get their own value, so other users of the same material do not change.

public class RendererMaterialFloatMaterialPack() : FloatObjectsPack<Renderer>("ColorMultiplier")
{
    public override void OnDestroy()
    {
        // Removes only the property that this pack set, found by the id from Initialize, so the
        // renderer's other overrides stay.
        foreach (var renderer in Objects) OwnValues.Remove(renderer, _hash);
        base.OnDestroy();
    }

    /// <summary>
    /// Set takes a vector, so the number goes into the first component and the rest are zero.
    /// </summary>
    protected override void SetActiveSingle(Renderer renderer, float value) => OwnValues.Set(renderer, _hash, new(value, 0, 0, 0));
}

public class RendererMaterialColorMaterialPack : ColoredObjectsPack<Renderer>
{
    [Authored] string _colorString = "ColorMultiplier";
    int _hash;

    public override void Initialize(IActor? actor)
    {
        base.Initialize(actor);
        _hash = PropertyId.Of(_colorString);
    }

    public override void OnDestroy()
    {
        foreach (var renderer in Objects) OwnValues.Remove(renderer, _hash);
        base.OnDestroy();
    }

    protected override void SetActiveSingle(Renderer renderer, Color color) => OwnValues.Set(renderer, _hash, color);
}

/// <summary>Overrides one material value for a renderer, and keeps the renderer's other overrides.</summary>
static class OwnValues
{
    /// <summary>
    /// A work buffer shared by both methods and meaningful only within one call: each fills it from
    /// the renderer, changes one entry and writes the whole set back.
    /// </summary>
    static readonly PropertySet _values = new();

    public static void Set(Renderer renderer, int id, Vector4 value)
    {
        renderer.GetProperties(_values);
        _values.SetVector(id, value);
        renderer.SetProperties(_values);
    }

    public static void Remove(Renderer renderer, int id)
    {
        renderer.GetProperties(_values);
        _values.Remove(id);
        renderer.SetProperties(_values);
    }
}
