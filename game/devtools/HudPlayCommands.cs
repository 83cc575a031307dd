/*
 * Hands script arguments to the interface of the run: Guide registers a new mark for the
 * navigation arrows, Notice and NewOre raise named events, and Confirm shows a button that stays
 * tied to the player's transform.
 */
namespace Blastrix;

/// <summary>Script commands for the arrows, notices and prompts of a run.</summary>
static class HudPlayCommands
{
    [PlayCommand("guide")]
    static void Guide(float x, float y) => DS_PlayerNavigationAssistGlobal.GlobalSingle.AddNavigationAssist(
        new(MarkAt(x, y), NavigationAssistType.IndicatorArrowOnPlayer, NavigationAssistType.HorizontalIndicatorArrowOnScreen));

    [PlayCommand("notice")]
    static void Notice(string text) => EventRegistry<string>.Raise("ShowTextNotice", text);

    [PlayCommand("new-ore")]
    static void NewOre(ItemKeyProvider ore) => EventRegistry<ItemKeyProvider>.Raise("NewResourceFound", ore);

    [PlayCommand("confirm")]
    static void Confirm(Sprite icon, string button, string text) => GlobalDataSets.GetDataSet<IInGameConfirmButton>()
        .Show(text, null, BRIXPlayerHelper_Blastrix.MovementTransform, 1.6f, icon, button, hideOnClick: true);

    /// <summary>
    /// Navigation assists take a transform, so a bare position needs an object of its own. Each
    /// call creates another one.
    /// </summary>
    static Transform MarkAt(float x, float y)
    {
        var mark = new SceneObject("Mark").transform;
        mark.Position = new(x, y, 0);
        return mark;
    }
}
