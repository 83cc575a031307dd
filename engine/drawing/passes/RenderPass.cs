namespace Engine;

/// <summary>
/// Base class for steps that change a camera's picture while it is drawn. A pass can copy the picture for shaders, apply a material to all
/// of it, or draw some objects to a separate texture.
/// </summary>
public abstract class RenderPass : DataAsset
{
    /// <summary>Runs after everything that the camera draws.</summary>
    public const int AtTheEnd = int.MaxValue;
    /// <summary>Runs before everything that the camera draws.</summary>
    public const int AtTheBeginning = int.MinValue;

    [Authored] bool _isActive = true;
    [Authored] int _beforeLayer = AtTheEnd;

    /// <summary>Whether the camera runs this pass.</summary>
    public bool IsActive { get => _isActive; set => _isActive = value; }

    /// <summary>The pass runs when all sorting layers below this one have been drawn.</summary>
    public int BeforeLayer { get => _beforeLayer; set => _beforeLayer = value; }

    protected internal abstract void Run(RenderFrame frame);

    /// <summary>Called after the camera has drawn everything, for each pass that ran. Release named textures here.</summary>
    protected internal virtual void CleanUp(RenderFrame frame) { }
}

/// <summary>The passes of a camera, in order.</summary>
public sealed class PassList : DataAsset
{
    [Authored] List<RenderPass> _passes = [];

    public List<RenderPass> Passes => _passes;

    /// <summary>Returns the pass with exactly that name, or null.</summary>
    public RenderPass? Find(string name) => _passes.Find(pass => pass.name == name);
    public T? Find<T>() where T : RenderPass => _passes.OfType<T>().FirstOrDefault();
}

/// <summary>The settings for drawing the world. The game replaces them when the quality changes.</summary>
public sealed class DrawingSettings : DataAsset
{
    /// <summary>
    /// The resolution at which the world is drawn, as a share of the screen's width and height. The UI always uses the full resolution.
    /// </summary>
    public float RenderScale = 1;
}

/// <summary>A temporary change from the settings' render scale to a lower one: no change at weight 0, the full change at 1.</summary>
public readonly record struct RenderScaleDeparture(float Target, float Weight)
{
    public float From(float baseScale) => float.Lerp(baseScale, Math.Min(Target, baseScale), Weight);
}

/// <summary>Blurs the whole picture.</summary>
public sealed class BlurPass : RenderPass
{
    static readonly Shader _shader = new("Blur", """
        uniform vec4 _Step;
        vec4 shade()
        {
            vec2 far = _Step.xy * 3.2307692, near = _Step.xy * 1.3846154;
            return texture(_MainTex, uv) * 0.2270270
                + (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.3162162
                + (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0702703;
        }
        """);

    readonly Material _material = new(_shader, "Blur");

    /// <summary>The width of the blur as a share of the picture's height.</summary>
    public float Width = 0.01f;

    protected internal override void Run(RenderFrame frame)
    {
        // At half the size, the blur is twice as wide at a quarter of the cost.
        var (width, height) = (Math.Max(1, frame.Picture.Width / 2), Math.Max(1, frame.Picture.Height / 2));
        RenderTexture a = frame.Borrow(width, height), b = frame.Borrow(width, height);
        frame.Copy(frame.Picture, a);
        for (var round = 1; round <= 3; round++)
        {
            var step = Width * round / 9;
            _material.SetVector("_Step", new(step * height / width, 0, 0, 0));
            frame.Copy(a, b, _material);
            _material.SetVector("_Step", new(0, step, 0, 0));
            frame.Copy(b, a, _material);
        }
        frame.Copy(a, frame.Picture);
    }
}
