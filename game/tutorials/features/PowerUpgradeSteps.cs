/*
 * Teaches the first Power upgrade at the base, in two steps that are due while PowerUpgradeStage
 * is WaitingForMenuTutorial. The first leads from the release page to the unit panel. The second
 * locks the panel's exit and the other cards, and waits for the Power level to change. It then
 * sets the stage to Completed, which also ends the loop of the first.
 */
namespace Blastrix;

/// <summary>Points at the unit panel after the robot has explained Power.</summary>
public class State_ReleasePanel_PowerUpgradeTutorial() : ReleasePanelLessonState(StepName, StepName, Text)
{
    public const string StepName = "Power_Menu_Release", Text = "Upgrade Area Damage to blast bigger and dig deeper!";

    protected override bool IsDue => Progress.PowerUpgradeStage == PowerUpgradeTutorialStage.WaitingForMenuTutorial;
}

/// <summary>Points at the button of the Power card, and keeps the panel open until the player has bought an upgrade.</summary>
public class State_UpgradePanel_PowerUpgradeTutorial() : LessonStepState(new(
    "Power_Menu_UpgradePanel", TutorialRunStage.Menu, State_ReleasePanel_PowerUpgradeTutorial.StepName,
    State_RunePanel_RuneSelectTutorial.StepName))
{
    const float FocusDelay = 0.25f;

    [Authored, Resolved] DSGetter<DS_UpgradePanel> _upgradePanel = new();
    [Authored, Resolved] DSGetter<DS_BlastrixPanel> _blastrixPanel = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] Vector2 _focusSize = new(640, 640);

    protected override bool IsDue =>
        IsFirstRunOver && Progress.PowerUpgradeStage == PowerUpgradeTutorialStage.WaitingForMenuTutorial && Step.MayFocus;

    static int PowerLevel => BRIXPlayerHelper_Upgrade.GetUpgradeLevel(BlastrixAttributeType.Power);

    protected override IEnumerator MainRoutine()
    {
        Step.Begin(isFocused: true);
        _blastrixPanel.Required.ExitButton.IsInteractable = false;
        // The level is kept to detect the purchase by comparison. Without a cost, the list is
        // empty and nothing is topped up.
        var (level, cost) = (PowerLevel, BRIXPlayerHelper_Upgrade.GetUpgradeCost(BlastrixAttributeType.Power) ?? []);
        var card = _upgradePanel.Required.AttributeActor_Power;
        // The purchase is the only way out, so the coins must not be spent on another card.
        foreach (var (item, count) in cost) TopUp(item, count, save: true);
        SetOthersInteractable(false);
        // At the maximum level no purchase can come, so the loop is skipped and the stage is
        // completed at once.
        var isAtTop = BRIXPlayerHelper_Upgrade.PowerKey.GetDataSet<UpgradeAbleItemDataset>().IsMaxLevel(Inventory);
        for (var time = 0f; PowerLevel == level && !isAtTop; time += Clock.Delta)
        {
            if (time >= FocusDelay)
            {
                // Repeated in each frame, so that the hand comes back if its focus was ended.
                // While it is shown, Point returns early.
                var button = card.GetDataSet<DS_ItemDisplayUpgradeAble>().NormalUpgradeButtons[0];
                Step.Point(button.transform, _focusSize, State_ReleasePanel_PowerUpgradeTutorial.Text, isTextBesideHand: true);
            }
            yield return Wait.Frame;
        }
        Progress.PowerUpgradeStage = PowerUpgradeTutorialStage.Completed;
    }

    /// <summary>
    /// Also runs when the panel is left or disabled before the purchase, so the exit and the cards
    /// do not stay locked.
    /// </summary>
    protected override void Restore()
    {
        _blastrixPanel.Required.ExitButton.IsInteractable = true;
        SetOthersInteractable(true);
    }

    void SetOthersInteractable(bool isInteractable)
    {
        foreach (var card in (Actor[])[_upgradePanel.Required.AttributeActor_BombCount, _upgradePanel.Required.AttributeActor_Cargo])
            foreach (var button in card.TryGetDataSet<DS_ItemDisplayUpgradeAble>()?.NormalUpgradeButtons ?? [])
                button.IsInteractable = isInteractable;
    }
}
