/*
 * Checks how boosts are added to the player's unit, shown on it and in the HUD, and taken away
 * again. Each test starts a run and then works on the unit's boost container, directly or through
 * actors that add a boost for their user. Several instances can share one key: the first one turns
 * the boost and its tag on, and removing the last one turns them off. The instances are compared
 * as objects, so a test has to remove the same instance that it added.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The container for boosts, and the components that hold and display them on the player's unit.</summary>
public class BoostContainerTests : AdsGame
{
    static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IBoostContainer Boosts => Unit.GetDataSet<IBoostContainer>();
    /// <summary>
    /// The names of the visible auras, cut to 12 characters, which is the length of both
    /// "EndlessCargo" and "EndlessBombs". A shorter aura name would make the range throw.
    /// </summary>
    static string Auras =>
        string.Join(' ', Unit.transform.Children.Where(child => child.sceneObject.ActiveSelf && child.name.Contains("Aura"))
            .Select(child => child.name[..12]));

    /// <summary>
    /// Builds a boost that has not been added yet. With seconds at 0 it has no time limit, and
    /// without an aura it spawns nothing on the unit.
    /// </summary>
    static BoostInstanceData Boost(string key, string? aura = null, float seconds = 0) => new()
    {
        BoostKey = Assets.Find<GenericKey>(key)!, ActorBlueprintToSpawn = aura is null ? null : Assets.Find<SceneObject>(aura),
        IsTimeLimited = seconds > 0, MaxDuration = seconds, RemainingTime = seconds,
    };

    [Fact]
    public void Instances_stack_and_the_unit_wears_the_first_effect()
    {
        StartRun();
        List<string> told = [];
        Boosts.OnBoostInstanceAdded += (_, _) => told.Add("added");
        Boosts.OnBoostActivated += _ => told.Add("on");
        Boosts.OnBoostInstanceRemoved += (_, _) => told.Add("removed");
        Boosts.OnBoostDeactivated += _ => told.Add("off");
        var (plain, first, second) = (Boost("FreeCargo"), Boost("FreeCargo", "EndlessCargoAura"), Boost("FreeCargo", "EndlessBombsAura"));

        // Adding plain a second time and adding Power raise no event, which is why the expected
        // text has three "added" for five calls.
        foreach (var boost in new[] { plain, plain, Boost("Power"), first, second }) Boosts.AddBoostInstance(boost);
        Assert.True(Unit.ContainsTag("FreeCargo"));
        Assert.Equal("EndlessCargo", Auras);
        Assert.Equal("Your cargo never fills up.", plain.ObtainedPanelDescription);

        // Removing the worn effect uncovers the next one in order, as second is still in the
        // container.
        Boosts.RemoveBoostInstance(first);
        Assert.Equal("EndlessBombs", Auras);
        // first is already gone, so its second removal must stay silent. "off" follows when plain,
        // the last instance, leaves.
        foreach (var boost in new[] { first, second, plain }) Boosts.RemoveBoostInstance(boost);
        Assert.False(Unit.ContainsTag("FreeCargo"));
        Assert.Equal("", Auras);
        Assert.Equal("added on added added removed removed removed off", string.Join(' ', told));
    }

    [Fact]
    public void Each_boost_has_a_bar_with_its_own_time()
    {
        StartRun();
        var (cargo, bombs) = (Boost("FreeCargo", seconds: 90.5f), Boost("FreeDefaultBomb"));
        Boosts.AddBoostInstance(cargo);
        // The timer shows whole seconds, so 90.5 appears as 90 during the first half second.
        Play("until CargoBoost/Disc\nuntil \"90\"");
        Boosts.AddBoostInstance(bombs);
        Play("until BombBoost/Disc\nuntil gone BombBoost/Timer\nuntil CargoBoost/Timer");
        Boosts.RemoveBoostInstance(bombs);
        Play("until gone BombBoost/Disc\nuntil CargoBoost/Timer");

        var panel = Objects.FindAll<MNF_InGamePanel>().Single();
        var hud = panel.GetComponent<IActor>()!.GetDataSet<DS_InGamePanel>();
        // The request is held in the name of the panel. It has to be withdrawn with the same
        // preset and the same holder, or the HUD stays hidden.
        hud.RegisterToMinimizeRequest(InGamePanelMinimizeRequestPreset.AllHidden, panel);
        Play("until gone CargoBoost/Disc");
        Boosts.AddBoostInstance(bombs); // while the unit is transported to a chamber
        hud.UnRegisterFromMinimizeRequest(InGamePanelMinimizeRequestPreset.AllHidden, panel);
        Play("until BombBoost/Disc\nuntil gone BombBoost/Timer");
        Boosts.RemoveBoostInstance(bombs);

        Play("tap Tab\nwait 1");
        Boosts.RemoveBoostInstance(cargo); // while the bag covers the bar
        Play("tap Tab\nuntil GoHome\nuntil gone CargoBoost/Disc");
    }

    /// <summary>
    /// Both actors grant 2 seconds of FreeCargo to their user. The adder gets its boost through a
    /// variable, while the granter has it in its content and finds the container through
    /// ContextUser.
    /// </summary>
    [Fact]
    public void An_adder_and_a_state_take_their_boost_back_when_time_is_up_or_they_stop()
    {
        StartRun(ContentFile.FromText("Adder.json", """{ "blueprint": { "components": ["Actor_BlastrixBoostAdder"] } }"""),
            ContentFile.FromText("Granter.json", """
                { "blueprint": { "components": [{ "type": "CoreActor", "running": ".", "stopOnFinish": false },
                    { "type": "State_AddBlastrixBoostInstance", "boostDataset": { "address": "ContextUser" },
                      "boostInstanceData": { "BoostKey": "FreeCargo", "IsTimeLimited": true, "MaxDuration": 2 } }] } }
                """));
        foreach (var name in new[] { "Adder", "Granter" })
        {
            var owner = Objects.Clone(Assets.Find<SceneObject>(name)!).GetComponent<IActor>()!;
            // The order matters: the user is known before initialization, and the adder's variable
            // is filled before the actor begins and reads it.
            owner.UserActor = Unit;
            owner.InitializeIfNot();
            if (name == "Adder") owner.GetVariable<BoostInstanceData>().Value = Boost("FreeCargo", seconds: 2);
            owner.BeginIfNot();
            game.Seconds(1.9f);
            Assert.True(Unit.ContainsTag("FreeCargo"), name);
            // 1.9 + 0.2 = 2.1 seconds, just past the duration of 2.
            game.Seconds(0.2f);
            Assert.False(Unit.ContainsTag("FreeCargo"), name);

            owner.StopIfNot();
            // A new start gets the full 2 seconds again. After one second the boost is still on,
            // so its end below comes from the stop, not from the time.
            owner.BeginIfNot();
            game.Seconds(1);
            Assert.True(Unit.ContainsTag("FreeCargo"), name);
            owner.StopIfNot();
            Assert.False(Unit.ContainsTag("FreeCargo"), name);

            if (name != "Adder") continue;
            var bought = Boost("FreeCargo", seconds: 90);
            Boosts.AddBoostInstance(bought);
            owner.BeginIfNot();
            // The longest time counts, not the sum: 90 beside the adder's 2 gives 90.
            Assert.Equal(90, Boosts.GetBoostTypeDataByKey(bought.BoostKey)!.LongestRemainingTime, 0.1f);
            owner.StopIfNot();
            // Without this, the tag would stay on the unit and the granter's checks for its
            // absence would fail.
            Boosts.RemoveBoostInstance(bought);
        }
    }
}
