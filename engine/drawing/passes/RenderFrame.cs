namespace Engine;

/// <summary>What a pass can do with the picture that a camera is making.</summary>
public sealed class RenderFrame
{
    static readonly Material copy = new(new Shader("Copy", "#define RAW\nvec4 shade() { return texture(_MainTex, uv); }"), "Copy");

    readonly DrawList list = new();
    readonly Batcher batcher = new();
    readonly List<RenderTexture> borrowed = [];
    readonly Dictionary<string, RenderTexture> named = [];

    internal RenderFrame() { }

    public Camera Camera { get; private set; } = null!;
    /// <summary>The picture so far; read and drawn into.</summary>
    public RenderTexture Picture { get; private set; } = null!;

    internal void Begin(Camera camera, RenderTexture picture) => (Camera, Picture) = (camera, picture);

    /// <summary>A texture for the length of this frame, with what it last held.</summary>
    public RenderTexture Borrow(int width, int height, bool isPixelated = false)
    {
        var texture = RenderTextures.Take(width, height, isPixelated);
        borrowed.Add(texture);
        return texture;
    }

    /// <summary>
    /// Returns the texture of that name, allocating it if there is none of this size and filter. It lives until some pass releases it.
    /// Shaders see it only once it is published.
    /// </summary>
    public RenderTexture Allocate(string name, int width, int height, bool isPixelated = false)
    {
        if (Find(name) is { } known && RenderTextures.Fits(known, width, height, isPixelated)) return known;
        Release(name);
        return named[name] = RenderTextures.Take(width, height, isPixelated);
    }

    /// <summary>Returns the texture that a pass has allocated under that name, or null.</summary>
    public RenderTexture? Find(string name) => named.GetValueOrDefault(name);

    /// <summary>Returns a named texture to the pool and withdraws it from the shaders. An unknown name is ignored.</summary>
    public void Release(string name)
    {
        if (!named.Remove(name, out var texture)) return;
        if (Material.Shared.GetTexture(name) == texture) Material.Shared.Remove(PropertyId.Of(name));
        RenderTextures.GiveBack(texture);
    }

    /// <summary>Makes a texture transparent and draws into it from here on.</summary>
    public void Clear(RenderTexture texture)
    {
        Gpu.Enter(texture.Frame, new(0, 0, texture.Width, texture.Height));
        Gpu.Clear(Color.Clear);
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

    /// <summary>Draws the objects in view that pass the filter into a cleared texture, if wanted in one material.</summary>
    public void DrawObjects(RenderTexture into, in DrawFilter filter, Material? inMaterial = null)
    {
        Clear(into);
        list.Choose(Camera, filter);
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

    internal void ForgetNamed() => named.Clear();

    internal void End()
    {
        foreach (var texture in borrowed) RenderTextures.GiveBack(texture);
        borrowed.Clear();
        Camera = null!; // it would keep its whole scene in memory
    }
}

/// <summary>Render textures that nobody holds, kept for the next who needs one of that size.</summary>
static class RenderTextures
{
    const int FramesKept = 60;

    static readonly List<(RenderTexture Texture, int Frame)> free = [];

    static RenderTextures() => Statics.OnReset(free.Clear);

    public static RenderTexture Take(int width, int height, bool isPixelated = false)
    {
        var place = free.Count - 1;
        while (place >= 0 && !Fits(free[place].Texture, width, height, isPixelated)) place--;
        if (place < 0) return new RenderTexture(width, height, "Borrowed", isPixelated);
        var texture = free[place].Texture;
        free.RemoveAt(place);
        return texture;
    }

    public static bool Fits(RenderTexture texture, int width, int height, bool isPixelated) =>
        texture.Width == width && texture.Height == height && texture.Filter == TextureFilter.Pixels == isPixelated;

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
