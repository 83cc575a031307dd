namespace Engine;

/// <summary>What a pass can do with the picture that a camera is making.</summary>
public sealed class RenderFrame
{
    static readonly Material copy = new(new Shader("Copy", "#define RAW\nvec4 shade() { return texture(_MainTex, uv); }"), "Copy");

    readonly DrawList list = new();
    readonly Batcher batcher = new();
    readonly List<RenderTexture> borrowed = [];

    internal RenderFrame() { }

    public Camera Camera { get; private set; } = null!;
    /// <summary>The picture so far; read and drawn into.</summary>
    public RenderTexture Picture { get; private set; } = null!;

    internal void Begin(Camera camera, RenderTexture picture) => (Camera, Picture) = (camera, picture);

    /// <summary>A texture for the length of this frame, with what it last held.</summary>
    public RenderTexture Borrow(int width, int height)
    {
        var texture = RenderTextures.Take(width, height);
        borrowed.Add(texture);
        return texture;
    }

    /// <summary>Fills a texture with another, through a material if one is given.</summary>
    public void Copy(Texture from, RenderTexture to, Material? through = null)
    {
        Gpu.Enter(to.Frame, new(0, 0, to.Width, to.Height));
        Fill(from, through ?? copy);
    }

    /// <summary>Passes the whole picture through a material.</summary>
    public void Apply(Material material)
    {
        var before = Borrow(Picture.Width, Picture.Height);
        Copy(Picture, before);
        Copy(before, Picture, material);
    }

    /// <summary>Makes a texture known to all shaders by name.</summary>
    public void Publish(string name, Texture? texture) => Material.Shared.SetTexture(name, texture);

    /// <summary>Draws what the camera sees of some layers and material queues into a cleared texture, if wanted in one material.</summary>
    public void DrawObjects(RenderTexture into, LayerMask layers, int queueFrom = 0, int queueTo = int.MaxValue, Material? inMaterial = null)
    {
        Gpu.Enter(into.Frame, new(0, 0, into.Width, into.Height));
        Gpu.Clear(Color.Clear);
        list.Choose(Camera, layers, queueFrom, queueTo);
        list.Draw(Camera, batcher);
        batcher.Draw(Camera.View, inMaterial);
    }

    /// <summary>Brings a finished picture to the window; one that does not cover it lets what is there shine through.</summary>
    internal static void CopyToScreen(RenderTexture from, bool covers)
    {
        Gpu.Enter(0, Screen.Area);
        Fill(from, copy, covers ? Blend.Replace : Blend.Normal);
    }

    /// <summary>Covers the target with a material, which shows the texture if one is given.</summary>
    internal static void Fill(Texture? from, Material through, Blend blend = Blend.Replace)
    {
        var view = new View(Matrix4x4.Identity);
        var program = through.Shader.ProgramFor(through, null, isLit: false, view);
        program.Begin(view);
        Gpu.SetBlend(blend);
        program.Apply(through, from, null);
        Gpu.DrawWhole();
    }

    internal void End()
    {
        foreach (var texture in borrowed) RenderTextures.GiveBack(texture);
        borrowed.Clear();
    }
}

/// <summary>Render textures that nobody holds, kept for the next who needs one of that size.</summary>
static class RenderTextures
{
    const int FramesKept = 60;

    static readonly List<(RenderTexture Texture, int Frame)> free = [];

    static RenderTextures() => Statics.OnReset(free.Clear);

    public static RenderTexture Take(int width, int height)
    {
        var place = free.FindLastIndex(one => one.Texture.Width == width && one.Texture.Height == height);
        if (place < 0) return new RenderTexture(width, height, "Borrowed");
        var texture = free[place].Texture;
        free.RemoveAt(place);
        return texture;
    }

    public static void GiveBack(RenderTexture texture) => free.Add((texture, Clock.Frame));

    /// <summary>Lets go of those that have not been used for a while, as after a change of the window's size.</summary>
    public static void Tidy()
    {
        while (free.Count > 0 && free[0].Frame < Clock.Frame - FramesKept)
        {
            Objects.DestroyNow(free[0].Texture);
            free.RemoveAt(0);
        }
    }
}
