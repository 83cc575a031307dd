namespace Blastrix.RenderFeatures;

/// <summary>
/// Applies a material to the camera's image. Unlike the framework's pass of the same name, it keeps the material that it was created with.
/// Content calls it "RenderFeatures.MaterialRenderFeature".
/// </summary>
public sealed class MaterialRenderFeature : RenderPass
{
    public class Settings
    {
        public Material? Material;
        /// <summary>Read in every frame.</summary>
        public bool Enabled;
    }

    [Authored, Inlined] Settings _settings = new();
    Material? _material;

    public Settings CurrentSettings => _settings;

    protected override void WhenCreated() => _material = _settings.Material;

    protected override void Run(RenderFrame frame)
    {
        if (_settings.Enabled && _material is not null) frame.Apply(_material);
    }
}
