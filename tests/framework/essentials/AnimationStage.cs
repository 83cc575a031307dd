/*
 * Shared ground for animation tests: it builds an actor called Gun from JSON, with a player,
 * animation data and a child "Run" that holds the states under test. Start loads the content,
 * clones the actor and initializes it, but leaves beginning it to the test, so that listeners can
 * be attached first. Events and log problems are collected in told, which Told reads and empties.
 */
namespace Norvane.Tests;

/// <summary>Animations of one second each, as data of an actor whose states play them.</summary>
public abstract class AnimationStage : GameTest
{
    /// <summary>
    /// The entry has no Key, so Start can fetch it without one.
    /// </summary>
    protected const string data = """
        { "type": "ClipAnimationListManifest", "attributeList": [{ "DataSet": {
            "transition": { "clip": "Shot", "fade": 0.4 },
            "momentSetups": [{ "MomentID": "Ready", "Moment": 0 }, { "MomentID": "Bang", "Moment": 0.5 }, { "MomentID": "Done", "Moment": 1 }],
            "momentWindowSetups": [{ "windowID": "Smoke", "startMomentID": "Bang", "endMomentID": "Done" }] } }] }
        """;

    class PlayerOf : TemplateSingleDataManifest<TarvosAnimPlayerDataSet>;

    protected readonly List<string> told = [];
    protected CoreActor actor = null!;

    /// <summary>
    /// Both texts are spliced in after a comma, so neither may be empty. If components brings no
    /// animation data without a key, the result is null despite its type; a test that passes keyed
    /// data must not use it.
    /// </summary>
    protected ClipAnimationDataSet Start(string states, string mode = "Once", string components = data)
    {
        Log.Written += entry => { if (entry.Kind != LogKind.Log) told.Add("! " + entry.Message); };
        Content.Load(
            [ContentFile.FromText("Clips.json", $$"""{ "list": "AnimationClip", "assets": [{ "name": "Shot", "length": 1, "mode": "{{mode}}" }, { "name": "Reload", "length": 1 }] }"""),
             ContentFile.FromText("keys.json",
                 """{ "list": "GenericKey", "assets": ["First", "Second", { "name": "Hit", "type": "EventKey" }] }"""),
             ContentFile.FromText("Gun.json", $$"""
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", "AnimationPlayer", { "type": "PlayerOf", "animPlayer": "." }, {{components}}],
                  "children": [{ "name": "Run", "components": ["MultiStateComponent", {{states}}] }] } }
                """)], typeof(Actor).Assembly, GetType().Assembly);
        actor = Objects.Clone(Assets.Find<SceneObject>("Gun")!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        return actor.TryGetDataSet<ClipAnimationDataSet>()!;
    }

    protected string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }
}
