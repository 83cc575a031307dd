using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class GamePlayCommandTests : GameStart
{
    [Fact]
    public void A_script_sets_the_scene_and_plays_a_round()
    {
        Start();
        Play("state Release\nwait 1\nown Coin 5\ngive Coin 10\nhaul Gold 2\nput 3 -40\nwait 1");
        Assert.Equal(15, DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory());
        Assert.InRange(Vector2.Distance(new(3, -40), BRIXPlayerHelper_Blastrix.MovementTransform.Position.XY()), 0, 1.5f);

        float? strength = null;
        EventRegistry<float>.Register("EarthQuake", (_, value) => strength = value);
        Play("raise EarthQuake 0.5");
        Assert.Equal(0.5f, strength);

        Play("raise RequestRebase\npush Sell\nstate Base");
        Assert.InRange(DS_BlastrixCurrencyProvider.CoinKey.GetCountInDefaultInventory(), 16, 1000);
    }
}
