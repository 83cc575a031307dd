using Blastrix.RenderFeatures;
using Engine;

namespace Blastrix.Tests;

public sealed class RenderFeatureTests : GameTest
{
    [Fact]
    public void Content_tells_the_two_material_passes_apart_and_reads_tags_and_keywords()
    {
        GameContent.Load(
            ContentFile.FromText("Veil.json",
                """{ "type": "RenderFeatures.MaterialRenderFeature", "Material": "RedEdges", "Enabled": true }"""),
            ContentFile.FromText("Outlines.json", """
                { "type": "RenderObjectsToTextureFeature", "LightMode": ["DepthOnly", "UniversalForward"], "GlobalShaderKeywords": [
                    { "Name": "_On", "BeforeRenderMode": "Enable" }, { "Name": "_Skipped", "BeforeRenderMode": "Enable", "Disabled": true }] }
                """));
        Assert.IsType<RenderFeatures.MaterialRenderFeature>(Assets.Find<RenderPass>("Veil"));
        Assert.IsType<Norvane.MaterialRenderFeature>(Assets.Find<RenderPass>("HitTint"));

        var settings = Assets.Find<RenderObjectsToTextureFeature>("Outlines")!.Settings;
        Assert.Equal(["UniversalForward", "DepthOnly"], settings.LightModeShaderTags);
        foreach (var keyword in settings.GlobalShaderKeywords) keyword.Apply(keyword.BeforeRenderMode);
        Assert.Equal((1, 0), (Material.Shared.GetFloat("_On"), Material.Shared.GetFloat("_Skipped")));
    }
}
