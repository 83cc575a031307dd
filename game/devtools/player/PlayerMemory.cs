namespace Blastrix;

/// <summary>What the scripted player remembers across restarts of the game.</summary>
public sealed class PlayerMemory
{
    /// <summary>The pieces of ore that it expects from a new bomb. One bad throw then has less weight.</summary>
    const float HighHopes = 25;

    readonly Dictionary<string, MineMemory> _mines = [];

    /// <summary>What it has tried, with the result: for a bomb, the pieces of ore per throw.</summary>
    public Dictionary<string, float> Tried { get; } = [];

    /// <summary>On a map that was dug before, the new player knows the record depth.</summary>
    public MineMemory Of(ItemKeyProvider map) =>
        _mines.TryGetValue(map.name, out var mine) ? mine : _mines[map.name] = new() { Deepest = MissionStats.DepthIn(map) };

    /// <summary>A bomb that it has never thrown has the highest value.</summary>
    public float WorthOf(ItemKeyProvider bomb) => Tried.GetValueOrDefault(bomb.name, float.MaxValue);

    public void NoteThrow(ItemKeyProvider bomb, int pieces) =>
        Tried[bomb.name] = float.Lerp(Tried.GetValueOrDefault(bomb.name, HighHopes), pieces, 0.3f);

    public void Write(string path)
    {
        using var file = new BinaryWriter(File.Create(path));
        file.Write(_mines.Count);
        foreach (var (map, mine) in _mines)
        {
            file.Write(map);
            mine.Write(file);
        }
        file.Write(Tried.Count);
        foreach (var (name, score) in Tried)
        {
            file.Write(name);
            file.Write(score);
        }
    }

    public void Read(string path)
    {
        using var file = new BinaryReader(File.OpenRead(path));
        for (var left = file.ReadInt32(); left > 0; left--) _mines[file.ReadString()] = MineMemory.Read(file);
        for (var left = file.ReadInt32(); left > 0; left--) Tried[file.ReadString()] = file.ReadSingle();
    }
}
