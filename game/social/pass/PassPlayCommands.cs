namespace Blastrix;

static class PassPlayCommands
{
    /// <summary>Sets the number of completed levels of the season pass.</summary>
    [PlayCommand("pass-level")]
    static void SetLevel(int level) => DS_BattlePassGlobalPersistent.GlobalSingle.BattlePassLevel.Value = level;
}
