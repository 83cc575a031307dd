/*
 * Checks how a contact travels from a collector through a filter to its responses, and which
 * objects a tag filter accepts. The nested components form the chain: Bell reports a contact from
 * code, BellFilter decides on it and raises it, and three responses with different listening
 * periods write what they hear into one static list. Tests load these components from JSON
 * blueprints, ring the bell, then read and empty that list through Heard. The tag test skips the
 * chain and questions the filter settings directly.
 */
namespace Norvane.Tests;

public class InteractionTests : GameTest
{
    /// <summary>
    /// Static because the responses are created from blueprints and hold no reference to the
    /// running test. xUnit builds a new instance for each test case, so the constructor empties the
    /// list before each one.
    /// </summary>
    static readonly List<string> heard = [];

    public InteractionTests() => heard.Clear();
    // Contacts that tests trigger from code.
    class Bell : Collector<SceneObject>
    {
        public void Ring(SceneObject by) => Invoke(by);
    }

    /// <summary>
    /// ApplyFilter also hands out the actor it found, and Raise passes that actor on, so no
    /// response has to look for it again.
    /// </summary>
    class BellFilter : BaseInteractionFilter<Bell, SceneObject>
    {
        protected override void OnInteraction(SceneObject other)
        {
            if (ApplyFilter(other, out var actor)) Raise(other, actor);
        }
    }

    class WhileEnabled : Mono_InteractionResponseBase<BellFilter, Bell, SceneObject>
    {
        public override void OnResponse(SceneObject interaction, IActor? actor) => heard.Add("enabled " + interaction.name);
    }

    class WhileRunning : ACM_InteractionResponseBase<BellFilter, Bell, SceneObject>
    {
        public override void OnResponse(SceneObject interaction, IActor? actor) => heard.Add("running " + interaction.name);
    }

    /// <summary>
    /// Names its filter by type and is tied neither to the enabled flag nor to a running actor,
    /// which is why it still hears the bell after the others have stopped.
    /// </summary>
    class Always : BaseInteractionResponse<Bell, SceneObject>
    {
        protected override void AssignToCollector() => ListenTo<BellFilter>();
        public override void OnResponse(SceneObject interaction, IActor? actor) => heard.Add("always " + interaction.name);
    }

    /// <summary>
    /// Reading empties the list, so each assertion covers what was heard since the previous call.
    /// An empty string means that nobody responded.
    /// </summary>
    static string Heard()
    {
        var all = string.Join(", ", heard);
        heard.Clear();
        return all;
    }

    [Fact]
    public void Responses_hear_what_passes_the_filter_for_as_long_as_they_listen()
    {
        Content.Load([ContentFile.FromText("Door.json", """
            { "blueprint": { "components": [
                { "type": "CoreActor" }, "BellFilter", "Always",
                { "type": "WhileEnabled", "interactionFilter": "." },
                { "type": "WhileRunning", "interactionFilter": "." }] } }
            """)], typeof(Actor).Assembly, GetType().Assembly);
        var door = Objects.Clone(Assets.Find<SceneObject>("Door")!);
        var bell = door.GetComponent<Bell>()!;
        var (actor, response, filter) =
            (door.GetComponent<CoreActor>()!, door.GetComponent<WhileEnabled>()!, door.GetComponent<BellFilter>()!);
        var guest = new SceneObject("guest");
        guest.AddComponent<TagContainer>();

        // The stone has no tag container and no actor and is turned away, although the filter
        // demands no tags. The guest differs from it by its TagContainer.
        bell.Ring(new SceneObject("stone"));
        Assert.Equal("", Heard());
        bell.Ring(guest);
        Assert.Equal("always guest, enabled guest", Heard());

        // WhileRunning joins once the actor has begun. Switching WhileEnabled off and on registers
        // it anew at the end, so the expected order changes from "always, enabled" to "always,
        // running, enabled".
        actor.InitializeIfNot();
        actor.BeginIfNot();
        response.enabled = false;
        response.enabled = true;
        void Plain(SceneObject other, IActor? actor) => heard.Add("plain");
        filter.Register(Plain);
        bell.Ring(guest);
        Assert.Equal("always guest, running guest, enabled guest, plain", Heard());

        // Each listener is ended in its own way: the actor stops, the component is disabled, the
        // delegate is unregistered. Always is the one left.
        actor.StopIfNot();
        response.enabled = false;
        filter.Unregister(Plain);
        bell.Ring(guest);
        Assert.Equal("always guest", Heard());

        Objects.DestroyNow(filter);
        bell.Ring(guest);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void A_response_without_a_filter_goes_away()
    {
        var alone = new SceneObject("alone").AddComponent<Always>();
        game.Frames();
        Assert.False(alone.IsAlive());
    }

    /// <summary>
    /// The boulder carries Rock and Old. An empty list sets no condition, "must" needs all its
    /// tags, and one excluded tag is enough to refuse: Rock is present in the last case, but Old
    /// turns it down.
    /// </summary>
    [Theory]
    [InlineData("", "", "", true)]
    [InlineData("Rock", "", "", true)]
    [InlineData("Rock, Ice", "", "", false)]
    [InlineData("", "Ice, Rock", "", true)]
    [InlineData("", "Ice", "", false)]
    [InlineData("", "", "Ice", true)]
    [InlineData("", "", "Rock", false)]
    [InlineData("Rock", "Ice", "", true)]     // optional tags only count alone
    [InlineData("Rock", "", "Old", false)]
    public void Tags_decide_who_counts(string must, string any, string excluded, bool passes)
    {
        // Quotes each tag for the JSON array: "Rock, Ice" becomes "Rock", "Ice" with quotes around
        // each, while an empty string gives an empty array.
        static string List(string tags) => tags == "" ? "" : '"' + tags.Replace(", ", "\", \"") + '"';
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Rock", "Ice", "Old"] }"""),
             ContentFile.FromText("Gate.json", $$"""
                { "blueprint": { "components": [{ "type": "BellFilter", "interactionFilter":
                    { "mustHaveTags": [{{List(must)}}], "anyTags": [{{List(any)}}], "excludedTags": [{{List(excluded)}}] } }] } }
                """),
             ContentFile.FromText("Boulder.json",
                 """{ "blueprint": { "components": [{ "type": "StatelessActor", "tags": ["Rock", "Old"] }] } }""")],
            typeof(Actor).Assembly, GetType().Assembly);
        var filter = Objects.Clone(Assets.Find<SceneObject>("Gate")!).GetComponent<BellFilter>()!.InteractionFilter;
        var boulder = Objects.Clone(Assets.Find<SceneObject>("Boulder")!).GetComponent<StatelessActor>()!;

        var piece = new SceneObject("piece");
        // The piece is refused until it leads to an actor: first it has no pointer, then a pointer
        // without an owner. Once the owner is set, the boulder's tags decide, and the boulder is
        // handed out even when the answer is no.
        Assert.False(filter.ApplyFilter(piece, out _));
        var pointer = piece.AddComponent<ColliderOwnerPointer>();
        Assert.False(filter.ApplyFilter(piece, out _));
        pointer.SetOwner(boulder);
        Assert.Equal(passes, filter.ApplyFilter(piece, out var found));
        Assert.Same(boulder, found);
    }
}
