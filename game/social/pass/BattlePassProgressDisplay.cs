namespace Blastrix;

/// <summary>Shows the level of the season pass, and the progress towards the next one.</summary>
public class BattlePassProgressDisplay : Component
{
    [Authored] Progressor? _progressor;
    [Authored] Label _levelText;
    [Authored] Label? _pointsText;
    /// <summary>Only visible after the last reward, when the level still rises; visible until then.</summary>
    [Authored] SceneObject? _endHint, _hint;

    protected override void WhenEnabled()
    {
        var pass = GlobalServices.GetService<IBattlePassControlService>();
        var saved = DS_BattlePassGlobalPersistent.GlobalSingle;
        var (points, needed) = (saved.RemainingBattlePassPoint.Value, pass.TotalExpRequirementToNextLevel);
        _levelText.Text = pass.BattlePassLevel.ToString();
        _pointsText?.Text = $"{points.FormatNumber(isShort: false, 0)}/{needed.FormatNumber(isShort: false, 0)}";
        _progressor?.SetValue((float)points / needed, animated: false);
        var hasEnded = pass.BattlePassLevel >= pass.BattlePassRewards.Length;
        _endHint?.SetActive(hasEnded);
        _hint?.SetActive(!hasEnded);
    }
}
