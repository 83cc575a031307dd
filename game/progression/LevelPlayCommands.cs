namespace Blastrix;

static class LevelPlayCommands
{
    /// <summary>Adds just enough experience to reach a level (counted from 0).</summary>
    [PlayCommand("level")]
    static bool ReachLevel(int level)
    {
        var exp = GlobalServices.GetService<IPlayerExpService>();
        var missing = exp.TotalExpRequirementToNextLevel - exp.ExpCountInLevel;
        if (exp.PlayerLevel < level && missing > 0) exp.AddExp(missing);
        return exp.PlayerLevel >= level;
    }

    /// <summary>Prevents level-ups, for screenshots of other features.</summary>
    [PlayCommand("nolevels")]
    static void BlockExp() => DS_PlayerExpGlobal.GlobalSingle.IsExpGainBlocked = true;
}
