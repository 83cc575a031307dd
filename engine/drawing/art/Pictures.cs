namespace Engine;

/// <summary>
/// The drawings below <c>art</c> as sprites and textures: each is known by its file's name at once, and gets its pixels
/// when they are first needed.
/// </summary>
public static class Pictures
{
    /// <summary>Sharp at a view 12 units high on a screen of 1440 lines.</summary>
    public const float PixelsPerUnit = 120;

    /// <summary>Makes all drawings of a folder known to <see cref="Assets"/>.</summary>
    public static void Load(string artFolder)
    {
        var art = Open(artFolder);
        foreach (var path in Directory.EnumerateFiles(artFolder, "*.svg", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var folder = Path.GetRelativePath(artFolder, Path.GetDirectoryName(path)!).Replace('\\', '/');
            var sprite = Make(art, Path.GetFileNameWithoutExtension(path), folder);
            Assets.Add(sprite, "art/" + folder);
            Assets.Add(sprite.Texture, "art/" + folder);
        }
    }

    static VectorArt Open(string artFolder) => new(artFolder, Path.Combine(Folders.Persistent, "pictures"), report => Log.Warning(report));

    /// <summary>Drawings of the ground join themselves on all sides, and their textures go on beyond the edges.</summary>
    static Sprite Make(VectorArt art, string name, string folder)
    {
        var frame = art.Frame(name);
        int width = Pixels(frame.Size.X), height = Pixels(frame.Size.Y);
        var texture = Texture.FromPicture(name, width, height, repeats: folder == "ground", () => art.Rasterise(name, width, height));
        return new Sprite(texture, new(0, 0, width, height), frame.Pivot, PixelsPerUnit, new(MathF.Round(frame.Border * PixelsPerUnit)));

        static int Pixels(float length) => (int)Math.Max(1, MathF.Round(length * PixelsPerUnit));
    }
}
