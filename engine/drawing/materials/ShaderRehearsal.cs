using System.Text;

namespace Engine;

/// <summary>
/// Makes the driver compile the programs of some shaders behind a loading screen. Otherwise, it compiles each one when it is first drawn,
/// which stops the game for a tenth of a second or longer in software. Drivers keep the result on disk, so this is only done once per
/// computer.
/// </summary>
public sealed class ShaderRehearsal
{
    /// <summary>A number of lamps for each variant of the lit programs, starting with the most frequent variant.</summary>
    static readonly int[] _lampCounts = [1, Shader.FewLamps, Shader.FewLamps + 1];
    static readonly View _nowhere = new(Matrix4x4.Identity);

    readonly Shader[] _shaders;
    readonly Queue<(Material Material, Texture? Texture, PropertySet? Values, int Lamps)> _waiting = [];
    readonly HashSet<(ShaderProgram Program, Blend Blend)> _compiled = [];

    ShaderRehearsal(Shader[] shaders) => _shaders = shaders;

    /// <summary>The path of a file that is written when the work is done.</summary>
    internal static string NoteFor(params Shader[] shaders) => Path.Combine(Folders.Cache, $"{shaders[0].name}.rehearsed");
    static string Identity(Shader[] shaders) =>
        $"{GraphicsFacts.Driver} {Checksum.Of(Encoding.UTF8.GetBytes(string.Concat(shaders.Select(shader => shader.Source)))):x}";

    /// <summary>Returns null if there is nothing to do: without a window, in a play script, or if this driver has done it before.</summary>
    public static ShaderRehearsal? Begin(params Shader[] shaders)
    {
        if (!Gpu.IsOpen || Drawing.OnlyForScreenshots) return null;
        try { return File.Exists(NoteFor(shaders)) && File.ReadAllText(NoteFor(shaders)) == Identity(shaders) ? null : new(shaders); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return null; }
    }

    /// <summary>Adds the programs with which a lit surface of this material is drawn.</summary>
    /// <param name="values">The values of its renderer.</param>
    /// <param name="texture">The texture of its renderer.</param>
    public void Add(Material material, PropertySet? values = null, Texture? texture = null)
    {
        foreach (var lamps in _lampCounts) _waiting.Enqueue((material, texture, values, lamps));
    }

    /// <summary>Adds the program with which a surface of this material is drawn that no light affects.</summary>
    public void AddUnlit(Material material, Texture? texture = null) => _waiting.Enqueue((material, texture, null, 0));

    /// <summary>Compiles the next program that is still missing. Returns false when all are done.</summary>
    public bool CompileNext()
    {
        while (_waiting.TryDequeue(out var next))
        {
            var (material, texture, values, lamps) = next;
            var program = material.Shader.ProgramFor(material, values, lamps, _nowhere);
            if (!_compiled.Add((program, material.Blend))) continue;

            // Drivers compile separate code for each kind of texture, so the real ones must be loaded.
            PicturePreloader.WaitsForAll = true;
            Gpu.Enter(0, Screen.Area);
            program.Begin(_nowhere);
            Gpu.SetBlend(material.Blend);
            program.Apply(material, texture, values);
            Gpu.SetClip(new Rect(0, 0, 0, 0));
            Gpu.DrawWhole();
            Gpu.SetClip(null);
            PicturePreloader.WaitsForAll = false;
            return true;
        }
        try
        {
            Directory.CreateDirectory(Folders.Cache);
            File.WriteAllText(NoteFor(_shaders), Identity(_shaders));
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { } // it is repeated at the next start
        return false;
    }
}
