using System.Collections.Concurrent;

namespace Engine;

/// <summary>
/// Makes a sprite and a texture of every drawing, both under the name of its file. They know their size at once and get
/// their pixels when these are first needed.
/// </summary>
sealed class Pictures : IContentLoader
{
    /// <summary>Sharp at a view 12 units high on a screen of 1440 lines.</summary>
    const float PixelsPerUnit = 120;

    static readonly ConcurrentDictionary<string, VectorArt> folders = new();
    static readonly Lock gate = new();
    static Task reading = Task.CompletedTask;

    static string Cache => Path.Combine(Folders.Persistent, "pictures");

    // At the very first start everything is drawn while loading, on all cores, rather than one by one during play.
    readonly bool drawsAll = Gpu.IsOpen && !Directory.Exists(Cache);

    public string Files => ".svg";

    public IEnumerable<DataAsset> Load(ContentFile file)
    {
        if (!file.Path.StartsWith("art/", StringComparison.Ordinal) || file.FullPath == "") throw file.Wrong("Drawings lie on disk, below art.");
        var art = folders.GetOrAdd(file.FullPath[..^(file.Path.Length - "art".Length)],
            static folder => new(folder, Cache, report => Log.Warning(report)));

        var frame = art.Frame(file.Name);
        int width = Pixels(frame.Size.X), height = Pixels(frame.Size.Y);
        if (drawsAll) art.Rasterise(file.Name, width, height);

        // What makes up the ground joins itself on all sides, and goes on beyond its edges.
        var texture = Texture.FromPicture(file.Name, width, height, repeats: file.Folder == "art/ground", () => art.Rasterise(file.Name, width, height));
        if (Gpu.IsOpen) ReadAhead(texture);
        return [texture, new Sprite(texture, new(0, 0, width, height), frame.Pivot, PixelsPerUnit, new(MathF.Round(frame.Border * PixelsPerUnit)))];

        static int Pixels(float length) => (int)Math.Max(1, MathF.Round(length * PixelsPerUnit));
    }

    /// <summary>Reads pictures beside the game, one after another, or the frame that first shows one would wait for the disk.</summary>
    static void ReadAhead(Texture texture)
    {
        lock (gate) reading = reading.ContinueWith(_ => texture.Prepare(), TaskScheduler.Default);
    }
}
