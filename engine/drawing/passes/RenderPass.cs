namespace Engine;

/// <summary>
/// A step that works on a camera's picture while it is made: it may take a copy for shaders to see, change the whole
/// picture through a material, or draw some objects into a texture of their own.
/// </summary>
public abstract class RenderPass : DataAsset
{
    /// <summary>Comes after everything that the camera draws.</summary>
    public const int AtTheEnd = int.MaxValue;
    /// <summary>Comes before everything that the camera draws.</summary>
    public const int AtTheBeginning = int.MinValue;

    [Authored] bool _isActive = true;
    [Authored] int _beforeLayer = AtTheEnd;

    /// <summary>Whether the camera runs it at all.</summary>
    public bool IsActive { get => _isActive; set => _isActive = value; }

    /// <summary>It runs when all sorting layers below this one are drawn.</summary>
    public int BeforeLayer { get => _beforeLayer; set => _beforeLayer = value; }

    protected internal abstract void Run(RenderFrame frame);

    /// <summary>Called for each pass that ran, once the camera has drawn everything: the place to release named textures.</summary>
    protected internal virtual void CleanUp(RenderFrame frame) { }
}

/// <summary>The passes of a camera in their order.</summary>
public sealed class PassList : DataAsset
{
    [Authored] List<RenderPass> _passes = [];

    public List<RenderPass> Passes => _passes;

    /// <summary>The pass of exactly that name.</summary>
    public RenderPass? Find(string name) => _passes.Find(pass => pass.name == name);
    public T? Find<T>() where T : RenderPass => _passes.OfType<T>().FirstOrDefault();
}

/// <summary>How the world is drawn; the game exchanges it with the quality.</summary>
public sealed class DrawingSettings : DataAsset
{
    /// <summary>The share of the screen's pixels, along each side, in which the world is drawn; the UI always gets them all.</summary>
    public float RenderScale = 1;
}

/// <summary>A move from the settings' render scale towards a lower one: not at all at weight 0, all the way at 1.</summary>
public readonly record struct RenderScaleDeparture(float Target, float Weight)
{
    public float From(float baseScale) => float.Lerp(baseScale, Math.Min(Target, baseScale), Weight);
}

/// <summary>Softens the whole picture.</summary>
public sealed class BlurPass : RenderPass
{
    static readonly Shader shader = new("Blur", """
        uniform vec4 _Step;
        vec4 shade()
        {
            vec2 far = _Step.xy * 3.2307692, near = _Step.xy * 1.3846154;
            return texture(_MainTex, uv) * 0.2270270
                + (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.3162162
                + (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0702703;
        }
        """);

    readonly Material material = new(shader, "Blur");

    /// <summary>The width of the blur as a share of the picture's height.</summary>
    public float Width = 0.01f;

    protected internal override void Run(RenderFrame frame)
    {
        // At half the size twice as soft for a quarter of the work.
        var (width, height) = (Math.Max(1, frame.Picture.Width / 2), Math.Max(1, frame.Picture.Height / 2));
        RenderTexture a = frame.Borrow(width, height), b = frame.Borrow(width, height);
        frame.Copy(frame.Picture, a);
        for (var round = 1; round <= 3; round++)
        {
            var step = Width * round / 9;
            material.SetVector("_Step", new(step * height / width, 0, 0, 0));
            frame.Copy(a, b, material);
            material.SetVector("_Step", new(0, step, 0, 0));
            frame.Copy(b, a, material);
        }
        frame.Copy(a, frame.Picture);
    }
}
