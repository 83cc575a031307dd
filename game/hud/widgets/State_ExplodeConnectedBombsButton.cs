/*
 * Gives the base state the detonator button held by the in-game panel's data set, which must
 * exist.
 */
namespace Blastrix;

/// <summary>Controls the HUD's detonator button.</summary>
public class State_ExplodeConnectedBombsButton : ExplodeConnectedBombsButtonState
{
    [Authored, Resolved] DSGetter<DS_InGamePanel> _inGamePanel = new();

    protected override Button ExplodeConnectedBombsButton => _inGamePanel.Required.ExplodeConnectedBombsButton!;
}
