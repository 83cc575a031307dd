/*
 * Binds the panel's buttons and sets its widgets when the state is entered. The bars and cells
 * both show level, which Upgrade raises; the field is not reset on entering, so a second visit
 * continues from the level reached.
 */
namespace Blastrix;

/// <summary>Drives the widgets of the WidgetShow panel the way a feature would.</summary>
public class WidgetShow : MonoStateComponent
{
    const int TopLevel = 8;

    [Authored] BlastrixPowerBar[] _powerBars = [];
    [Authored] Progressor _cells = null!;
    [Authored] Button _upgrade = null!;
    [Authored] CanvasParticles _sparkles = null!;
    [Authored] BlastrixSwitchButtonAnimation[] _choices = [];
    [Authored] ACS_WorldTransformFollowingButton _worldButton = null!;
    [Authored] Button _worldTab = null!;
    int level = 3;

    /// <summary>Loads a panel and opens it.</summary>
    [PlayCommand("show")]
    static void Show(GenericKey panel) => new PanelHold(panel).Show(panel);

    protected override void OnEnter()
    {
        base.OnEnter();
        OnClick(_upgrade, Upgrade);
        foreach (var choice in _choices) OnClick(choice.GetComponent<Button>()!, () => Choose(choice));
        foreach (var bar in _powerBars)
        {
            bar.SetBarCount(TopLevel);
            bar.SetLevel(level, () => bar.SetSelected(level));
        }
        // The cells take a fraction: level 3 of 8 gives 0.375. Without the cast, integer division
        // would give 0 below the top level.
        _cells.SetValue(level / (float)TopLevel, animated: true);
        OnClick(_worldTab, FollowPlayer);
    }

    void OnClick(Button button, Action action)
    {
        button.Clicked += action;
        // Without this, entering again would add a second handler, and one click would upgrade
        // twice.
        UntilExit(() => button.Clicked -= action);
    }

    void Upgrade()
    {
        level = Math.Min(level + 1, TopLevel);
        // The callback reads level when it runs, so after quick clicks it selects the newest
        // level.
        foreach (var bar in _powerBars) bar.SetLevel(level, 1, () => bar.SetSelected(level));
        _cells.SetValue(level / (float)TopLevel, animated: true);
        _sparkles.Play();
    }

    void FollowPlayer()
    {
        _worldButton.Actor.InitializeIfNot();
        // Uses the first player in the list; with an empty list the button is not activated.
        if (ActorUtility.GetGlobalList("Player") is [var player, ..]) _worldButton.Activate(player.MovementTransform);
    }

    void Choose(BlastrixSwitchButtonAnimation chosen)
    {
        foreach (var choice in _choices) choice.IsActive = choice == chosen;
    }
}
