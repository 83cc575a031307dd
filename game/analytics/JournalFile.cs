using System.Buffers;

namespace Blastrix;

/// <summary>
/// Appends lines to a file in the background. When the file is full, it replaces the older one, so the two together never exceed the limit.
/// </summary>
public sealed class JournalFile(string path, long limit)
{
    readonly string _olderPath = path + ".old";
    ArrayBufferWriter<byte> _lines = new(), _onTheirWay = new();
    Task? _writing;

    /// <summary>The lines of this frame, as UTF-8.</summary>
    public IBufferWriter<byte> Lines => _lines;

    /// <summary>Call it once per frame. Starts writing without waiting for the result.</summary>
    public void Tick()
    {
        if (_writing is { IsCompleted: false }) return;
        FinishWriting();
        if (_lines.WrittenCount == 0) return;
        (_lines, _onTheirWay) = (_onTheirWay, _lines);
        _writing = Task.Run(Write);
    }

    /// <summary>Waits until all lines are on the disk.</summary>
    public void Flush()
    {
        FinishWriting();
        Tick();
        FinishWriting();
    }

    public void Delete()
    {
        FinishWriting();
        _lines.ResetWrittenCount();
        try
        {
            File.Delete(path);
            File.Delete(_olderPath);
        }
        catch (DirectoryNotFoundException) { }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            Log.Error($"The journal {path} cannot be deleted, and the next start tries it again: {error.Message}");
        }
    }

    /// <summary>Returns the paths of the older and the current file, if they exist.</summary>
    public IEnumerable<string> Files => new[] { _olderPath, path }.Where(File.Exists);

    /// <summary>
    /// Unlike <see cref="File.ReadLines(string)"/>, does not lock the file on Windows, where lines written meanwhile would be lost.
    /// </summary>
    public static IEnumerable<string> ReadLines(string path)
    {
        using var reader = new StreamReader(new FileStream(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete));
        while (reader.ReadLine() is { } line) yield return line;
    }

    void Write()
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        if (new FileInfo(path) is { Exists: true } file && file.Length + _onTheirWay.WrittenCount > limit / 2)
            File.Move(path, _olderPath, overwrite: true);
        using var stream = new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.ReadWrite);
        EndBrokenLine(stream);
        stream.Write(_onTheirWay.WrittenSpan);
    }

    /// <summary>Moves to the end of the file. If the program was killed while it was writing, the last line is not complete.</summary>
    static void EndBrokenLine(FileStream stream)
    {
        if (stream.Length == 0) return;
        stream.Seek(-1, SeekOrigin.End);
        if (stream.ReadByte() != '\n') stream.WriteByte((byte)'\n');
    }

    void FinishWriting()
    {
        if (_writing is null) return;
        try
        {
            _writing.Wait();
        }
        catch (AggregateException error)
        {
            Log.Warning($"Some lines of the journal are lost, because {path} cannot be written: {error.Flatten().InnerException!.Message}");
        }
        _onTheirWay.ResetWrittenCount();
        _writing = null;
    }
}
