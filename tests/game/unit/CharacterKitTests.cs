/*
 * Checks the parts that give an actor animations, ability costs and a list of nearby actors. The
 * animation tests share one swing clip and the Swordsman helper, which builds a unit around it
 * with a player that starts disabled. The other two tests build a plain unit and work on a data
 * set. Most expected values follow from the clip or the cost numbers, so changing those means
 * recalculating the checks.
 */
using Engine;

namespace Blastrix.Tests;

public class CharacterKitTests : Yard
{
    /// <summary>
    /// The clip moves Look from 0 to 1 in one second at a constant rate, so its x position equals
    /// the seconds played.
    /// </summary>
    static readonly ContentFile[] animation =
    [
        ContentFile.FromText("Swing.json", """{ "type": "AnimationClip", "tracks": { "Look.position.x": [[0, 0], [1, 1, "Linear"]] } }"""),
        ContentFile.FromText("Events.json", """{ "list": "EventKey", "assets": ["Strike"] }"""),
    ];

    /// <summary>
    /// Builds a unit with the swing and one window, "Cut", that reaches from moment 0.2 to 0.8 of
    /// the clip. The states parameter takes the JSON of the states under test.
    /// </summary>
    CoreActor Swordsman(string states = "") => Unit(states, """
        { "type": "AnimationPlayer", "enabled": false }, { "type": "TarvosAnimatedObjectManifest", "animPlayer": "." },
        { "type": "TarvosAnimPlayListManifest", "attributeList": [{ "useAsset": false, "playData": { "transition": { "type": "ClipTransition", "clip": "Swing" } },
            "momentSetups": [{ "MomentID": "Raise", "Moment": 0.2 }, { "MomentID": "Hit", "Moment": 0.8 }],
            "momentWindowSetups": [{ "windowID": "Cut", "startMomentID": "Raise", "endMomentID": "Hit" }] }] }
        """, others: animation);

    [Fact]
    public void Windows_open_and_close_once_a_round_also_after_a_replay()
    {
        var unit = Swordsman();
        var (swing, heard) = (unit.GetDataSet<TarvosAnimPlayDataSet>(), "");
        swing.GetWindow("Cut").onStartMoment += _ => heard += "(";
        swing.GetWindow("Cut").onEndMoment += _ => heard += ")";
        swing.PlayData.PlayOnAnimPlayer(unit.GetDataSet<IAnimPlayerDataSet>().AnimPlayer!);
        // Beginning twice must not double the callbacks, or the text would contain "((".
        swing.BeginUpdate();
        swing.BeginUpdate();
        // Each dot ends one update. 0.5 opens the window and 0.9 closes it. The step back to 0.05
        // starts a new round without a callback, and the jump to 1 passes both moments, so it
        // opens and closes in one update.
        foreach (var time in new[] { 0.1, 0.5, 0.6, 0.9, 0.05, 1 })
        {
            swing.PlayData.PrimeState!.NormalizedTime = time;
            swing.OnUpdate();
            heard += ".";
        }
        Assert.Equal(".(..)..().", heard);
    }

    [Theory]
    [InlineData("TarvosPlayAnimationOnEventState")]
    [InlineData("TarvosPlayAnimationOnIActorEventState")]
    public void An_event_enables_the_player_for_one_animation(string state)
    {
        var unit = Swordsman($$"""{ "type": "{{state}}", "event": "Strike" }""");
        var (player, look) = (unit.GetComponent<AnimationPlayer>()!, unit.transform.Find("Look")!);
        for (var strike = 0; strike < 2; strike++)
        {
            // One of the two states listens to the plain event and the other to the one with an
            // actor, so both are raised and the same test serves both.
            EventRegistry.Raise(unit, "Strike");
            EventRegistry<IActor>.Raise(unit, "Strike", unit);
            game.Seconds(0.5f);
            Assert.Equal(0.5f, look.LocalPosition.X, 0.1f);
            // 0.5 + 0.7 = 1.2 seconds, past the clip's end at 1. The player must be off again, and
            // the second strike shows that it can be started anew.
            game.Seconds(0.7f);
            Assert.False(player.enabled);
        }
    }

    [Fact]
    public void An_animation_can_follow_a_state()
    {
        var unit = Swordsman(""" "TarvosPlayAnimationOnExitState" """);
        // The player is switched on by hand here, so that a still Look proves that the state has
        // not started the clip yet.
        unit.GetComponent<AnimationPlayer>()!.enabled = true;
        game.Seconds(0.5f);
        Assert.Equal(0, unit.transform.Find("Look")!.LocalPosition.X);
        unit.StopIfNot();
        game.Seconds(0.5f);
        Assert.Equal(0.5f, unit.transform.Find("Look")!.LocalPosition.X, 0.1f);
    }

    /// <summary>
    /// The stamina goes 20 - 5 = 15 at the start, 13 after a second at 2 per second, and 10 after
    /// the ending cost of 3. The second after the stop takes nothing more. Starting needs 12, so 15
    /// is enough and 10 is not.
    /// </summary>
    [Fact]
    public void An_ability_pays_at_its_start_while_it_runs_and_once_at_its_end()
    {
        var unit = Unit("", """{ "type": "AttributeHandleManifest", "attributeDataset": { "Key": "Stamina", "current": 20, "max": 20 } }, "CostManifest" """,
            others: [ContentFile.FromText("Keys.json", """{ "list": "GenericKey", "assets": ["Stamina"] }"""),
                ContentFile.FromText("Costs.json", """
                { "defaults": { "TarvosAttributeCostPropertiesDataSet.autoHandleForThisActor": true, "TarvosAttributeCostPropertiesDataSet.costHandlers": [
                    { "attribute": "Stamina", "requiredAmountToStart": 12, "startingCost": 5, "perSecondUsageCost": 2, "endingCost": 3 }] } }
                """)]);
        var (stamina, costs) =
            (unit.GetDataSet<NumericAttributeDataSet>("Stamina"), unit.GetDataSet<TarvosAttributeCostPropertiesDataSet>());
        costs.OnActorBegin(unit);
        Assert.Equal(15, stamina.Current);
        Assert.True(costs.ValidateStartingCosts(unit));
        game.Seconds(1);
        unit.StopIfNot();
        game.Seconds(1);
        Assert.Equal(10, stamina.Current, 0.1f);
        Assert.False(costs.ValidateStartingCosts(unit));
    }

    [Fact]
    public void Proximity_takes_each_allowed_other_actor_once()
    {
        var unit = Unit();
        var (near, changes) = (new TarvosProximityDetectionDataSet(), 0);
        unit.SetDataSet(near);
        near.onDetectedAdded += (_, _) => changes++;
        near.onDetectedRemoved += (_, _) => changes++;
        var (foe, friend) = (Place(), Place());
        near.AllowedMainTagSet.Add("Foe");
        foe.ModifyFlagTag("Foe", true);
        // The unit carries the allowed tag too, so it is refused for being the owner and not for
        // its tag.
        unit.ModifyFlagTag("Foe", true);
        foreach (var actor in new[] { unit, foe, foe, friend }) near.TryAddDetected(actor);
        // The friend has no allowed tag and was not taken in, so removing it must not raise the
        // event. The one change is the first adding of foe.
        near.TryRemoveDetected(friend);
        Assert.Same(foe, Assert.Single(near.DetectedMainList));
        Assert.Equal(1, changes);
    }
}

/// <summary>
/// Gives the generic manifest a plain name, by which the unit's component list can refer to it.
/// </summary>
public class CostManifest : TemplateSingleDataManifest<TarvosAttributeCostPropertiesDataSet>;
