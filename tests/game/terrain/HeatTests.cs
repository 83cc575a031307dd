using Engine;

namespace Blastrix.Tests;

public class HeatTests : SavedDig
{
    static float Health => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>().HealthAttribute!.Current;
    static bool IsBurning => DataSets<FloatOverTimeEffectDataset>().Any(effect => effect.Actor!.IsRunning);

    [Fact]
    public void A_hot_band_burns_once_a_run_after_the_temperature_has_settled_and_not_at_the_base()
    {
        StartAndLoadMap();
        Play("state Release");
        var heat = DataSets<DS_HeatDamager>().Single();
        heat.HeatDamagePoints =
            [new() { Temperature = 20 }, new() { Depth = 10, Temperature = 60 },
                new() { Depth = 20, Temperature = 120, IsDamaging = true }];
        (heat.HeatHealthDamage, heat.HeatHealthDamageFrequency) = (4, 2);
        var full = Health;

        Play("put -3 -28 1"); // takes 1.5 s
        Assert.False(IsBurning);
        Play("wait 2.7"); // settled after 2 s; the steps come at 3.5 and 4
        Assert.Equal(120, heat.CurrentTemperature);
        Assert.Equal(full - 4, Health);

        Play("put -3 -14 1\nwait 0.5");
        Assert.Equal(120, heat.CurrentTemperature);
        Play("put -3 -5 1\nwait 1.5");
        Assert.Equal(60, heat.CurrentTemperature);
        Play("put -3 -28 1\nwait 2");
        Assert.Single(DataSets<FloatOverTimeEffectDataset>(), effect => effect.Actor!.IsRunning);

        Play("push GoHome\nstate Base");
        Assert.False(IsBurning);
        Play("push Dig\nstate Release\nput -3 -28 1\nwait 2.5");
        Assert.True(IsBurning);
    }

    [Fact]
    public void Near_the_core_only_hits_turn_the_screen_red()
    {
        StartFromAct(6);
        Play("push Dig\nstate Release\nnolevels\nnofinds\nput 0 -895 1\nwait 1");
        var (red, full) = (Assets.Find<PassList>("WorldPasses")!.Find<MaterialRenderFeature>()!, Health);
        Assert.False(game.Until(() => red.IsActive, 6));
        Assert.True(Health < full);
        Play("hurt 5\nwait 2 frames");
        Assert.True(red.IsActive);
    }
}
