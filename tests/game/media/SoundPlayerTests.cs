using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The sounds of the real game, as heard from the centre of the view.</summary>
public class SoundPlayerTests : GameStart
{
    static AudioClip Clip => Assets.Find<AudioClip>("ExplosionSmall")!;
    static void Ask(PlaySoundArgs sound) => EventRegistry<PlaySoundArgs>.Raise("PlaySound", sound);
    static List<PooledAudioSource> Playing => [.. Objects.FindAll<PooledAudioSource>().Where(sound => sound.Source.IsPlaying)];

    public static readonly TheoryData<PlaySoundArgs, float> Volumes = new()
    {
        { new(null, 0.8f), 0.8f },
        { new(null, new Vector3(3, -4, 0), 0.8f), 0.8f },
        { new(null, new Vector3(0, -15, 0), 0.8f), 0.42f },  // halfway out, because the view follows the unit on the surface
        { new(null, new Vector3(0, -30, 0), 0.8f), 0 },
        { new(null, new Vector3(0, -30, 0), 0.8f, isVolumeDependOnDistance: false), 0.8f },
    };

    /// <summary>Waits until the sounds of the run's start have ended.</summary>
    void StartQuietly()
    {
        Start();
        Until("GameModeStarted");
        Assert.True(game.Until(() => Playing.Count > 0, 5) && game.Until(() => Playing.Count == 0, 5));
        game.Frames(2);
    }

    [Theory, MemberData(nameof(Volumes))]
    public void The_volume_decreases_with_distance(PlaySoundArgs sound, float volume)
    {
        StartQuietly();
        Ask(sound with { AudioClip = Clip });
        Assert.Equal(volume, Assert.Single(Playing).Source.Volume, 0.03f);
        game.Frames(3);
        Assert.Equal(volume, Assert.Single(Playing).Source.Volume, 0.03f);
    }

    [Fact]
    public void Every_sound_has_a_source_that_is_used_again_when_it_has_ended()
    {
        StartQuietly();
        var target = new SceneObject("Target").transform;
        for (var i = 0; i < 5; i++) Ask(new(Clip, 1, pitch: 2));
        Ask(new(Clip, target, 1, delay: 0.5f));
        Assert.Equal(5, Playing.Count);
        Assert.Equal(2, Playing[0].Source.Pitch);

        Assert.True(game.Until(() => Playing.Count == 1, 3));
        target.Position = new(2, 1, 0);
        game.Frames();
        Assert.Equal(target.Position, Playing[0].transform.Position);
        Objects.Destroy(target.sceneObject);
        game.Seconds(Clip.Length + 0.1f);
        Assert.Empty(Playing);

        Ask(new(Clip, 1));
        Ask(new(null, 1));
        game.Frames(2);
        Assert.Equal(6, Assert.Single(Playing).transform.Parent!.Children.Count);
        Assert.Empty(errors);
    }

    [Fact]
    public void Each_blow_is_heard_and_each_warning_once()
    {
        StartQuietly();
        using var recorder = new SoundRecorder();
        Play("""
            nofinds
            nolevels
            skin RustySkin
            power 75
            put -12 -93.8 1.3
            wait 0.5
            put 12 -102.8 1.3
            wait 0.5
            put -5.4 -97.8 1.3
            wait 1
            put 0 -20 3
            own FuelCell 1
            charge 26
            down D
            wait 2
            up D
            """);
        Assert.Equal((3, 1, 1), (Count("Hit"), Count("HealthAlarm"), Count("EnergyLow")));

        int Count(string clip) => recorder.Started.Count(start => start.Clip.name == clip);
    }

    [Fact]
    public void The_wind_is_heard_just_below_the_surface_and_blows_on_behind_a_panel()
    {
        StartQuietly();
        var copy = Objects.Clone(Assets.Find<SceneObject>("MapWind")!).GetComponent<AudioSource>()!;
        Assert.Equal(0, copy.Volume, 0.1f); // not even the first frame is at full volume
        Play("nofinds\nput 0 -4 1\nwait 0.5\ntap Escape\nuntil PausePanel/GoOn\nwait 0.5");
        Assert.True(Clock.IsSuspended);
        Assert.Equal((true, 1), (copy.IsPlaying, copy.Volume));
    }
}
