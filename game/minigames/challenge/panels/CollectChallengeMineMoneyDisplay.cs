/*
 * Reads the saved pot when enabled; later changes only appear after another call of
 * UpdateMoneyText.
 */
namespace Blastrix;

/// <summary>Shows the prize pot.</summary>
public class CollectChallengeMineMoneyDisplay : Component
{
    [Authored] Label _moneyText;

    protected override void WhenEnabled() => UpdateMoneyText();

    public void UpdateMoneyText() =>
        _moneyText.Text = DS_CollectChallengeMineGlobalPersistent.GlobalSingle.MoneyStackSinceChallengeStart.FormatNumber(isShort: true, 2);
}
