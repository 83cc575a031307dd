using Engine;

namespace Blastrix.Tests;

/// <summary>The sections of the first map.</summary>
public class SectionTests : GameStart
{
    [Fact]
    public void Places_and_tiles_know_their_section_and_home_is_remembered()
    {
        Start();
        Until("GameModeStarted");
        game.Seconds(0.2f);
        Assert.True(errors.Count == 0, string.Join("\n", errors.Distinct()));
        var sections = GlobalDataSets.GetDataSet<TerrainSectionService>();
        Assert.Equal([0, 0, 1, 2, 5, 5, 0],
            new[] { -1f, -83.9f, -84.1f, -210.1f, -1000, -1100, -1 }.Select(y => sections.GetZoneIndexInWorld(new(0, y, 0))));
        Assert.Equal(25, sections.TerrainTileTerrainZoneMap.Count);

        var home = sections.GetTerrainSectionItemInBase();
        Assert.Same(home, sections.GetTerrainSectionItemInWorld(new(0, -1, 0)));
        Assert.Equal(0.4f * home.Zone.Width * home.Zone.Height, home.GetPrestigeRequiredSoilAmount(2));
        var key = Assets.Find<SOContext_TerrainSectionItem>("FirstMapSection1")!;
        Assert.True(GlobalDataSets.GetDataSet<DS_TerrainSectionsGlobalPersistent>().IsTerrainSectionExplored(key));
        Assert.Equal(1, DefaultPlayerInventory.GetItemCount(key));
        Assert.Empty(errors);
    }
}
