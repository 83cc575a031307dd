/*
 * Checks data sets that hold a unit's values: how they report changes, how a value can pick the
 * receiver of an event, and how values outlive their unit through a save. Each test first builds
 * its unit from JSON manifests with Unit. Further units come from Place, which clones the
 * blueprint that Unit loaded and so has to be called after it.
 */
using Engine;

namespace Blastrix.Tests;

public class ValueDataSetTests : Yard
{
    [Fact]
    public void Change_events_of_values_name_their_actor()
    {
        var unit = Unit(components: """{ "type": "FloatManifest", "value": 2 }, { "type": "StringManifest", "stringDataset": { "value": "Cave" }, "alsoGlobal": true }""");
        var told = new List<(IActor?, object?, object?)>();
        var (speed, home) = (unit.GetDataSet<FloatDataset>(), unit.GetDataSet<StringDataset>());
        Assert.Same(home, GlobalDataSets.GetDataSet<StringDataset>());
        speed.onValueChanged += (actor, old, now) => told.Add((actor, old, now));
        home.onValueChanged += (actor, old, now) => told.Add((actor, old, now));

        // Assigning an equal value raises nothing, whereas a step from 2 to 2.001 is already a
        // change.
        speed.Value = 2;
        speed.Value = 2.001f;
        // A new string object with the same text counts as no change, so text is compared by
        // content.
        home.Value = new string("Cave");
        home.Value = null;
        home.Value = "";
        Assert.Equal([(unit, 2f, 2.001f), (unit, "Cave", null), (unit, null, "")], told);
    }

    [Fact]
    public void An_event_can_be_sent_to_the_actor_that_a_value_names()
    {
        var heard = new List<string>();
        var unit = Unit("""
            { "type": "EventOnAttributeModificationState", "eventField": { "key": "Hurt", "address": "ContextGetter",
                "contextGetter": { "type": "CG_ActorVariable", "toggleableActor": "Friend" } } }
            """, """
            { "type": "MNFList_Actor", "attributeList": [{ "Key": "Friend" }] },
            { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 9, "max": 9 } }
            """, others: ContentFile.FromText("keys.json", """{ "list": "DataSetKey", "assets": ["Friend", { "name": "Hurt", "type": "EventKey" }] }"""));
        foreach (var friend in new[] { Place(1), Place(2) })
        {
            friend.name = "Friend" + friend.transform.Position.X;
            EventRegistry.Register(friend, "Hurt", _ => heard.Add(friend.name));
            // In the second round both friends listen to Hurt, yet only Friend2 may hear it: the
            // receiver is read from the variable at each request.
            unit.GetDataSet<IVar<Actor>>("Friend").Value = friend;
            unit.GetDataSet<IAttributeModificationHandler>().RequestHandle(new(-1, unit, unit, unit));
        }
        Assert.Equal(["Friend1", "Friend2"], heard);
    }

    [Fact]
    public void A_units_values_are_saved_as_a_step_of_an_event()
    {
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        var unit = Unit(components: """
            { "type": "BRIXPersistentManifest", "saveEvent": { "key": "SaveUnit", "address": "Global" }, "totalReleaseTime": { "Key": "Time", "isPersistent": true },
              "selectedShell": { "Key": "Shell", "value": "Frost" } }
            """, others: ContentFile.FromText("keys.json",
                """{ "list": "DataSetKey", "assets": ["Time", "Shell", { "name": "SaveUnit", "type": "EventKey" }] }"""));
        unit.GetDataSet<IVar<float>>("Time").Value = 90;
        var ends = 0;
        AsyncEventOperationRegistry.TryStartSequenced("SaveUnit", _ => ends++);
        // The count is checked without running a frame, so the sequence has to finish within the
        // call.
        Assert.Equal(1, ends);
        unit.sceneObject.Destroy();
        game.Frames();

        // The blueprint gives no value for Time, so 90 can reach the new unit only through the
        // save.
        var next = Place();
        Assert.Equal((90, "Frost"), (next.GetDataSet<IVar<float>>("Time").Value, next.GetDataSet<IVar<string>>("Shell").Value));
    }
}
