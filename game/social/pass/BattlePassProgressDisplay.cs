namespace Blastrix;

/// <summary>Shows the level of the season pass, and the progress towards the next one.</summary>
public class BattlePassProgressDisplay : Component
{
    [Authored] Progressor _progressor;
    [Authored] Label _levelText;

    protected override void WhenEnabled()
    {
        var pass = GlobalServices.GetService<IBattlePassControlService>();
        var saved = DS_BattlePassGlobalPersistent.GlobalSingle;
        _levelText.Text = pass.BattlePassLevel.ToString();
        _progressor.SetValue((float)saved.RemainingBattlePassPoint.Value / pass.TotalExpRequirementToNextLevel, animated: false);
    }
}
