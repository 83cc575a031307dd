/*
 * Tests two states that react to data sets: one writes a place as an ordinal number into a label,
 * the other keeps a marker in the scene for each waiting notification. Unit builds the object that
 * runs the state from JSON. The tests then change the data or stop and restart the unit, and look
 * at what is shown.
 */
using Engine;

namespace Blastrix.Tests;

public class MarkerTests : Yard
{
    /// <summary>
    /// The last digit picks the ending, but 11 and 112 take th because of their last two digits.
    /// Zero gets no ending, and a negative place leaves the text of the label alone.
    /// </summary>
    [Theory]
    [InlineData(0, "0")]
    [InlineData(1, "1st")]
    [InlineData(2, "2nd")]
    [InlineData(3, "3rd")]
    [InlineData(4, "4th")]
    [InlineData(11, "11th")]
    [InlineData(21, "21st")]
    [InlineData(112, "112th")]
    [InlineData(-1, "as before")]
    public void Ranks_are_written_as_ordinal_numbers(int place, string text)
    {
        GlobalDataSets.SetDataSet(new IntVar { Value = place });
        var unit = Unit("""{ "type": "EnSetPlaceTextState", "textMesh": "/Text", "th": "th", "st": "st", "nd": "nd", "rd": "rd" }""",
            children: """{ "name": "Text", "rect": [0, 0, 9, 9], "components": [{ "type": "Label", "text": "as before" }] }""");
        Assert.Equal(text, unit.GetComponentInChildren<Label>()!.Text);
    }

    [Fact]
    public void A_marker_is_there_while_something_waits_and_its_place_is_seen()
    {
        ExpectError("is no actor");
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
        var unit = Unit("""{ "type": "State_PointNotificationControl", "spawnPoint": "/Look" }""", "\"MNF_PointNotifications\",", "",
            ContentFile.FromText("Dot.json", """{ "blueprint": { "components": ["CoreActor", "CoreManifest"] } }"""),
            ContentFile.FromText("PooledDot.json",
                """{ "blueprint": { "components": [{ "type": "CoreActor", "poolMember": "." }, "GOPoolMember", "CoreManifest"] } }"""),
            ContentFile.FromText("Nothing.json", """{ "blueprint": { } }"""));
        var waiting = unit.GetDataSet<DS_PointNotifications>();
        var place = unit.transform.Find("Look")!;
        // Lists the markers that are active and whose actor is running. A name is cut at its first
        // space or bracket, which drops the suffix of a clone.
        string Shown()
        {
            game.Frames();
            return string.Join(' ',
                place.Children.Where(marker => marker.sceneObject.ActiveSelf && marker.GetComponent<CoreActor>() is { IsRunning: true })
                    .Select(marker => marker.name.Split(' ', '(')[0]));
        }
        bool Add(string id, string marker) => waiting.TryAddNotification(new(id, Assets.Find<SceneObject>(marker)!));

        Assert.True(Add("Gift", "Dot"));
        // The ID alone decides, so a second Gift is refused even with another marker.
        Assert.False(Add("Gift", "PooledDot"));
        Assert.Equal("Dot", Shown());
        unit.StopIfNot();
        // A notification is accepted while the unit is stopped, and its marker appears once the
        // unit runs again.
        Assert.True(Add("Sale", "PooledDot"));
        Assert.Equal("", Shown());
        unit.BeginIfNot();
        Assert.Equal("Dot PooledDot", Shown());
        Assert.True(Add("Broken", "Nothing")); // logged, and the others stay
        // A tuple is evaluated from left to right, so Shown looks at the scene after both
        // removals.
        Assert.Equal((true, false, "PooledDot"), (waiting.TryRemoveNotification("Gift"), waiting.TryRemoveNotification("Gift"), Shown()));
        Assert.True(waiting.TryRemoveNotification("Sale"));
        Assert.Equal("", Shown());
    }
}
