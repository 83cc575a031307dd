/*
 * Draws the current state when enabled and again on the change events of the persistent data,
 * until it is disabled. The handlers take the experience from that data, not from the event
 * arguments.
 */
namespace Blastrix;

/// <summary>Shows the player's level, the next level, and the experience collected for it.</summary>
public class PlayerLevelDisplay : Component
{
    [Authored] Progressor? _progressor;
    [Authored] Label[] _currentLevelTexts = [];
    [Authored] Label[] _nextLevelTexts = [];
    [Authored] string _currentLevelTextFormat = "Level {0}";
    /// <summary>For example "340/500".</summary>
    [Authored] Label? _expText;
    DS_PlayerExpGlobal _playerExpGlobal = null!;
    DS_PlayerExpGlobalPersistent _playerExpGlobalPersistent = null!;

    protected override void WhenEnabled()
    {
        _playerExpGlobal = DS_PlayerExpGlobal.GlobalSingle;
        _playerExpGlobalPersistent = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        _playerExpGlobalPersistent.OnPlayerLevelChanged += OnLevelChanged;
        _playerExpGlobalPersistent.OnExpCountInLevelChanged += OnExpChanged;
        // Changes made while the component was disabled did not reach the handlers, so the display
        // is brought up to date here.
        ShowLevel(_playerExpGlobalPersistent.PlayerLevel);
        ShowExp();
    }

    protected override void WhenDisabled()
    {
        _playerExpGlobalPersistent.OnPlayerLevelChanged -= OnLevelChanged;
        _playerExpGlobalPersistent.OnExpCountInLevelChanged -= OnExpChanged;
    }

    void OnLevelChanged(int oldLevel, int newLevel)
    {
        ShowLevel(newLevel);
        // Start at 0, so that the bar does not run backwards.
        _progressor?.SetValue(0, animated: false);
        ShowExp();
    }

    void OnExpChanged(int oldExp, int newExp) => ShowExp();

    void ShowLevel(int level)
    {
        // Saved levels count from 0: level 0 appears as "Level 1", with 2 as the next.
        foreach (var label in _currentLevelTexts) label.Text = string.Format(_currentLevelTextFormat, level + 1);
        foreach (var label in _nextLevelTexts) label.Write(level + 2);
    }

    void ShowExp()
    {
        var exp = _playerExpGlobalPersistent.ExpCountInLevel;
        var required = _playerExpGlobal.GetRequiredExp(_playerExpGlobalPersistent.PlayerLevel);
        // The experience can exceed the requirement while a level-up waits for its listeners. 750
        // of 500 then fills the bar at 1, while the text shows 750/500. The cast avoids integer
        // division.
        _progressor?.SetValue(MathF.Min((float)exp / required, 1), animated: true);
        _expText?.Text = $"{exp}/{required}";
    }
}
