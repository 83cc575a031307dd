namespace Norvane;

/// <summary>
/// Copies the current image at a lower resolution to a named texture, which all following shaders can read, for glass, water or heat.
/// </summary>
public sealed class GrabPassRenderFeature : RenderPass
{
    public class Settings
    {
        public string GlobalGrabTextureName = "_GrabPass";
        /// <summary>Divides the width and height.</summary>
        public int DownSample = 2;
        public Material? BlitMaterial;
    }

    [Authored, Inlined] Settings _settings = new();

    public GrabPassRenderFeature() => BeforeLayer = AtTheBeginning;

    protected override void Run(RenderFrame frame)
    {
        var copy = frame.Borrow(Math.Max(1, frame.Picture.Width / _settings.DownSample),
            Math.Max(1, frame.Picture.Height / _settings.DownSample));
        frame.Copy(frame.Picture, copy, _settings.BlitMaterial);
        frame.Publish(_settings.GlobalGrabTextureName, copy);
    }
}

/// <summary>Applies a material to the whole image, for a tint or a wave. The settings can enable and disable it each frame.</summary>
public sealed class MaterialRenderFeature : RenderPass
{
    public class Settings
    {
        public Material? Material;
        public bool Enabled;
    }

    [Authored, Inlined] Settings _settings = new();

    public Settings CurrentSettings => _settings;

    protected override void Run(RenderFrame frame)
    {
        if (_settings.Enabled) frame.Apply(_settings.Material!);
    }
}
