/*
 * Loads small pieces of content and compares the errors that the checks report. The nested classes
 * are components and data sets with the kinds of field that the checks look at, and the blueprints
 * name them by their type. The first test expects its faults from Content.Load itself. The second
 * loads its content without an error and then calls CheckOmissions, which looks for getters that
 * no installer supplies.
 */
namespace Norvane.Tests;

/// <summary>Errors that the content check finds in files that can be loaded but would not work.</summary>
public class ContentRuleTests : GameTest
{
    class Purse : DataSet<Purse> { public int Coins; }

    /// <summary>
    /// Holds data that belongs to an asset and not to an actor, for the rows about clashing save
    /// names.
    /// </summary>
    class SOContext_Gem : SODataSetContext
    {
        public DSInstaller<Purse> Purse = new();
        protected override IEnumerable<IDataSetInstaller> GetInstallers() => [Purse];
    }

    class MNF_Purse : MBDataSetManifest
    {
        public DSInstaller<Purse> Purse = new();
        public override void OnInstallManifestData(IActor? actor) => Purse.InstallField(actor);
    }

    class Door : MonoStateComponent
    {
        /// <summary>
        /// The first field may stay empty, the second may not, so the rows about other faults set
        /// "shut" to ".". Without it they would report a second error.
        /// </summary>
        [Authored] StateField _open = StateField.Optional(), _shut = new();
        [Authored] ConfiguredUpdateField _slot = new();
        [Authored] EventField<int> _knock = new() { IsOptional = true };
        [Authored] ReturnEventField<int, bool> _ask = new();
        [Authored] RunnableASM _machine = new();
    }

    /// <summary>
    /// The file is loaded as A.json, so the object is called A in the reported paths.
    /// </summary>
    static string Blueprint(params string[] components) => $$"""{ "blueprint": { "components": [{{string.Join(", ", components)}}] } }""";
    /// <summary>
    /// Makes two actors that both save a Purse. The name of the object goes into the save name, as
    /// in "Left-Purse", so two objects called Left clash and Left and Right do not.
    /// </summary>
    static string Scene(string first, string second) => $$"""{ "scene": [{{string.Join(", ", new[] { first, second }.Select(name =>
        $$"""{ "name": "{{name}}", "components": ["CoreActor", { "type": "MNF_Purse", "Purse": { "isPersistent": true } }] }"""))}}] }""";

    /// <summary>
    /// Has one slot in each kind of update. Replacing Move by Think gives the same slot to both,
    /// which is the duplicate in one of the rows.
    /// </summary>
    const string handler =
        """{ "type": "ConfiguredUpdateHandler", "updateConfiguration": ["Think"], "fixedUpdateConfiguration": ["Move"] }""";

    /// <summary>
    /// Each row has a file and a part of the error it must cause, or an empty text if it has to
    /// load. Several come in pairs that differ in one detail: the slot "Move" exists in the handler
    /// and "Fly" does not. In the state machine both ways leave the same state, and the first is
    /// taken as soon as that finishes.
    /// </summary>
    public static TheoryData<string, string> Files => new()
    {
        { Blueprint("""{ "type": "Door", "shut": "." }"""), "" },
        { Blueprint("\"Door\""), "A/Door.shut: A state reference is empty" },
        { Blueprint("""{ "type": "Door", "shut": ".", "knock": "Ring" }"""), "Channel \"Ring\" carries nothing" },
        { Blueprint("""{ "type": "Door", "shut": ".", "ask": "Ring" }"""), "A.json(1): A/Door.ask: Channel \"Ring\" carries nothing" },
        { Blueprint("""{ "type": "CoreActor", "configuredUpdateHandler": "." }""", handler,
            """{ "type": "Door", "shut": ".", "slot": "Move" }"""), "" },
        { Blueprint("""{ "type": "CoreActor", "configuredUpdateHandler": "." }""", handler,
            """{ "type": "Door", "shut": ".", "slot": "Fly" }"""), "Door.slot ticks in slot \"Fly\"" },
        { Blueprint(handler.Replace("Move", "Think")), "Duplicate update slot \"Think\"" },
        { Blueprint("""{ "type": "CoreActor", "stopActions": "ReturnPool" }"""), "it has no GOPoolMember" },
        { Blueprint("""
            { "type": "Door", "shut": ".", "machine": { "graph": { "Bindings": [
                { "FromState": "./Door", "ToState": "./Door", "Transition": { "TransitionOnFinish": true } },
                { "FromState": "./Door", "ToState": "./Door", "Transition": { "Transition": "Go" } }] } } }
            """), "the finish of A holds up those after it" },
        // An item without an ID gets the ID Global, so a second one would have the same.
        { """{ "type": "SOContext_Gem", "Purse": { "isPersistent": true } }""", "" },
        { """{ "list": "SOContext_Gem", "assets": [{ "name": "Ruby", "Purse": { "isPersistent": true } }, { "name": "Opal", "Purse": { "isPersistent": true } }] }""",
            "Opal/SOContext_Gem.Purse: Saved in Default as \"Global-Purse\", like Ruby in A.json(1)" },
        { """{ "type": "StringListConfig", "entries": ["Cave", "Shaft"] }""", "" },
        { """{ "type": "PathListConfig", "entries": [{ "PathID": "Home", "Path": "Cave/Shaft" }] }""", "" },
        { Scene("Left", "Right"), "" },
        { Scene("Left", "Left"), "Saved in Default as \"Left-Purse\"" },
    };

