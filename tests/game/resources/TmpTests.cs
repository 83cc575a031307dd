/*
 * Writes statistics about the first map's ore to a text file, with the count of each placement,
 * the ore per 21 units of depth and the number of overlapping pieces; it asserts nothing.
 */
using Engine;
using System.Numerics;
namespace Blastrix.Tests;
public class TmpTests
{
    [Fact]
    public void Count()
    {
        using var game = new HeadlessHost();
        GameContent.Load();
        var manifest = Assets.Find<SceneObject>("FirstMapOre")!.GetComponent<MNF_TerrainSpawnedResourcePlacementMinesCombined>()!;
        var text = "";
        var all = new List<(string, Vector2)>();
        foreach (var p in manifest.ResourcePlacementDataset.ActiveResourcePlacements)
        {
            text += $"{p.ID} {p.KeyPlacement.name} {p.Count}\n";
            all.AddRange(p.CalculatePositions().Select(x => (p.KeyPlacement.name, x)));
        }
        for (var d = 0; d < 252; d += 21)
            text += $"{d,4}: " + string.Join("  ", new[] { "Copper", "Silver", "Gold", "Ruby" }.Select(k => $"{k} {all.Count(a => a.Item1 == k && -a.Item2.Y >= d && -a.Item2.Y < d + 21),4}")) + "\n";
        // Pieces are compared by name and position, so two identical ones do not count as
        // overlapping.
        text += all.Count + " overlapping " + all.Count(a => all.Any(b => b != a && Vector2.Distance(a.Item2, b.Item2) < 0.45f));
        File.WriteAllText("/tmp/ore.txt", text);
    }
}
