using Engine;

namespace Blastrix.Tests;

public sealed class ContextGetterTests : GameStart
{
    [Fact]
    public void Getters_find_the_active_map_and_the_section_of_a_tile_among_the_users()
    {
        Start(null, ContentFile.FromText("Strata.json", """{ "type": "GenericKey" }"""));
        Play("state Release\nwait 0.5");
        var key = Assets.Find<GenericKey>("Strata")!;
        var sections = Objects.FindAll<Actor>().FindAll(actor => actor.TryGetDataSet<DS_TerrainSection>(out _));
        foreach (var section in sections) ActorUtility.AddToGroup(key.ID, section);
        var first = sections.Single(section => section.name == "Section1");
        var (chest, coin) =
            (new SceneObject("Chest").AddComponent<StatelessActor>(), new SceneObject("Coin").AddComponent<StatelessActor>());
        coin.UserActor = chest;

        var getter = new CG_InterLayersTerrainSections { TerrainSectionKey = key };
        Assert.Null(getter.GetAddressMain(coin));
        chest.UserActor = first.GetDataSet<DS_TerrainSection>().TerrainCellPacks[0];
        Assert.Same(first, getter.GetAddressEventContext(coin));

        Assert.Same(DS_MapLoad.GlobalSingle.ActiveMapItem, new ActiveMapContext().GetAddressMain(coin)!.GetDataSet<DS_MapItem>());
    }
}
