namespace Blastrix;

/// <summary>
/// Has shader programs compiled behind the first loading screen. Otherwise, the game would stop for a moment at the first ore, crate and
/// fossil, and when the map is first opened. The programs of the ground are the largest: the first blast, the first explosion's light, the
/// first hard rock and the first border between two strata each need new ones.
/// </summary>
public static class LevelShaders
{
    const string HardPattern = "HardGrain";

    /// <summary>These need all programs of the first hours.</summary>
    static readonly string[] _grounds = ["TurfGround", "SoilGround", "SoilOverRockGround"];

    /// <summary>Returns null if there is nothing to compile.</summary>
    public static ShaderRehearsal? Prepare()
    {
        // If this was set later, drivers would compile the programs again for the new kind of texture.
        Material.Shared.SetTexture("_HardTex", TextureOf(HardPattern));
        var (ore, crate, map) = (Named("GoldOre"), Named("Cracking"), Named("MiniMapGround"));
        if (ShaderRehearsal.Begin(Shader.Find("Ground")!, ore.Shader, crate.Shader, map.Shader) is not { } rehearsal) return null;

        foreach (var kind in _grounds) AddGround(kind, null);
        var hard = new PropertySet();
        hard.SetFloat("_HardFrom", 1);
        AddGround("SoilGround", hard);
        rehearsal.Add(ore, texture: TextureOf("Gold"));
        rehearsal.Add(crate, texture: TextureOf("Crate"));
        rehearsal.AddUnlit(Named("WholeFossil"), TextureOf("FossilStone"));
        rehearsal.AddUnlit(Named("CutFossil"), TextureOf("FossilStone"));
        rehearsal.AddUnlit(map);
        return rehearsal;

        void AddGround(string kind, PropertySet? values)
        {
            var cell = Assets.Find<GroundKind>(kind)!.TerrainCell.DataSet!;
            rehearsal.Add(cell.StaticCellMaterial!, values);
            rehearsal.Add(cell.ActiveMaterial, values);
        }
    }

    static Material Named(string name) => Assets.Find<Material>(name)!;
    static Texture TextureOf(string sprite) => Assets.Find<Sprite>(sprite)!.Texture;
}
