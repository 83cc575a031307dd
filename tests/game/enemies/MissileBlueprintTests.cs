using Engine;

namespace Blastrix.Tests;

public class MissileBlueprintTests : SavedDig
{
    static List<Actor> Missiles => BombPlayCommands.LiveBombs;

    [Fact]
    public void The_missiles_of_the_bomb_range_strike_or_are_shot_down_and_fly_again()
    {
        Start();
        Play("state Release\nrange BombRangeMap\nwait 0.5");
        Assert.Subset(BRIXPlayerHelper_Blastrix.PlayerBlastrixSelectedBombKeys.ToHashSet(),
            Assets.Find<ItemRepresentationList>("Bombs")!.Pairs.Select(pair => pair.KeyProvider!)
                .Where(bomb => bomb.GetDataSet<DS_BlastrixUsableItem>().ConsumeOnUse).ToHashSet());

        Play("tap M\nwait 0.3");
        Assert.Equal(6, Missiles.Count);
        foreach (var missile in Missiles) missile.GetDataSet<NumericAttributeDataSet>().Current = 0;
        game.Seconds(0.7f);
        Assert.Empty(Missiles);

        var before = Holes.Length;
        Play("tap M\nwait 0.5");
        Assert.All(Missiles, missile => Assert.True(missile.GetDataSet<RendererDataset>().Renderer!.enabled));
        Play("calm");
        Assert.InRange(Holes.Length - before, 4, 6);
    }
}
