using Engine;

namespace Blastrix.Tests;

public class GamePlayCommandTests : GameStart
{
    [Fact]
    public void A_script_sets_the_scene_and_plays_a_round()
    {
        Start();
        Play("state Release\nwait 1\nown Coin 5\ngive Coin 10\nhaul Gold 2\nput 3 6");
        Assert.Equal(15, DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory());
        Assert.Equal(6, BRIXPlayerHelper_Blastrix.MovementTransform.Position.Y, 0.2f);

        Play("raise RequestRebase\npush Sell\nstate Base");
        Assert.InRange(DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory(), 16, 1000);
    }
}
