namespace Norvane.Tests;

/// <summary>What the content check finds in files that can be read but would not work.</summary>
public class ContentRuleTests : GameTest
{
    class Purse : DataSet<Purse> { public int Coins; }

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
        [Authored] StateField _open = StateField.Optional(), _shut = new();
        [Authored] ConfiguredUpdateField _slot = new();
        [Authored] EventField<int> _knock = new() { IsOptional = true };
        [Authored] RunnableASM _machine = new();
    }

    static string Blueprint(params string[] components) => $$"""{ "blueprint": { "components": [{{string.Join(", ", components)}}] } }""";
    static string Scene(string first, string second) => $$"""{ "scene": [{{string.Join(", ", new[] { first, second }.Select(name =>
        $$"""{ "name": "{{name}}", "components": ["CoreActor", { "type": "MNF_Purse", "Purse": { "isPersistent": true } }] }"""))}}] }""";

    const string handler = """{ "type": "ConfiguredUpdateHandler", "updateConfiguration": ["Think"], "fixedUpdateConfiguration": ["Move"] }""";

    public static TheoryData<string, string> Files => new()
    {
        { Blueprint("""{ "type": "Door", "shut": "." }"""), "" },
        { Blueprint("\"Door\""), "A/Door.shut: A state reference is empty" },
        { Blueprint("""{ "type": "Door", "shut": ".", "knock": "Ring" }"""), "The channel Ring carries something else" },
        { Blueprint("""{ "type": "CoreActor", "configuredUpdateHandler": "." }""", handler, """{ "type": "Door", "shut": ".", "slot": "Move" }"""), "" },
        { Blueprint("""{ "type": "CoreActor", "configuredUpdateHandler": "." }""", handler, """{ "type": "Door", "shut": ".", "slot": "Fly" }"""), "no slot Fly, in which Door.slot wants to tick" },
        { Blueprint(handler.Replace("Move", "Think")), "The update slot Think stands in the lists more than once" },
        { Blueprint("""{ "type": "CoreActor", "stopActions": "ReturnPool" }"""), "it has no GOPoolMember" },
        { Blueprint("""
            { "type": "Door", "shut": ".", "machine": { "graph": { "Bindings": [
                { "FromState": "./Door", "ToState": "./Door", "Transition": { "TransitionOnFinish": true } },
                { "FromState": "./Door", "ToState": "./Door", "Transition": { "Transition": "Go" } }] } } }
            """), "the finish of A holds up those after it" },
        // One item without an ID is called Global, and so would be the next one.
        { """{ "type": "SOContext_Gem", "Purse": { "isPersistent": true } }""", "" },
        { """{ "list": "SOContext_Gem", "assets": [{ "name": "Ruby", "Purse": { "isPersistent": true } }, { "name": "Opal", "Purse": { "isPersistent": true } }] }""", "Opal/SOContext_Gem.Purse: It is stored in Default as Global-Purse, and so is Ruby/" },
        { Scene("Left", "Right"), "" },
        { Scene("Left", "Left"), "It is stored in Default as Left-Purse" },
    };

    [Theory, MemberData(nameof(Files))]
    public void Traps_are_found_when_the_content_is_loaded(string file, string fault)
    {
        string[] errors = [];
        try
        {
            Content.Load([
                ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Think", "Move", "Fly"] }"""),
                ContentFile.FromText("ways.json", """{ "list": "EmptyActorStateTransition", "assets": ["Go"] }"""),
                ContentFile.FromText("signals.json", """{ "signals": [{ "key": "Ring", "raised": { "OnEnterRaiseEventState.event": "Context" } }] }"""),
                ContentFile.FromText("A.json", file)], typeof(Actor).Assembly, typeof(ContentRuleTests).Assembly);
        }
        catch (BrokenContentException broken) { errors = [.. broken.Errors]; }
        if (fault == "") Assert.Empty(errors);
        else Assert.Contains(fault, Assert.Single(errors));
    }
}
