using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The objects that bombs create: smaller bombs, tunnels, smoke and debris.</summary>
public class BlastTests : BombYard
{
    [Fact]
    public void Each_generation_of_sub_bombs_gets_the_next_attributes()
    {
        Load("", """ "HasOwnProperties": true """,
            """ "ACS_SubBombSpawner", { "type": "MNF_SubBombSpawner", "DefaultBombBlueprint": "TestBomb" } """);
        var bomb = Throw();
        var numbers = new[] { 1f, 2, 3 }.Select(radius => new BombAttributes { Radius = radius }).ToArray();
        bomb.GetDataSet<DS_SubBombSpawner>().SubBombAttributeStack = [.. numbers];

        IActor Child(IActor of, bool stacked = true) =>
            of.GetService<ISubBombSpawnerService>().SpawnSubBomb(new(1, 0, 0), Quaternion.Identity, stacked);
        static BombAttributes NumbersOf(IActor of) => of.GetDataSet<IVar<BombAttributes>>().Value;
        var children = new[] { Child(bomb), Child(bomb) };
        Assert.All(children, child => Assert.Same(numbers[0], NumbersOf(child)));
        Assert.All(children, child => Assert.Equal(numbers[1..], child.GetDataSet<DS_SubBombSpawner>().SubBombAttributeStack));
        Assert.Equal((unit, false), (children[0].FinalUser, children[0].IsRunning));
        Assert.Same(NumbersOf(bomb), NumbersOf(Child(bomb, stacked: false)));

        children[0].BeginIfNot();
        Assert.Same(numbers[1], NumbersOf(Child(children[0])));
        bomb.GetDataSet<DS_SubBombSpawner>().SubBombAttributeStack.Clear();
        bomb.StopIfNot();
        bomb.BeginIfNot();
        Assert.Same(NumbersOf(bomb), NumbersOf(Child(bomb)));
        Assert.Contains(Log.Recent, line => line.Message.Contains("No sub bomb attributes available"));
    }

    [Theory]
    [InlineData(1, 0, 1, 4, 90)]      // to the right
    [InlineData(0, -1, 1, 4, 0)]      // straight down
    [InlineData(0, 1, 2, 4, 180)]     // twice as long, with the same number of explosions
    public void A_digger_blasts_its_way(float x, float y, float multiplier, int count, float angle)
    {
        Load("", others: ContentFile.FromText("Digger.json",
            """{ "blueprint": { "components": [{ "type": "TerrainDigger", "pipeBombsDelayPerBomb": 0.1 }, "GOPoolMember"] } }"""));
        var digger = unit.GOPool!.Retrieve(Assets.Find<SceneObject>("Digger")!)!.GetComponent<TerrainDigger>()!;
        var ends = 0;
        digger.StartDigging(new(5, 5, 0), new(x, y), 3, multiplier, () => ends++);
        digger.StartDigging(default, new(x, y), 9, 1, () => ends++);
        game.Seconds(0.05f);
        Assert.Equal((1, 0, true), (blasts.Count, ends, digger.IsDigging));
        game.Seconds(1);
        Assert.Equal((count, 1, false, false), (blasts.Count, ends, digger.IsDigging, digger.sceneObject.ActiveSelf));
        Assert.Equal([0, 0.75f, 1.5f, 2.25f], blasts.Select(blast => Vector3.Distance(blast.Position, new(5, 5, 0)) / multiplier));
        Assert.All(blasts, blast => Assert.Equal((angle, 1f), (MathF.Round(MathF.Abs(blast.Rotation)), blast.ExplosionRadius)));

        digger = unit.GOPool.Retrieve(Assets.Find<SceneObject>("Digger")!)!.GetComponent<TerrainDigger>()!;
        digger.StartDigging(default, new(x, y), 3, 1, () => ends++);
        digger.StopDigging();
        game.Seconds(1);
        Assert.Equal((count + 1, 1, false), (blasts.Count, ends, digger.IsRunning));
    }

    static ContentFile Effect(string name, string components = "") => ContentFile.FromText($"{name}.json", $$"""
        { "blueprint": { "components": [{ "type": "ParticleSystem", "playsWhenEnabled": false, "duration": 9, "color": ["#ffffff80", "#ffffff"] }, "GOPoolMember", {{components}} ] } }
        """);

    const string tint = """ { "type": "TerrainBlendingExplosionParticle", "particleColorSetups": [{ "ParticleSystem": "." }] } """;

