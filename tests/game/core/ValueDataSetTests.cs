using Engine;

namespace Blastrix.Tests;

public class ValueDataSetTests : Yard
{
    [Fact]
    public void Values_tell_whose_they_are_when_they_change()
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
}
