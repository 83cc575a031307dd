/*
 * Runs a unit whose states watch the count of one item, and checks that they vibrate, start
 * particles and save the inventory only when they should. The test puts a counting inventory and a
 * noting vibrator in place of the usual ones, then changes counts through the unit's own
 * inventory, which forwards to the global one. The replacements must be set before the unit is
 * built, because its states and the cloned inventory refer to them.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>States that react to the number of an item that the player has.</summary>
public class ItemCountTests : Yard
{
    /// <summary>
    /// Counts the calls instead of writing anything, so the test can tell a single save from a
    /// repeated one.
    /// </summary>
    class Purse : InventoryData
    {
        [RunTime] public int Saves;
        public override void SaveData(string? category) => Saves++;
    }

    [Fact]
    public void A_changed_count_is_felt_and_seen_and_saved_once()
    {
        var (purse, vibrator) = (new Purse(), new NotingVibrator());
        Vibration.Device = vibrator;
        GlobalDataSets.SetDataSet(new MainFlowDataSet { IsApplicationInjected = true });
        GlobalDataSets.SetDataSet<InventoryData>(purse);
        // The three texts supply the states, the manifests and the child objects. One state
        // follows the bound item key and the other its own custom key, and both point to Ore.
        var unit = Unit("""
            "State_SaveInventoryOnExitIfChanged", { "type": "VibrateOnItemCountChanged", "hapticType": "Heavy" },
            { "type": "PlayParticleOnItemCountChanged", "useCustomKey": true, "customKey": "Ore", "particleSystems": ["/Sparks"] }
            """, """
            { "type": "BrixItemKeyManifest", "value": "Ore" }, { "type": "MNF_CloneInventory", "fetchedInventory": { "address": "Global" } },
            """, """
            { "name": "Sparks", "components": [{ "type": "ParticleSystem", "playsWhenEnabled": false }] },
            { "name": "Bumps", "components": [{ "type": "State_VibrateOnEvent", "event": { "key": "Bump" } }] }
            """,
            ContentFile.FromText("Bump.json", """{ "type": "EventKey" }"""),
            ContentFile.FromText("words.json", """{ "list": "GenericKey", "assets": ["Ore", "Coin"] }"""),
            ContentFile.FromText("items.json", """
                { "list": "ItemKeyProvider", "assets": [
                    { "name": "Ore", "keywords": [{ "Key": "Ore" }] }, { "name": "Coin", "keywords": [{ "Key": "Coin" }] }] }
                """));
        var sparks = unit.GetComponentInChildren<ParticleSystem>()!;
        // A full stop and begin without any change in between must not save.
        unit.StopIfNot();
        unit.BeginIfNot();
        Assert.Equal(0, purse.Saves);

        var own = unit.GetDataSet<IInventory>(); // the player's, too
        // Coin is not the watched item, so neither the vibrator nor the sparks may react.
        own.AddItem("Coin=", 2, false);
        Assert.Equal(("", false), (vibrator.Playing, sparks.IsPlaying));
        own.AddItem("Ore=", 2, false);
        Assert.Equal(("HeavyClick", true), (vibrator.Playing, sparks.IsPlaying));
        // This state sits on a child that the unit does not run, so it is entered by hand before
        // the event is raised.
        unit.GetComponentInChildren<State_VibrateOnEvent>()!.CheckoutEnter(unit);
        EventRegistry.Raise(unit, "Bump");
        Assert.NotEqual("HeavyClick", vibrator.Playing);
        unit.StopIfNot();
        // Two additions were made, but leaving the state saves once.
        Assert.Equal((1, 2), (purse.Saves, purse.GetItemCount("Ore=")));
    }
}
