using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>How ore and rock break, and how objects adapt to the ground around them.</summary>
public class OreLookTests : GameTest
{
    [Fact]
    public void Ore_breaks_into_fewer_pieces_while_many_lie_about()
    {
        GameContent.Load();
        var material = Assets.Find<Material>("GoldPieces")!;
        var heaps = Enumerable.Range(0, 5)
            .Select(_ => Objects.Clone(Assets.Find<SceneObject>("OrePieces")!).GetComponent<MineFracturedParts>()!).ToArray();
        var lying = "";
        foreach (var heap in heaps)
        {
            heap.ActivateFracturedParts(material);
            Assert.All(heap.sceneObject.GetComponentsInChildren<Renderer>(), piece => Assert.Same(material, piece.SharedMaterial));
            lying += $"{heap.sceneObject.GetComponentsInChildren<Body>().Length} {MineFracturedParts.BrokenFragmentCount}, ";
        }
        Assert.Equal("6 6, 6 12, 6 18, 6 24, 5 29, ", lying);

        heaps[0].sceneObject.SetActive(false);
        Assert.Equal(23, MineFracturedParts.BrokenFragmentCount);
        game.Seconds(5);
        Assert.Equal(0, MineFracturedParts.BrokenFragmentCount);

        // The next ore must have all its pieces again, undamaged and in place.
        heaps[3].sceneObject.SetActive(true);
        heaps[3].ActivateFracturedParts(material);
        Assert.All(heaps[3].sceneObject.GetComponentsInChildren<Body>(), piece => Assert.Equal(Vector3.One, piece.transform.LocalScale));
        Assert.Equal(6, MineFracturedParts.BrokenFragmentCount);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_blast_throws_no_stones_while_many_lie_about()
    {
        GameContent.Load();
        var blasts = Enumerable.Range(0, 6).Select(_ => Objects.Clone(Assets.Find<SceneObject>("BlastPieces")!)).ToArray();
        int[] Stones() => [.. blasts.Select(blast => blast.GetComponentsInChildren<Body>().Length)];
        void Explode(float radius)
        {
            foreach (var blast in blasts)
            {
                blast.transform.LocalScale = new(radius);
                blast.SetActive(true);
            }
            game.Seconds(0.1f);
        }

        Explode(1);
        Assert.Equal([4, 4, 4, 4, 0, 0], Stones());
        blasts[0].SetActive(false); // its stones no longer count
        blasts[5].SetActive(false);
        Explode(1);
        Assert.Equal([4, 4, 4, 4, 0, 0], Stones());
        game.Seconds(4);
        Assert.All(blasts, blast => Assert.False(blast.ActiveSelf));
        Explode(0.4f);
        Assert.Equal([0, 0, 0, 0, 0, 0], Stones());
        Assert.Empty(errors);
    }

    [Fact]
    public void A_large_hole_has_no_wider_rim_than_a_small_one()
    {
        var stamp = new ExplosionTextureAsset { SizeOfWidestRim = 2 };
        Assert.Null(stamp.ShadesFor(1.5f));
        // The edge goes from a shade of 26 at the hole to white. In the picture it is twice as narrow, so that it has the same width in the
        // ground.
        var shades = stamp.ShadesFor(4)!;
        Assert.Equal([26, 94, 254, 255], new[] { 26, 60, 140, 255 }.Select(shade => (int)shades[shade].R));
        stamp.SizeOfWidestRim = 0;
        Assert.Null(stamp.ShadesFor(4));
    }

    [Theory]
    [InlineData("Moss", 10, "Moss")]
    [InlineData("Moss", 500, "DarkMoss")] // below the reach of daylight
    [InlineData("Bare", 10, "-")]
    public void The_ground_grows_over_an_object_once_the_run_begins(string ground, float depth, string expected)
    {
        GameContent.Load(
            ContentFile.FromText("looks.json", """{ "list": "Material", "assets": ["Moss", "DarkMoss"] }"""),
            ContentFile.FromText("grounds.json", """
                { "list": "SOContext_TerrainCellItem", "assets": [
                    { "name": "Moss", "keywords": [{ "Key": "ItemTypeCount", "StringValue": "Moss" }], "TerrainCellDecalMaterial": {
                        "FrontDecalMaterials": ["Moss"], "FrontDecalMaterials_NoDaylight": ["DarkMoss"], "BackDecalMaterials": ["Moss"], "BackDecalMaterials_NoDaylight": ["DarkMoss"] } },
                    { "name": "Bare", "keywords": [{ "Key": "ItemTypeCount", "StringValue": "Bare" }] } ] }
                """),
            ContentFile.FromText("Chest.json", """
                { "blueprint": {
                    "components": [{ "type": "CoreActor", "running": "Decal" }, "CoreManifest", { "type": "MNF_TerrainSpawnedDecal", "FrontDecals": ["Front"], "BackDecals": ["Back"] }],
                    "children": [
                      { "name": "Front", "components": ["MeshRenderer"] }, { "name": "Back", "components": ["MeshRenderer"] },
                      { "name": "Decal", "components": ["State_TerrainSpawnedDecal"] }] } }
                """));
        GameContent.InstallItemRegistry();
        GlobalDataSets.SetDataSet(new DS_DayLight());
        var run = new DS_BlastrixGameState { GameState = BlastrixGameState.Base };
        GlobalDataSets.SetDataSet(run);
        GlobalDataSets.GetOrAddDataset<DictionaryDataSet<Vector2Int, ItemKeyProvider>>()
            .Add(new(3, -(int)depth), Assets.Find<SOContext_TerrainCellItem>(ground)!);

        var chest = Objects.Clone(Assets.Find<SceneObject>("Chest")!, new(3.4f, -depth + 0.4f, 0), Quaternion.Identity)
            .GetComponent<CoreActor>()!;
        chest.InitializeIfNot();
        chest.BeginIfNot();
        game.Frames(5);
        Assert.Equal("-, -", Shown());
        run.GameState = BlastrixGameState.PreRelease;
        run.GameState = BlastrixGameState.Release;
        game.Frames(5);
        Assert.Equal($"{expected}, {expected}", Shown());
        Assert.Empty(errors);

        string Shown() => string.Join(", ", chest.sceneObject.GetComponentsInChildren<MeshRenderer>(includeInactive: true)
            .Select(decal => decal.SharedMaterial?.name ?? "-"));
    }
}
