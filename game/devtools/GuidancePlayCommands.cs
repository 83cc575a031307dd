/*
 * Turns script text into requests to the dialogue system and the focus overlay. Say and Remark
 * share LinesOf to build their dialogues, while Point and Spotlight share FocusOn and differ only
 * in the kind of focus they request.
 */
namespace Blastrix;

/// <summary>Play script commands for dialogues and the focus overlay.</summary>
static class GuidancePlayCommands
{
    static readonly Vector2 _holeMargin = new(160), _worldHole = new(700);

    /// <summary>Separate lines with " / ".</summary>
    [PlayCommand("say")]
    static void Say(SceneObject portrait, string text)
    {
        var dialogues = DS_DialogueSystem.GlobalSingle;
        dialogues.RequestDialogue(LinesOf(portrait, text), _ => dialogues.CloseDialogue());
    }

    [PlayCommand("remark")]
    static void Remark(SceneObject portrait, string text) => DS_DialogueSystem.GlobalSingle.MakeRemark(LinesOf(portrait, text));

    /// <summary>
    /// "Hi / Bye" gives two dialogues with the same portrait. The spaces belong to the separator,
    /// so "1/2" stays whole.
    /// </summary>
    static BrixDialogue[] LinesOf(SceneObject portrait, string text) =>
        [.. text.Split(" / ")
            .Select(line => new BrixDialogue { DialogueText = line, DialogueImage = new() { AssetReference = new(portrait.name) } })];

    [PlayCommand("point")]
    static void Point(string target, string text = "") => FocusRequestProvider.RequestFocusWithHand(FocusOn(target, text));

    [PlayCommand("spotlight")]
    static void Spotlight(string target, string text = "") => FocusRequestProvider.RequestFocusWithDarken(FocusOn(target, text));

    [PlayCommand("unfocus")]
    static void EndFocus() => FocusRequestProvider.EndFocus();

    static FocusPanelRequestArgs FocusOn(string name, string caption)
    {
        // Takes the first match if several objects have the name.
        var target = OnScreen.Find(name).FirstOrDefault() ?? throw new FormatException($"no active object is called {name}.");
        // A widget of 200 x 100 gets a hole of 360 x 260; other transforms get the fixed world
        // hole.
        return target is RectTransform widget
            ? new(widget, widget.Size + _holeMargin, text: caption)
            : new(target, _worldHole, isWorldSpaceTransform: true, text: caption);
    }
}
