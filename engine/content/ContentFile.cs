using System.Text;

namespace Engine;

/// <summary>One file below the content folder, as loaders see it.</summary>
public sealed class ContentFile
{
    readonly string? fullPath;
    byte[]? bytes;

    /// <summary>A file on disk; its path is that below the content folder, with forward slashes.</summary>
    public ContentFile(string path, string fullPath)
    {
        Path = path;
        this.fullPath = fullPath;
    }

    /// <summary>A file that exists only in memory.</summary>
    public static ContentFile FromText(string path, string text) => new(path, "") { bytes = Encoding.UTF8.GetBytes(text) };

    /// <summary>The path below the content folder, such as "bombs/StickyBomb.json".</summary>
    public string Path { get; }

    /// <summary>The file's name without its last extension: the name of the asset that it holds.</summary>
    public string Name => System.IO.Path.GetFileNameWithoutExtension(Path);
    public string Extension => System.IO.Path.GetExtension(Path);
    public string Folder => System.IO.Path.GetDirectoryName(Path)?.Replace('\\', '/') ?? "";

    /// <summary>The place on disk; empty for a file in memory.</summary>
    public string FullPath => fullPath ?? "";

    public byte[] Bytes => bytes ??= File.ReadAllBytes(fullPath!);
    public string Text => Encoding.UTF8.GetString(Bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? Bytes.AsSpan(3) : Bytes);

    internal int LineAt(int offset) => 1 + Bytes.AsSpan(0, Math.Min(offset, Bytes.Length)).Count((byte)'\n');

    /// <summary>The error to throw for something wrong in this file.</summary>
    public ContentException Wrong(string message, int line = 1) => new(this, line, message);

    public override string ToString() => Path;
}

/// <summary>One thing that is wrong in a content file, with its place.</summary>
public sealed class ContentException(ContentFile file, int line, string message) : Exception($"{file.Path}({line}): {message}")
{
    public ContentFile File { get; } = file;
    public int Line { get; } = line;
}

/// <summary>All that is wrong in the content, one line each.</summary>
public sealed class BrokenContentException(IReadOnlyList<string> errors)
    : Exception($"The content has {errors.Count} {(errors.Count == 1 ? "error" : "errors")}:\n" + string.Join('\n', errors))
{
    public IReadOnlyList<string> Errors { get; } = errors;
}

/// <summary>
/// Reads files that are no plain content records, such as pictures, sounds or tables. The content loader finds every
/// class that implements this, makes one and hands it the files that it names.
/// </summary>
public interface IContentLoader
{
    /// <summary>An extension such as ".svg", or a folder below the content folder such as "sounds/". A folder wins.</summary>
    string Files { get; }

    /// <summary>
    /// The assets in the file, named after it unless they have a name. Throw <see cref="ContentFile.Wrong"/> where
    /// the file is broken. Files are read on several threads, so touch nothing shared.
    /// </summary>
    IEnumerable<DataAsset> Load(ContentFile file);
}
