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

        speed.Value = 2;
        speed.Value = 2.001f;
        home.Value = new string("Cave");
        home.Value = null;
        home.Value = "";
        Assert.Equal([(unit, 2f, 2.001f), (unit, "Cave", null), (unit, null, "")], told);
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
        Assert.Equal(1, ends);
        unit.sceneObject.Destroy();
        game.Frames();

        var next = Place();
        Assert.Equal((90, "Frost"), (next.GetDataSet<IVar<float>>("Time").Value, next.GetDataSet<IVar<string>>("Shell").Value));
    }
}
