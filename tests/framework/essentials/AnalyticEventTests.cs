/*
 * Checks that special events sent through an AnalyticEventHandler reach its senders in the order
 * in which they are listed. The handler is built from JSON with two Sender formats, A and B, which
 * write what they receive into one shared list. The test calls the overloads in turn and compares
 * that list.
 */
namespace Norvane.Tests;

public class AnalyticEventTests
{
    /// <summary>
    /// Static because the senders are created while the content is loaded, so the test has no
    /// chance to hand them a list. It must be cleared before use.
    /// </summary>
    static readonly List<string> sent = [];

    class Sender : IAnalyticEventSender
    {
        public string Name = "";
        public bool IsReady => false; // the event is sent anyway
        public void SendLevelStart() => sent.Add("start");
        public void SendLevelComplete() => sent.Add("complete");
        public void SendLevelFail() => sent.Add("fail");
        public void SendSpecialEvent(string eventName, bool sendLevel) => sent.Add($"{Name} {eventName} {sendLevel}");
        public void SendSpecialEvent(string eventName, string parameter1, bool sendLevel) =>
            sent.Add($"{Name} {eventName}:{parameter1} {sendLevel}");
        public void SendSpecialEvent(string eventName, string parameter1, string parameter2, bool sendLevel) =>
            sent.Add($"{Name} {eventName}:{parameter1}:{parameter2} {sendLevel}");
        public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, bool sendLevel) =>
            sent.Add($"{Name} {eventName}:{parameter1}:{parameter2}:{parameter3} {sendLevel}");
        /// <summary>
        /// This overload has no sendLevel, so its text ends without True or False, which tells it
        /// from the one with three parameters.
        /// </summary>
        public void SendSpecialEvent(string eventName, string parameter1, string parameter2, string parameter3, string parameter4) =>
            sent.Add($"{Name} {eventName}:{parameter1}:{parameter2}:{parameter3}:{parameter4}");
    }

    [Fact]
    public void An_event_reaches_every_place_in_order()
    {
        using var game = new HeadlessHost();
        // The test assembly is passed along because the JSON names the nested Sender type.
        Content.Load([ContentFile.FromText("Events.json", """
            { "blueprint": { "components": [{ "type": "AnalyticEventHandler", "formats": [{ "type": "Sender", "Name": "A" }, { "type": "Sender", "Name": "B" }] }] } }
            """)], typeof(Actor).Assembly, typeof(AnalyticEventTests).Assembly);
        var events = Objects.Clone(Assets.Find<SceneObject>("Events")!).GetComponent<AnalyticEventHandler>()!;
        sent.Clear();
        events.SendLevelStart();
        events.SendSpecialEvent("dig", true);
        events.SendSpecialEvent("dig", "1", false);
        events.SendSpecialEvent("dig", "1", "2", true);
        events.SendSpecialEvent("dig", "1", "2", "3", true);
        events.SendSpecialEvent("dig", "1", "2", "3", "4");
        string[] expected = ["dig True", "dig:1 False", "dig:1:2 True", "dig:1:2:3 True", "dig:1:2:3:4"];
        // Each text is doubled in place: "dig True" becomes "A dig True", "B dig True". Five calls
        // thus give ten entries, alternating between the senders and not grouped by them.
        Assert.Equal(expected.SelectMany(text => new[] { "A " + text, "B " + text }), sent);
    }
}
