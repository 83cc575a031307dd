using System.Text.Json.Nodes;
using Norvane;

namespace Blastrix.Tests;

public class DepthRewardTests : GameStart
{
    static int Coins => DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.CoinKey);

    [Fact]
    public void Each_mark_pays_once_even_after_a_claim_in_a_shallower_run()
    {
        Start();
        Play("state Release\nnolevels\nown Coin 0\nput 3 -52\npush DepthReward\nuntil \"1000<size=70%>M\"\npush ClaimDepth\nuntil gone DepthReward");
        Assert.Equal(200, Coins); // two rewards of 76, rounded to hundreds
        Kill();

        Start();
        Play("state Base\nnolevels\nmap FirstMap 3 -30\nwait 1.5\nshow DepthRewardPanel\npush ClaimDepth\nuntil gone ClaimDepth\nput 3 -52\nwait 1.5");
        Assert.Equal(200, Coins);
        Assert.False(new Hands().CanPush("DepthReward"));

        Play("put 3 -77\nuntil DepthReward\npush GoHome\nstate Base");
        Assert.Empty(DataSetRegistry<DS_PointNotifications>.GetGlobalData("RunNotifications").SpawnedPointNotifications);
    }

    [Fact]
    public void A_server_says_how_many_players_get_that_far()
    {
        // The server calculates it from this count in the players' inventories.
        var shares = Enumerable.Range(0, 57).Select(level => $$"""{"t":{{level}},"v":{{(level == 0 ? "1.0" : "0.25")}}}""");
        backend.Values["PowerUpgradeReachedPlayerPercantageCurve"] = JsonNode.Parse($$"""{"keys":[{{string.Join(',', shares)}}]}""");
        Start();
        Assert.Equal("Attribute_Power", Item("PowerUpgrade").MinimizedKey);
        Play("state Release\nnolevels\nput 3 -52\npush DepthReward\nuntil \"25% of miners get this far.\"");
    }
}
