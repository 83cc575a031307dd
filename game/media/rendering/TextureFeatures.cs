namespace Blastrix.RenderFeatures;

/// <summary>Draws selected objects into a named texture that all shaders can read.</summary>
public sealed class RenderObjectsToTextureFeature : RenderPass
{
    public class PassSettings : ObjectPassSettings
    {
        /// <summary>Divides the texture's width and height.</summary>
        public int DownSample = 1;
    }

    [Inlined] public PassSettings Settings = new();

    public RenderObjectsToTextureFeature() => BeforeLayer = AtTheBeginning;

    protected override void Run(RenderFrame frame)
    {
        Settings.DownSample = Math.Max(1, Settings.DownSample);
        frame.Publish(Settings.TextureName, Settings.Draw(frame, Settings.DownSample, isPixelated: false));
    }
}

/// <summary>Draws selected objects into a named, unfiltered texture of full size. Later passes can use it, but shaders cannot.</summary>
[Toolkit]
public sealed class Water2DRenderFeature : RenderPass
{
    [Inlined] public ObjectPassSettings Settings = new();

    public Water2DRenderFeature() => BeforeLayer = AtTheBeginning;

    protected override void Run(RenderFrame frame) => Settings.Draw(frame, downSample: 1, isPixelated: true);
}

/// <summary>
/// Turns the fluids' pre-pass into an outline texture, which shaders can read for the rest of the camera's frame. List it after the pass
/// that draws <see cref="PrePassName"/>.
/// </summary>
public sealed class FluidOutlineFeature : RenderPass
{
    public const string PrePassName = "_FluidAlphaPrePass";

    public class PassSettings
    {
        /// <summary>Gets the pre-pass as its main texture. If null, the outline stays transparent.</summary>
        public Material? Material;
        public string TextureName = "_MyTexture";
    }

    [Inlined] public PassSettings Settings = new();

    public FluidOutlineFeature() => BeforeLayer = AtTheBeginning;

    protected override void Run(RenderFrame frame)
    {
        var outline = frame.Allocate(Settings.TextureName, frame.Picture.Width, frame.Picture.Height);
        if (Settings.Material is not null && frame.Find(PrePassName) is { } prePass) frame.Copy(prePass, outline, Settings.Material);
        else frame.Clear(outline);
        frame.Publish(Settings.TextureName, outline);
    }

    protected override void CleanUp(RenderFrame frame)
    {
        frame.Release(Settings.TextureName);
        frame.Release(PrePassName);
    }
}
