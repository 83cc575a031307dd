using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Blasts places of the real maps, and records the bombs that they require.</summary>
public abstract class BlastVisit : PlaceVisit
{
    protected static bool IsDiscovered(string item) =>
        GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>().IsItemDiscovered(Item(item));

    protected void Blast(float x, float y, string damage = "Damage", float amount = 20)
    {
        EventRegistry<ExplosionSignalArgs>.Raise("ExplosionRequest", new(new(x, y, 0), 1, 0, Color.White, 0, null, 0,
            requestingActor: Unit, damageBlueprint: Assets.Find<SceneObject>(damage), damage: amount));
        Play("wait 0.5");
    }

    protected static List<string> RequestedBombs()
    {
        var bombs = new List<string>();
        EventRegistry<ItemKeyProvider>.Register("RequiredBombBadge", (_, bomb) => bombs.Add(bomb.name));
        return bombs;
    }

    protected static bool IsRock(float x, float y) =>
        Physics.OverlapCircle(new Vector2(x, y), 0.05f, BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround)) is not null;
}

public class RelicTests : BlastVisit
{
    [Fact]
    public void An_artifact_and_the_buried_skin_are_found_once_even_if_the_game_is_killed()
    {
        Visit("put 13 -358\npush ShellFoundPanel/Great\nput 15 -127");
        Blast(18, -127);
        Blast(18, -127);

        Restart("map FirstMap 15 -127\nwait 1");
        Blast(18, -127);
        Assert.Equal(1, Count("SunMask"));
        Assert.True(IsDiscovered("SunMask"));
        Assert.True(Item("SawSkin").GetDataSet<DS_LockedItem>().IsUnlocked);
        Play("put 13 -358\nwait 3\nuntil gone ShellFoundPanel/Great");
    }

    [Fact]
    public void A_fossil_asks_for_its_bomb_and_gives_its_bone_once_even_if_it_stops_during_the_show()
    {
        Visit("wait 12\nput 6 -88\nwait 1");
        var requested = RequestedBombs();
        Blast(11.5f, -88, "HeavyDamage");
        Blast(11.5f, -88, "C4Damage");
        Assert.Equal(["DynamiteLauncher"], requested);
        Assert.True(IsRock(11.5f, -88));

        Blast(11.5f, -88, "DynamiteDamage", amount: 5);
        Assert.False(IsRock(11.5f, -88));
        Assert.False(IsDiscovered("GreatAmmonite"));
        Assert.True(Objects.FindAll<ParticleSystem>()
            .Single(particles => particles is { name: "Splinters", ParticleCount: > 0 }).IsPlaying);

        Blast(11.5f, -88, "DynamiteDamage");
        Assert.Equal(0, Count("GreatAmmonite"));
        Objects.FindAll<MNF_BigFossil>().Single().GetComponent<Actor>()!.StopIfNot();

        Restart("map FirstMap 6 -88\nwait 1");
        Assert.Equal(1, Count("GreatAmmonite"));
        Assert.False(IsRock(11.5f, -88));
    }

    [Theory]
    [InlineData("KingTrilobite", "map FirstMap -12 -263.9\nbomb C4Planter\nwait 2\ntap Space\nwait 1\ntap T")]
    [InlineData("VisitorSkull", "map Moon -11 -203.9\nbomb Sawing\nwait 2\ntap Space\ndown S\nwait 2\nup S")]
    public void The_real_bomb_breaks_its_fossil(string fossil, string commands)
    {
        Visit(commands);
        Assert.True(game.Until(() => Count(fossil) == 1, 8));
    }

    [Fact]
    public void Every_relic_lies_on_a_map_at_the_depth_that_the_book_names_and_fossils_ask_for_a_bomb_that_cuts_them()
    {
        Visit("");
        var places =
            new[] { "FirstMap", "Dozidirer", "Beach", "Moon" }.SelectMany(map => MapPlaces.Of(Assets.Find<ItemKeyProvider>(map))).ToList();
        foreach (var item in Assets.FindAll<SOContext_Artifact>())
            Assert.Equal(-item.Artifact.DataSet!.FoundDepth, places.Single(place => place.name == item.name).transform.Position.Y);
        foreach (var item in Assets.FindAll<SOContext_BigFossil>())
        {
            var place = places.Single(place => place.name == item.name);
            Assert.Equal(-item.Fossil.DataSet!.FoundDepth, place.transform.Position.Y);
            var bomb = place.GetComponent<MNF_BigFossil>()!.RequiredItem;
            Assert.False(item.TerrainCell.DataSet!.Refuses(bomb.GetDataSet<DS_BombItem>().DamageBlueprint));
        }
    }

    [Fact]
    public void Hard_rock_names_its_bomb_but_not_to_a_shape_and_not_twice_in_a_row()
    {
        Visit("wait 30\nput -15 -87\nwait 1");
        var requested = RequestedBombs();
        Blast(-15, -93, "ShapeDamage");
        Assert.Empty(requested);
        Blast(-15, -93);
        Blast(-15, -93);
        Assert.Equal(["TripleExplosion"], requested);
        Play("push RequiredBombNotice/Close\nuntil gone RequiredBombNotice/Close");
    }

    [Fact]
    public void A_thrown_item_cannot_be_touched_at_first_and_collects_itself_in_the_end()
    {
        Visit("put 0 -30 2\nwait 1");
        var touched = Throw(Position);
        Play("wait 0.3");
        Assert.False(touched.IsCollected);
        Assert.True(game.Until(() => touched.IsCollected, 1));

        var distant = Throw(new(6, 2));
        Play("wait 3");
        Assert.False(distant.IsCollected);
        Assert.True(game.Until(() => distant.IsCollected, 20));

        static ICollectableItem Throw(Vector2 from)
        {
            var coin = Objects.Clone(Assets.Find<SceneObject>("ThrownCoin")!, new Vector3(from, 0), Quaternion.Identity)
                .GetComponent<Actor>()!;
            coin.InitializeIfNot();
            coin.BeginIfNot();
            coin.GetComponent<Body>()!.GravityScale = 0;
            return coin.GetDataSet<ICollectableItem>();
        }
    }
}
