using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class LightServiceTests : SavedDig
{
    GMS_BlastrixLightProvider StartService()
    {
        StartAndLoadMap();
        return (GMS_BlastrixLightProvider)GlobalServices.GetService<IBlastrixLightProvideService>();
    }

    static Light Request(IBlastrixLightProvideService lights, BlastrixLightRequest request)
    {
        lights.RequestLight(request);
        return request.LightInstance!;
    }

    [Fact]
    public void A_light_follows_its_target_stays_when_that_is_gone_and_fades_when_it_runs_out()
    {
        var lights = StartService();
        var target = new SceneObject("Target").transform;
        var light = Request(lights, new() { FollowTarget = target, InfiniteDuration = false, FadeOutDuration = 0.5f, Intensity = 100 });

        target.Position = new(3, -4, 0);
        game.Seconds(0.1f);
        Objects.Destroy(target.sceneObject);
        game.Seconds(0.85f);
        Assert.Equal(new Vector3(3, -4, -5), light.transform.Position);
        Assert.Equal(100, light.Intensity);

        game.Seconds(0.35f);
        Assert.InRange(light.Intensity, 30, 70);
        game.Seconds(0.4f);
        Assert.False(light.IsAlive());
    }

    [Fact]
    public void An_ID_releases_one_light_and_the_end_of_the_level_all_others()
    {
        var lights = StartService();
        var following = Request(lights, new() { RequestID = "Lamp", FollowTarget = lights.transform });
        var standing = Request(lights, new() { RequestID = "Lamp" });
        var fading = Request(lights, new() { RequestID = "Slow", FadeOutDuration = 5 });

        foreach (var id in new[] { "Lamp", "Slow", "Unknown" }) lights.ReleaseLight(id);
        game.Seconds(0.1f);
        Assert.Equal([true, false, true], new[] { following, standing, fading }.Select(light => light.IsAlive()));

        lights.RemoveService();
        game.Seconds(0.1f);
        Assert.DoesNotContain([following, fading], light => light.IsAlive());
    }
}
