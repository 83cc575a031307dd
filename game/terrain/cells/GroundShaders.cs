namespace Blastrix;

/// <summary>
/// Has the shader programs of the ground compiled behind the first loading screen. They are the largest of the game, and the first blast,
/// the first explosion's light, the first hard rock and the first border between two strata each need new ones.
/// </summary>
public static class GroundShaders
{
    const string ShaderName = "Ground", HardPattern = "HardGrain";

    /// <summary>These need all programs of the first hours.</summary>
    static readonly string[] _kinds = ["TurfGround", "SoilGround", "SoilOverRockGround"];

    /// <summary>Returns null if there is nothing to compile.</summary>
    public static ShaderRehearsal? Prepare()
    {
        // If this was set later, drivers would compile the programs again for the new kind of texture.
        Material.Shared.SetTexture("_HardTex", Assets.Find<Sprite>(HardPattern)!.Texture);
        if (ShaderRehearsal.Begin(Shader.Find(ShaderName)!) is not { } rehearsal) return null;
        foreach (var kind in _kinds) Add(kind, null);
        var hard = new PropertySet();
        hard.SetFloat("_HardFrom", 1);
        Add("SoilGround", hard);
        return rehearsal;

        void Add(string kind, PropertySet? values)
        {
            var cell = Assets.Find<GroundKind>(kind)!.TerrainCell.DataSet!;
            rehearsal.Add(cell.StaticCellMaterial!, values);
            rehearsal.Add(cell.ActiveMaterial, values);
        }
    }
}
