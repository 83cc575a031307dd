using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class MagnetAndFuelBombTests : SavedDig
{
    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    static IAbilityUserService User => Unit.GetDataSet<IAbilityUserService>();

    IBlastrixAbility StartWith(string ability)
    {
        Start();
        Play($"state Release\nnolevels\nunlock {ability}\npush AbilityUnlockedPanel/Great\nput 0 -22 1.5\nwait 1");
        Assert.True(User.TryGetAbility(Item(ability), out var found));
        return found;
    }

    [Fact]
    public void The_magnet_collects_close_ore_shakes_farther_ore_and_leaves_buried_ore_alone()
    {
        var magnet = StartWith("MagnetAbility");
        var ore = Objects.FindAll<ACS_MagnetTarget>().Where(target => target.Actor.IsRunning && target.sceneObject.IsActive).ToArray();
        foreach (var piece in ore) piece.Actor.MovementTransform.Position += new Vector3(100, 0, 0) * (Distance(piece) < 4 ? 1 : 0);
        var (near, far, buried) = (Place(0, 1.5f), Place(1, 2.5f), Place(2, -1.5f));
        buried.Actor.GetDataSet<DS_TerrainSpawned>().IsBuried = true;
        var (before, takenBefore) = (Haul.TotalItemCount, OreTaken);

        Assert.True(User.TryUseAbility(Item("MagnetAbility"), null));
        Assert.True(game.Until(() => near.CurrentStatus == VibrationTargetStatus.Pulled, 1));
        Assert.Equal(VibrationTargetStatus.Vibrating, far.CurrentStatus);
        Assert.Equal(VibrationTargetStatus.Idle, buried.CurrentStatus);
        Assert.Equal(1, OreTaken - takenBefore);
        Assert.True(game.Until(() => Haul.TotalItemCount == before + 1, 3));

        var hum = Objects.FindAll<AudioSource>().Single(source => source is { IsPlaying: true, Clip.name: "MagnetHum" });
        Play("tap Escape\nwait 1");
        Assert.False(hum.IsPlaying);
        Play("tap Escape\nwait 0.5");
        Assert.True(hum.IsPlaying);

        magnet.IsAbilityActive = false;
        Assert.Equal(VibrationTargetStatus.Idle, far.CurrentStatus);
        Assert.Equal(Vector3.Zero, far.transform.LocalPosition);

        static float Distance(ACS_MagnetTarget target) => Vector3.Distance(target.transform.Position, Unit.MovementTransform.Position);

        ACS_MagnetTarget Place(int index, float x)
        {
            ore[index].Actor.MovementTransform.Position = Unit.MovementTransform.Position + new Vector3(x, 0, 0);
            return ore[index];
        }
    }

    [Fact]
    public void The_fuel_bomb_needs_energy_takes_the_camera_along_and_digs()
    {
        var ability = StartWith("FuelBombAbility");
        var (fuel, cameras) = (Unit.GetDataSet<IBlastrixAttributeProvider>().FuelAttribute!, GlobalDataSets.GetDataSet<EnCameraDataset>());
        var (calls, holes) = (0, Holes);

        Play("own FuelCell 1\ncharge 0");
        Assert.False(ability.TryUseAbility(() => calls++));
        Assert.Equal(1, calls);
        Assert.Equal(0, ability.RemainingCooldown);

        fuel.SetCurrentMaximum();
        Assert.True(ability.TryUseAbility(() => calls++));
        Assert.Equal(2, calls);
        game.Seconds(0.2f);
        Assert.NotSame(cameras.DefaultFollowedTransform, cameras.ActiveCamera!.Follow);

        Assert.True(game.Until(() => !ability.IsAbilityActive, 5));
        game.Seconds(1);
        Assert.Same(cameras.DefaultFollowedTransform, cameras.ActiveCamera!.Follow);
        Assert.NotEqual(holes, Holes);
    }
}