    /// <summary>Throws a bomb with a visible explosion into the middle of a round cave.</summary>
    Actor ThrowIntoCave(float cave, string smoke = "\"Smoke\"")
    {
        Load(""" "BombExplosionVFXState" """,
            components: """ { "type": "StopBlastrixUsableItem", "monoStateComponent": "Run/MultiStateComponent" } """, others: [
                GameFile("layers/Layers.json"), Effect("Fire", tint), Effect("Pieces", tint), Effect("Smoke"),
                Effect("Dust", """ { "type": "BlastrixTerrainDestructionVFX", "explosionParticle": "." } """),
                ContentFile.FromText("Crumbs.json",
                    """{ "type": "ExplosionParticleData", "ParticleBlueprint": "Pieces", "BaseScale": 3 }"""),
                ContentFile.FromText("Chalk.json", """
                { "type": "SOContext_TerrainCellItem", "keywords": [{ "Key": "ItemType", "StringValue": "Chalk" }],
                  "TerrainCell": { "DataSet": { "RepresentedColor": "#804020", "PlayPostParticleVFX": true } },
                  "DestructibleTexture": { "Key": "Power" }, "StaticTexture": { "Key": "Wide" } }
                """),
                ContentFile.FromText("Looks.json", $$"""
                { "defaults": { "DS_BombExplosionVFX.BaseExplosionVFX": "Fire", "DS_BombExplosionVFX.ExplosionParticleDatas": ["Crumbs", "Crumbs"], "DS_BombExplosionVFX.HasRadialSmoke": true,
                    "DS_BombExplosionVFX.RadialSmokeVFX": {{smoke}}, "DS_BombExplosionVFX.TerrainSmokeVFX": "Dust" } }
                """),
                ContentFile.FromText("Cell.json", """
                { "blueprint": { "layer": "ForeGround", "components": ["StatelessActor", "CoreManifest", { "type": "DestructibleManifest", "ItemKeyProvider": "Chalk", "CollidersParent": "." }, "EdgeCollider"] } }
                """)]);
        unit.transform.Position = new(50, 0, 0);
        var rock = Objects.Clone(Assets.Find<SceneObject>("Cell")!).GetComponent<EdgeCollider>()!;
        rock.Points = [.. Enumerable.Range(0, 65).Select(i => (Vector2.UnitX * cave).Rotate(i * 360f / 64))];
        return Throw();
    }

    static ParticleSystem[] Shown(string effect) =>
        [.. Objects.FindAll<ParticleSystem>()
            .Where(one => one.name.StartsWith(effect, StringComparison.Ordinal) && one.sceneObject.IsActive)];

    static void Explode(Actor bomb, float radius)
    {
        var blast = new ExplosionSignalArgs(default, radius, 0, Color.White, 0, null, 0, originalExplosionRadius: 3 * radius);
        var usable = bomb.GetDataSet<DS_BlastrixUsable>();
        usable.onExploded!(blast);
        usable.onExplosionCalculated!(
            new() { Explosion = blast, CutForegrounds = [Objects.FindFirst<EdgeCollider>()!.GetComponent<IActor>()!] });
    }

    [Theory]
    [InlineData(0.3f, 0.2f, 0)]   // too small for a single ray
    [InlineData(1, 0.8f, 12)]     // four rays, with a smooth line through their ends
    [InlineData(1, 0.9f, 0)]      // the rock is too far away
    [InlineData(2, 1.5f, 36)]
    public void Smoke_lines_the_crater_in_the_colour_of_its_rock(float radius, float cave, int puffs)
    {
        var bomb = ThrowIntoCave(cave);
        Explode(bomb, radius);
        Assert.True(bomb.IsRunning);
        game.Frames(10);
        Assert.Equal((puffs, puffs, false), (Shown("Smoke").Length, Shown("Dust").Length, bomb.IsRunning));
        Assert.All(Shown("Smoke"), puff => Assert.InRange(puff.transform.Position.Length(), cave - 0.1f, cave + 0.1f));

        var (fire, pieces) = (Assert.Single(Shown("Fire")), Assert.Single(Shown("Pieces")));
        Assert.Equal((2 * radius, 6 * radius, true), (fire.transform.LocalScale.X, pieces.transform.LocalScale.X, fire.IsPlaying));
        var (dark, light) = ((Color32)fire.Color.From, (Color32)fire.Color.To);
        Assert.Equal((new(96, 48, 24, 128), new(160, 80, 40)), (dark, light));
    }

    [Fact]
    public void A_bomb_never_waits_for_smoke_that_fails_or_blasts_that_are_cut_short()
    {
        ExpectError("ArgumentNullException");
        var bomb = ThrowIntoCave(0.8f, smoke: "null");
        Explode(bomb, 1);
        game.Frames(10);
        Assert.False(bomb.IsRunning);
        Assert.NotEmpty(errors);

        bomb = Throw();
        bomb.GetDataSet<DS_BlastrixUsable>().onExploded!(new(default, 1, 0, Color.White, 0, null, 0));
        Assert.Equal(2, Shown("Fire").Length);
        bomb.StopIfNot();
        Assert.Single(Shown("Fire")); // no other code would set its colour
        Assert.Empty(bomb.GetDataSet<DS_BlastrixUsable>().ComponentsWorkingOnExplosion);
    }
}