    [Theory, MemberData(nameof(Files))]
    public void Wrong_combinations_of_components_are_reported_when_the_content_is_loaded(string file, string fault)
    {
        string[] errors = [];
        try
        {
            // The other files declare the names that the rows use. "Fly" is thus a known key that
            // merely has no slot, and "Ring" a known signal that is raised without a value.
            Content.Load([
                ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Think", "Move", "Fly"] }"""),
                ContentFile.FromText("ways.json", """{ "list": "EmptyActorStateTransition", "assets": ["Go"] }"""),
                ContentFile.FromText("signals.json",
                    """{ "signals": [{ "key": "Ring", "raised": { "OnEnterRaiseEventState.event": "Context" } }] }"""),
                ContentFile.FromText("A.json", file)], typeof(Actor).Assembly, typeof(ContentRuleTests).Assembly);
        }
        catch (BrokenContentException broken) { errors = [.. broken.Errors]; }
        // A faulty row must give exactly one error, so a fault that causes another one fails here
        // as well.
        if (fault == "") Assert.Empty(errors);
        else Assert.Contains(fault, Assert.Single(errors));
    }

    class Spender : MonoStateComponent
    {
        [Authored, Resolved] DSGetter<Purse> _purse = new();
        /// <summary>
        /// No row supplies this data, so the valid rows also show that an optional getter is not
        /// reported.
        /// </summary>
        [Authored, Resolved(Optional = true)] DSGetter<BoolVar> _isThrifty = new();
    }

    /// <summary>
    /// An installer counts if it is on the same actor under the same key: "Left" does not serve a
    /// getter for "Right" or one without a key. A global installation does not count either. The
    /// purse on the child Data counts only where a RedirectedManifest points to it. A getter that
    /// asks the user of the actor is not reported, although no installer is there.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "MNF_Purse" }""", "{}", true)]
    [InlineData("""{ "type": "MNF_Purse", "Purse": { "key": "Left" } }""", "\"Left\"", true)]
    [InlineData("""{ "type": "MNF_Purse", "Purse": { "key": "Left" } }""", "\"Right\"", false)]
    [InlineData("""{ "type": "MNF_Purse", "Purse": { "key": "Left" } }""", "{}", false)]
    [InlineData("""{ "type": "MNF_Purse", "Purse": { "installGlobal": true } }""", "{}", false)]
    [InlineData("""{ "type": "RedirectedManifest", "manifestGO": "Data" }""", "{}", true)]
    [InlineData("\"CoreManifest\"", "{}", false)]
    [InlineData("\"CoreManifest\"", """{ "address": "ContextUser" }""", true)]
    public void A_resolved_getter_needs_an_installer_on_its_actor(string manifest, string getter, bool isValid)
    {
        Content.Load([
            ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Left", "Right"] }"""),
            ContentFile.FromText("A.json", $$"""
                { "blueprint": { "components": ["CoreActor", {{manifest}}], "children": [
                    { "name": "Data", "components": ["MNF_Purse"] },
                    { "name": "Work", "components": [{ "type": "Spender", "purse": {{getter}} }] } ] } }
                """)], typeof(Actor).Assembly, typeof(ContentRuleTests).Assembly);

        // Loading has succeeded by now; the missing data is found only by this call. The 3 in the
        // error is the line of the Spender in A.json.
        if (isValid) Content.CheckOmissions();
        else Assert.StartsWith("A.json(3): Work/Spender: \"purse\" needs a Purse",
            Assert.Single(Assert.Throws<BrokenContentException>(Content.CheckOmissions).Errors));
    }
}
