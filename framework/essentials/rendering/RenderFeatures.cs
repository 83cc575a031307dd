namespace Norvane;

/// <summary>Keeps a smaller copy of the picture so far, which all shaders drawn after it can see by its name: glass, water, heat.</summary>
public sealed class GrabPassRenderFeature : RenderPass
{
    public class Settings
    {
        public string GlobalGrabTextureName = "_GrabPass";
        /// <summary>By how much width and height are divided.</summary>
        public int DownSample = 2;
        public Material? BlitMaterial;
    }

    [Authored, Inlined] Settings _settings = new();

    public GrabPassRenderFeature() => BeforeLayer = AtTheBeginning;

    protected override void Run(RenderFrame frame)
    {
        var copy = frame.Borrow(Math.Max(1, frame.Picture.Width / _settings.DownSample), Math.Max(1, frame.Picture.Height / _settings.DownSample));
        frame.Copy(frame.Picture, copy, _settings.BlitMaterial);
        frame.Publish(_settings.GlobalGrabTextureName, copy);
    }
}

/// <summary>Passes the whole picture through a material: a tint, a wave. The settings switch it from one frame to the next.</summary>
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
