namespace Engine.Tests;

/// <summary>Digs into a small quarry in a real window by clicking. Set GALLERY to a folder to save the screenshots.</summary>
public sealed class QuarryTests : IDisposable
{
    const int Width = 800, Height = 600;

    readonly string folder = Environment.GetEnvironmentVariable("GALLERY") ?? Directory.CreateTempSubdirectory("quarry").FullName;

    public void Dispose()
    {
        if (Environment.GetEnvironmentVariable("GALLERY") is null) Directory.Delete(folder, recursive: true);
    }

    const string Soil =
        """{ "type": "Material", "shader": "Ground", "textures": { "_MainTex": "Soil" }, "floats": { "_IsDSpriteActive": 1 } }""";

    const string Cell = """
        { "blueprint": { "components": [{ "type": "MeshRenderer", "size": [6, 6], "materials": ["DiggableSoil"] }, "DestructibleRenderer", "GroundCollider", "QuarryCell"] } }
        """;

    const string Gem = """
        { "blueprint": { "scale": [0.7, 0.7, 1], "components": [{ "type": "SpriteRenderer", "sprite": "Ruby", "sortingOrder": 4 }, { "type": "CircleCollider", "radius": 0.22 }, "Body"] } }
        """;

    const string Quarry = """
        { "scene": [
            { "name": "Camera", "components": [{ "type": "Camera", "background": "#8fd3f0" }, "CameraRig", { "type": "Blaster", "blast": "Blast", "stamp": "BlastStamp0" }] },
            { "name": "View", "components": [{ "type": "RigCamera", "follow": "Unit", "offset": [0, 0.5, -16.5] }] },
            { "name": "Daylight", "components": [{ "type": "Daylight", "deepColor": "#6a6a98", "fadeFrom": 0, "fadeTo": 12 }] },

            { "name": "Hills", "position": [-16, 0, 2.5], "components": [{ "type": "SpriteRenderer", "sprite": "HillsFar", "mode": "Tiled", "size": [32, 2.4], "sortingOrder": -9, "isLit": false }] },
            { "name": "Hollow", "position": [-12, 0], "components": [{ "type": "SpriteRenderer", "sprite": "Soil", "color": "#5a3a36", "mode": "Tiled", "size": [24, 12], "sortingOrder": -5 }] },
            { "blueprint": "Cell", "position": [-9, -3] }, { "blueprint": "Cell", "position": [-3, -3] },
            { "blueprint": "Cell", "position": [3, -3] }, { "blueprint": "Cell", "position": [9, -3] },

            { "blueprint": "Gem", "position": [-0.5, 0.5] }, { "blueprint": "Gem", "position": [0.5, 0.5] },
            { "name": "Unit", "position": [0, 0.6], "components": [{ "type": "SpriteRenderer", "sprite": "Unit", "sortingOrder": 5 }, { "type": "CircleCollider", "radius": 0.22 }, { "type": "Body", "freezeRotation": true }],
              "children": [{ "name": "Lamp", "position": [0, 0, -5], "components": [{ "type": "Light", "color": "#ffd9a0" }] }] } ] }
        """;

    [Fact]
    public void A_click_blasts_the_ground_and_what_stood_on_it_rolls_into_the_hole()
    {
        VirtualScreen.Require();
        using var host = new WindowHost("Quarry", Width, Height, PlayScript.Parse($"""
            wait 1
            screenshot {folder}/quarry-1.png
            measure
            click 1792 1080
            wait 0.1
            measure
            screenshot {folder}/quarry-2.png
            wait 1.5
            click 1792 1080
            wait 0.3
            screenshot {folder}/quarry-3.png
            wait 2
            measure
            screenshot {folder}/quarry-4.png
            quit
            """));
        string[] kinds = ["art/", "shaders/", "layers/", "theme/Colors", "theme/Orders", "core/effects/Blast"];
        Content.Load([
            .. Directory.EnumerateFiles(Folders.Content, "*", SearchOption.AllDirectories)
                .Select(path => new ContentFile(Path.GetRelativePath(Folders.Content, path).Replace('\\', '/'), path))
                .Where(file => kinds.Any(kind => file.Path.StartsWith(kind, StringComparison.Ordinal))),
            ContentFile.FromText("DiggableSoil.json", Soil), ContentFile.FromText("Cell.json", Cell), ContentFile.FromText("Gem.json", Gem),
            ContentFile.FromText("Quarry.json", Quarry)], typeof(Blaster).Assembly);
        var heights = new List<float[]>();
        var shakes = new List<float>();
        PlayScript.AddCommand("measure", _ =>
        {
            heights.Add([.. Objects.FindAll<Body>().Select(body => body.Position.Y)]);
            shakes.Add(Vector3.Distance(Camera.Main!.transform.Position, Objects.FindFirst<RigCamera>()!.transform.Position));
        });
        _ = Scenes.Load("Quarry");
        host.Run();

        Assert.All(heights[0], height => Assert.True(height > 0));
        Assert.All(heights[2], height => Assert.True(height < -1));
        Assert.True(shakes[0] == 0 && shakes[1] > 0.05f && shakes[2] == 0, string.Join(" ", shakes));
    }
}

/// <summary>A piece of solid ground.</summary>
sealed class QuarryCell : Component
{
    protected internal override void WhenCreated() => GetComponent<DestructibleRenderer>()!.RebuildFast(0);
}

/// <summary>Blasts a hole wherever the player clicks.</summary>
sealed class Blaster : Component
{
    const float Radius = 1.3f;

    [Authored] SceneObject _blast = null!;
    [Authored] Texture _stamp = null!;

    Color32[]? shape;

    protected internal override void WhenTicked()
    {
        foreach (var touch in Touches.All)
            if (touch is { Phase: TouchPhase.Began, IsTaken: false })
            {
                var ray = GetComponent<Camera>()!.ScreenPointToRay(touch.Position);
                Blast(ray.At(-ray.Origin.Z / ray.Direction.Z));
            }
    }

    void Blast(Vector3 at)
    {
        shape ??= _stamp.Pixels.ToArray();
        List<PaintRequest> holes =
            [new(PaintRequest.StampMatrix(at.XY(), new(2 * Radius), 0), shape, new(_stamp.Width, _stamp.Height), Color.White)];
        foreach (var ground in Objects.FindAll<DestructibleRenderer>()) ground.CutMinRGB(holes);
        Objects.Clone(_blast, at with { Z = -0.1f }, Quaternion.Identity).transform.LocalScale = new(Radius);
        CameraImpulse.Raise(at, new(0, -0.6f, 0));
    }
}
