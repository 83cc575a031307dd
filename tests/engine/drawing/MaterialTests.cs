namespace Engine.Tests;

public sealed class MaterialTests : IDisposable
{
    readonly HeadlessHost host = new();
    readonly Material rock =
        new(new Shader("Rock", "uniform float _Heat; uniform float _WET; uniform sampler2D _Cracks; vec4 shade() { return tint * _Heat; }"),
            "Rock");
    readonly SpriteRenderer here = new SceneObject().AddComponent<SpriteRenderer>(),
        there = new SceneObject().AddComponent<SpriteRenderer>();

    public MaterialTests() => here.SharedMaterial = there.SharedMaterial = rock;

    public void Dispose() => host.Dispose();

    [Fact]
    public void A_shared_material_changes_for_all_and_an_own_copy_for_one()
    {
        rock.SetFloat("_Heat", 1);
        Assert.Equal(1, there.SharedMaterial!.GetFloat("_Heat"));

        here.Material.SetFloat("_Heat", 5);
        rock.SetFloat("_Heat", 2);
        Assert.Equal((5, 2), (here.Material.GetFloat("_Heat"), there.SharedMaterial.GetFloat("_Heat")));

        here.SharedMaterial = rock;
        Assert.Same(rock, here.SharedMaterial);
        Assert.Equal(2, here.Material.GetFloat("_Heat"));
    }

    [Fact]
    public void A_renderers_own_values_are_read_changed_and_written_back_whole()
    {
        var values = new PropertySet();
        values.SetFloat("_Heat", 3);
        here.SetProperties(values);
        values.Clear();
        here.GetProperties(values);
        values.SetColor("_Color", new(1, 0, 0));
        here.SetProperties(values);
        values.Clear();
        here.GetProperties(values);
        Assert.Equal((3, new Color(1, 0, 0), false), (values.GetFloat("_Heat"), values.GetColor("_Color"), there.HasProperties));
        here.SetProperties(null);
        Assert.False(here.HasProperties);
    }

    [Theory]
    [InlineData("_Heat", true)]
    [InlineData("_Cracks", true)]
    [InlineData("_BaseMap", true)]   // another name of the main texture
    [InlineData("_Cold", false)]
    public void A_material_knows_what_its_shader_takes(string name, bool isThere) => Assert.Equal(isThere, rock.HasProperty(name));

    [Fact]
    public void Keywords_are_switched_for_one_material()
    {
        var other = Objects.Clone(rock);
        rock.EnableKeyword("_WET");
        Assert.Equal((true, false), (rock.IsKeywordEnabled("_WET"), other.IsKeywordEnabled("_WET")));
        rock.DisableKeyword("_WET");
        Assert.False(rock.IsKeywordEnabled("_WET"));
    }
}
