namespace Engine;

public enum Blend
{
    /// <summary>Alpha blending.</summary>
    Normal,
    /// <summary>Additive blending, for glows.</summary>
    Add,
    /// <summary>Multiplies the existing colours.</summary>
    Multiply,
    /// <summary>Overwrites colour and alpha.</summary>
    Replace,
}

/// <summary>
/// A shader with values for its properties. Renderers share it, so a change affects all of them. Clone it to get a separate material.
/// </summary>
public sealed class Material : DataAsset
{
    [Authored] Shader? _shader;
    [Authored] Blend _blend;
    [Authored] int _queue = 3000;
    [Authored] PropertySet _values = new();

    // The values as written in content files, or null once they have been moved to the property set.
    [Authored] Dictionary<string, float>? _floats;
    [Authored] Dictionary<string, Color>? _colors;
    [Authored] Dictionary<string, Vector4>? _vectors;
    [Authored] Dictionary<string, Texture>? _textures;
    [Authored] List<string>? _keywords;

    public Material() { }

    public Material(Shader shader, string name = "")
    {
        _shader = shader;
        this.name = name;
    }

    /// <summary>The default material of renderers.</summary>
    public static Material Plain { get; } = new(Shader.Plain, "Plain");

    /// <summary>Values for all materials that don't set their own, such as published textures and global keywords.</summary>
    public static PropertySet Shared { get; } = new();

    static Material() => Statics.OnReset(() =>
    {
        Shared.Clear();
        Plain._values.Clear();
    });

    public Shader Shader
    {
        get => _shader ?? Shader.Plain;
        set => _shader = value;
    }

    public Blend Blend { get => _blend; set => _blend = value; }

    /// <summary>A number by which passes select what they draw. It does not change the drawing order.</summary>
    public int Queue { get => _queue; set => _queue = value; }

    public Color Color { get => GetColor(PropertyId.Color); set => SetColor(PropertyId.Color, value); }
    public Texture? MainTexture { get => GetTexture(PropertyId.MainTexture); set => SetTexture(PropertyId.MainTexture, value); }

    internal PropertySet Values => _values;

    Material? _masked;
    /// <summary>The variant of this material for use under a canvas mask. It shares this material's values.</summary>
    internal Material Masked
    {
        get
        {
            _masked ??= new() { name = name, _values = _values };
            (_masked._shader, _masked._blend, _masked._queue) = (Shader.Masked, _blend, _queue);
            return _masked;
        }
    }

    Material? _opaque;
    /// <summary>The variant of this material for opaque surfaces, which is faster. It shares this material's values.</summary>
    internal Material Opaque
    {
        get
        {
            _opaque ??= new() { name = name, _values = _values, _blend = Blend.Replace };
            (_opaque._shader, _opaque._queue) = (_shader, _queue);
            return _opaque;
        }
    }

    protected internal override void WhenCreated()
    {
        foreach (var (name, value) in _floats ?? []) _values.SetFloat(name, value);
        foreach (var (name, value) in _colors ?? []) _values.SetColor(name, value);
        foreach (var (name, value) in _vectors ?? []) _values.SetVector(name, value);
        foreach (var (name, value) in _textures ?? []) _values.SetTexture(name, value);
        foreach (var keyword in _keywords ?? []) EnableKeyword(keyword);
        (_floats, _colors, _vectors, _textures, _keywords) = (null, null, null, null, null);
    }

    /// <summary>Returns whether the shader has a property of that name.</summary>
    public bool HasProperty(int id) => Shader.TryGet(id, out _);
    public bool HasProperty(string name) => HasProperty(PropertyId.Of(name));

    public float GetFloat(int id) => Get(id).X;
    public float GetFloat(string name) => GetFloat(PropertyId.Of(name));
    public Color GetColor(int id) => (Color)Get(id);
    public Color GetColor(string name) => GetColor(PropertyId.Of(name));
    public Vector4 GetVector(int id) => Get(id);
    public Vector4 GetVector(string name) => GetVector(PropertyId.Of(name));
    public Texture? GetTexture(int id) => _values.GetTexture(id);
    public Texture? GetTexture(string name) => GetTexture(PropertyId.Of(name));

    public void SetFloat(int id, float value) => _values.SetFloat(id, value);
    public void SetFloat(string name, float value) => _values.SetFloat(name, value);
    public void SetColor(int id, Color value) => _values.SetColor(id, value);
    public void SetColor(string name, Color value) => _values.SetColor(name, value);
    public void SetVector(int id, Vector4 value) => _values.SetVector(id, value);
    public void SetVector(string name, Vector4 value) => _values.SetVector(name, value);
    public void SetTexture(int id, Texture? value) => _values.SetTexture(id, value);
    public void SetTexture(string name, Texture? value) => _values.SetTexture(name, value);

    /// <summary>A keyword is a float property with the value 1 while it is enabled.</summary>
    public void EnableKeyword(string keyword) => SetFloat(keyword, 1);
    public void DisableKeyword(string keyword) => SetFloat(keyword, 0);
    public bool IsKeywordEnabled(string keyword) => GetFloat(keyword) > 0;

    Vector4 Get(int id) =>
        _values.TryGet(id, out var value) ? value.Value : Shader.TryGet(id, out var property) ? property.Default : default;
}
