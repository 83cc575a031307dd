namespace Blastrix;

/// <summary>What the scripted player remembers when the game is restarted.</summary>
public sealed class PlayerMemory
{
    readonly Dictionary<string, MineMemory> mines = [];

    /// <summary>Of a map that was dug before this player took over, it knows the record depth.</summary>
    public MineMemory Of(ItemKeyProvider map) =>
        mines.TryGetValue(map.name, out var mine) ? mine : mines[map.name] = new() { Deepest = MissionStats.DepthIn(map) };

    public void Write(string path)
    {
        using var file = new BinaryWriter(File.Create(path));
        file.Write(mines.Count);
        foreach (var (map, mine) in mines)
        {
            file.Write(map);
            mine.Write(file);
        }
    }

    public void Read(string path)
    {
        using var file = new BinaryReader(File.OpenRead(path));
        for (var left = file.ReadInt32(); left > 0; left--) mines[file.ReadString()] = MineMemory.Read(file);
    }
}
