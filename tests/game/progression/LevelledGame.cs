using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, with access to the player's level.</summary>
public abstract class LevelledGame : SavedDig
{
    protected static IPlayerExpService Exp => GlobalServices.GetService<IPlayerExpService>();
    protected static DS_PlayerExpGlobal Table => DS_PlayerExpGlobal.GlobalSingle;
    protected static ItemKeyProvider Coin => DS_BlastrixCurrencyProvider.CoinKey;

    protected static int CoinsOfLevels(int first, int last) =>
        Enumerable.Range(first, last - first + 1).Sum(level => Exp.GetLevelUpRewards(level).Rewards[Coin]);

    protected void StartRun(params ContentFile[] more)
    {
        Start(null, more);
        Play("state Release\nwait 1");
    }
}
