namespace Engine.Tests;

public sealed class ParticleTests : IDisposable
{
    readonly HeadlessHost host = new();

    public void Dispose() => host.Dispose();

    /// <summary>Creates a system that emits ten particles at once, with a lifetime of half a second.</summary>
    static ParticleSystem Burst(string name = "Blast", Transform? parent = null)
    {
        var place = new SceneObject(name, parent);
        place.SetActive(false);
        var system = place.AddComponent<ParticleSystem>();
        system.Duration = 0.1f;
        system.Lifetime = 0.5f;
        system.Bursts.Add(new() { Count = 10 });
        place.SetActive(true);
        return system;
    }

    [Fact]
    public void Stopped_is_raised_once_when_the_last_particle_has_disappeared()
    {
        var system = Burst();
        var ends = 0;
        system.Stopped += _ => ends++;

        host.Seconds(0.3f);
        Assert.Equal((10, true, false, 0), (system.ParticleCount, system.IsPlaying, system.IsEmitting, ends));
        host.Seconds(0.4f);
        Assert.Equal((0, false, 1), (system.ParticleCount, system.IsPlaying, ends));
        host.Seconds(1);
        Assert.Equal(1, ends);

        system.Play();
        host.Seconds(1);
        Assert.Equal(2, ends);
    }

    [Fact]
    public void Stopped_is_raised_after_child_systems_have_ended()
    {
        var system = Burst();
        var smoke = Burst("Smoke", system.transform);
        smoke.Lifetime = 2;
        var ended = false;
        system.Stopped += _ => ended = true;

        host.Seconds(1);
        Assert.Equal((false, true, false), (system.IsPlaying, system.IsAnyPlaying, ended));
        host.Seconds(1.5f);
        Assert.True(ended);
    }

    [Fact]
    public void Deactivating_many_systems_does_not_affect_the_others()
    {
        var systems = Enumerable.Range(0, 200).Select(_ => Burst()).ToArray();
        var errors = 0;
        Log.Written += _ => errors++;
        foreach (var system in systems[1..]) system.sceneObject.SetActive(false);
        host.Seconds(0.3f);
        Assert.Equal((10, 0), (systems[0].ParticleCount, errors));
        host.Seconds(0.4f);
        Assert.False(systems[0].IsPlaying);
    }

    [Fact]
    public void Stop_ends_the_emission_but_existing_particles_remain()
    {
        var system = Burst();
        system.Loops = true;
        system.Rate = 100;
        host.Seconds(1);
        Assert.InRange(system.ParticleCount, 50, 150);

        system.Stop();
        host.Frames(2);
        Assert.True(system.IsPlaying && system.ParticleCount > 0);
        system.Stop(clear: true);
        host.Frames(2);
        Assert.False(system.IsPlaying);
    }

    [Fact]
    public void Single_particles_go_where_and_in_what_colour_they_are_told()
    {
        var system = Burst();
        system.Stop(clear: true);
        system.transform.Position = new(50, 0, 0);
        system.EmitAt(new(3, 4, 0), new Color(1, 0, 0));

        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(3, 4, -10);
        var batcher = new Batcher();
        Drawing.Collect(camera, batcher);
        Assert.Equal(6, batcher.VertexCount);
        Assert.Equal((new Color32(255, 0, 0), 2.5f), (batcher.Vertices[0].Color, batcher.Vertices[0].Position.X));
    }

    [Fact]
    public void A_steady_effect_allocates_nothing()
    {
        var system = Burst();
        system.Loops = true;
        system.Rate = 200;
        var camera = new SceneObject("Camera").AddComponent<Camera>();
        camera.transform.Position = new(0, 0, -30);
        var batcher = new Batcher();
        Frames(200);

        var before = GC.GetAllocatedBytesForCurrentThread();
        Frames(60);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Frames(int count)
        {
            for (; count > 0; count--)
            {
                host.Frames();
                Drawing.Collect(camera, batcher);
                batcher.Clear();
            }
        }
    }
}
