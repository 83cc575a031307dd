/*
 * Tests when a rock with something in it breaks and what becomes of its pieces. PlaceRock builds
 * the rock, with a health of 1, and a miner with the given power, and Blast then sends the rock a
 * damage request in someone's name. A blast that is strong enough takes the health to 0 and sets
 * the pieces flying; a weaker one is counted in refusals and lights a sign with the required
 * power. PlaceRock must come first, since the other members read the rock it makes.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>An object in a rock, and a unit with some power that blasts it.</summary>
public class RockTests : Yard
{
    CoreActor rock = null!;
    int refusals;

    void PlaceRock(float power, float pressure)
    {
        // The line from 0 to twice the pressure over 100 units has exactly the given pressure at
        // 50, which is where a rock at height 0 looks it up.
        GlobalDataSets.SetDataSet(
            new DS_MapLoad { ActiveMapItem = new DS_MapItem { PressureCurve = AnimationCurve.Linear(0, 0, 100, 2 * pressure) } });
        rock = Unit("""
            { "type": "State_TerrainSpawnedItemInRock", "power": { "key": "Power" }, "terrainSpawnedInRockDenied": { "key": "Denied", "address": "Context" },
              "fractureParent": "Pieces", "requiredLevelSign": "Sign", "requiredPowerText": "Sign" }
            """,
            """ { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 1, "max": 1 } } """,
            """
            { "name": "Sign", "components": ["WorldText"] },
            { "name": "Pieces", "children": [
              { "name": "Left", "position": [-0.2, 0], "components": [{ "type": "Body", "gravityScale": 0 }] },
              { "name": "Right", "position": [0.2, 0], "components": [{ "type": "Body", "gravityScale": 0 }] } ] }
            """,
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Power"] }"""),
            ContentFile.FromText("events.json", """{ "list": "EventKey", "assets": ["Denied"] }"""));
        miner = new SceneObject("Miner").AddComponent<CoreActor>();
        miner.SetDataSet<INumericAttribute>(new NumericAttributeDataSet(power, 1000, 0), "Power");
        EventRegistry<IActor>.Register(rock, "Denied", (_, _) => refusals++);
        game.Frames();
    }

    CoreActor miner = null!;
    float Health => rock.GetDataSet<INumericAttribute>().Current;
    /// <summary>
    /// Sign and pieces are inactive at times, so inactive ones are searched too. Single makes the
    /// test fail if a name is missing or occurs twice.
    /// </summary>
    SceneObject Piece(string path) =>
        rock.sceneObject.GetComponentsInChildren<Transform>(includeInactive: true).Single(part => part.name == path).sceneObject;

    /// <summary>
    /// The damage of 1 equals the rock's full health, so one accepted blast is enough.
    /// </summary>
    void Blast(IActor? by)
    {
        var blast = new SceneObject("Blast").AddComponent<CoreActor>();
        blast.SetDataSet(new DamageDataset { DamagePosition = new(2, 0, 0) });
        rock.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-1, by, by, blast));
    }

    // The rock uses the pressure 50 units further down, rounded to 50; halves are rounded to the even step. Power counts in steps of 5.
    [Theory]
    [InlineData(100, 75, null)]
    [InlineData(98, 75, null)]
    [InlineData(97, 75, "100")]
    [InlineData(100, 125, null)]
    [InlineData(190, 175, "200")]
    [InlineData(0, 20, null)]
    public void A_rock_breaks_only_for_enough_power(float power, float pressure, string? required)
    {
        // Pressure 75 is 1.5 steps of 50, which rounds to 2 and requires 100; 125 is 2.5 steps and
        // also rounds to 2. Power 98 counts as 100 and passes, but 97 counts as 95 and is refused.
        PlaceRock(power, pressure);
        Blast(miner);
        Assert.Equal(required is null ? 0 : 1, Health);
        Assert.Equal((required is null ? 0 : 1, required is not null), (refusals, Piece("Sign").ActiveSelf));
        if (required is null) return;
        Assert.Equal(required, Piece("Sign").GetComponent<WorldText>()!.Text);
        // The second refusal starts the sign's time again: it is still lit 8 seconds after the
        // first, and dark 5.1 seconds after the second.
        game.Seconds(4);
        Blast(miner);
        game.Seconds(4);
        Assert.True(Piece("Sign").ActiveSelf);
        game.Seconds(1.1f);
        Assert.False(Piece("Sign").ActiveSelf);
    }

    [Fact]
    public void Each_time_it_breaks_all_its_pieces_fly_from_their_places()
    {
        PlaceRock(100, 50);
        Blast(null); // an explosion without an owner has no power
        Assert.Equal(1, Health);
        for (var i = 0; i < 2; i++)
        {
            Blast(miner);
            Assert.Equal((0f, true), (Health, Piece("Pieces").ActiveSelf));
            // In the second round this shows that pieces which flew away are back at their places,
            // at full size and active.
            foreach (var (name, x) in new[] { ("Left", -0.2f), ("Right", 0.2f) })
            {
                var piece = Piece(name).transform;
                Assert.Equal((new Vector3(x, 0, 0), Vector3.One, true),
                    (piece.LocalPosition, piece.LocalScale, piece.sceneObject.IsActive));
            }
            Blast(miner); // there is nothing left to break
            game.Seconds(1);
            Assert.True(Piece("Left").transform.Position.Y > 1);
            // The first round lets the ending finish, and the second stops the rock halfway
            // through it. Either way the pieces must be hidden after the restart.
            if (i == 0) game.Seconds(4);
            else game.Seconds(1.5f); // in the middle of its ending
            // This is the way of a pooled object: it is stopped, gets its health back while
            // stopped, and begins again.
            rock.StopIfNot();
            rock.GetDataSet<NumericAttributeDataSet>().Current = 1;
            rock.BeginIfNot();
            Assert.False(Piece("Pieces").ActiveSelf);
        }
        Assert.Empty(errors);
    }
}
