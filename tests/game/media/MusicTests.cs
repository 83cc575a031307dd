using Engine;

namespace Blastrix.Tests;

/// <summary>The music and the reverb of the real game.</summary>
public class MusicTests : GameStart
{
    static readonly string[] Light = ["QuarryMorning", "QuietDepths"];

    static List<AudioSource> Playing =>
        [.. Objects.FindAll<AudioSource>().Where(source => source.IsPlaying && source.OutputGroup == AudioMixer.Main.Music)];

    static AudioReverbZone Echo => Objects.FindAll<AudioReverbZone>().Single();

    /// <summary>The only piece that plays after a change is complete.</summary>
    string Heard()
    {
        game.Seconds(2);
        Assert.True(game.Until(() => Playing.Count > 0, 60), "No music plays.");
        return Assert.Single(Playing).Clip!.name;
    }

    void StartRun()
    {
        Start();
        Until("GameModeStarted");
        Play("nolevels\nstate Release");
    }

    [Fact]
    public void The_music_follows_the_depth_and_the_base_and_the_echo_grows()
    {
        StartRun();
        Assert.Contains(Heard(), Light);
        Assert.False(Echo.enabled);

        Play("put 0 -45 1");
        Assert.Contains(Heard(), Light);
        Assert.True(Echo.enabled);
        Assert.Equal(0.95f, Echo.DecayTime, 0.05f); // halfway between two bands

        Play("put 0 -620 1");
        Heard();
        Assert.Equal(("Deep", 1), (Playing[0].name, Playing[0].Volume));
        Assert.Equal(3, Echo.DecayTime);

        Play("haul Copper\npush GoHome\nuntil Sell");
        Assert.Equal("BaseTheme", Heard());
        Play("push Sell\nstate Base");
        Assert.Equal("BaseTheme", Heard());
        Assert.False(Echo.enabled);
        Assert.All(Light, track => Assert.Null(LoadableRegistry<AudioClip>.GetAsset(track)));

        Play("tap Space\nstate Release");
        Assert.Contains(Heard(), Light);
    }

    [Fact]
    public void Every_world_has_its_own_light_and_dark_music_even_after_leaving_a_fight()
    {
        StartRun();
        (string Map, string Light, int Depth, string Dark)[] worlds =
            [("Dozidirer", "DozidirerSnow", 450, "DozidirerGlacier"), ("Beach", "BeachSand", 450, "BeachTrench"),
                ("Moon", "MoonDust", 200, "MoonVoid")];
        foreach (var world in worlds)
        {
            Objects.Clone(Assets.Find<SceneObject>("FightMusic")!, Echo.transform).SetActive(true);
            Assert.Equal("FightTheme", Heard());
            Play($"map {world.Map}\nnofinds");
            Assert.Equal(world.Light, Heard());
            Play($"put 0 -{world.Depth} 1");
            Assert.Equal(world.Dark, Heard());
        }
    }

    [Fact]
    public void Tracks_take_turns_and_give_way_to_fights()
    {
        StartRun();
        var track = Heard();
        Playing[0].Time = Playing[0].Clip!.Length;
        ExpectOtherTrack();

        foreach (var name in new[] { "Fight", "Boss", "Ending" })
        {
            var music = Objects.Clone(Assets.Find<SceneObject>($"{name}Music")!);
            for (var use = 0; use < (name == "Fight" ? 2 : 1); use++)
            {
                music.SetActive(true);
                Assert.Equal($"{name}Theme", Heard());
                if (name == "Boss") Objects.Destroy(music);
                else music.SetActive(false);
                ExpectOtherTrack();
            }
        }

        void ExpectOtherTrack()
        {
            track = Light.Single(other => other != track);
            Assert.Equal(track, Heard());
        }
    }

    [Fact]
    public void Ten_blasts_in_the_deepest_echo_do_not_clip_and_no_two_sound_alike()
    {
        StartRun();
        Play("put 0 -620 1");
        Heard();
        AudioMixer.Main.Music.Volume = -80;
        var blast = new PlaySoundArgs(Assets.Find<AudioClip>("ExplosionSmall"), 1);
        var source = new SceneObject("Blast").AddComponent<AudioSource>();
        using var recorder = new SoundRecorder();

        Assert.NotEqual(FramesOfOneBlast(), FramesOfOneBlast());
        AudioMixer.Main.Music.Volume = 0;
        for (var i = 0; i < 10; i++) EventRegistry<PlaySoundArgs>.Raise("PlaySound", blast);
        game.Seconds(1);
        Assert.InRange(recorder.Samples.ToArray().Max(MathF.Abs), 0.7f, 0.999f);

        int FramesOfOneBlast()
        {
            var frames = 0;
            for (source.PlayOneShot(blast.AudioClip); source.IsPlaying; frames++) game.Frames();
            return frames;
        }
    }

    [Fact]
    public void Sound_components_ask_for_their_clips()
    {
        Start(more: ContentFile.FromText("Noisy.json", """
            { "blueprint": { "position": [2, -1], "components": [
                { "type": "ParticleSystem", "startDelay": 0.5, "sprites": ["Twinkle"] },
                { "type": "ParticleSound", "audioClips": [{ "AudioClip": "Sizzle" }], "delay": 0.2, "follow": true },
                { "type": "BrixSoundPlayComponent", "playOnEnable": true, "playSettings": [
                    { "Name": "First", "Clip": "Coin", "Volume": 0.5 }, { "Name": "Twice" }, { "Name": "Twice", "Clip": "Hit" } ] } ],
              "children": [
                { "name": "Tab", "blueprint": "UiTab" },
                { "name": "Loaded", "components": ["AudioSource", { "type": "LoadableSoundPlayer", "audioClip": "Hit" }] } ] } }
            """));
        Until("GameModeStarted");
        game.Seconds(3);
        List<PlaySoundArgs> asked = [];
        EventRegistry<PlaySoundArgs>.Register("PlaySound", (_, sound) => asked.Add(sound));

        var noisy = Objects.Clone(Assets.Find<SceneObject>("Noisy")!);
        foreach (var name in new[] { "Twice", "first", "Unknown" }) noisy.GetComponent<BrixSoundPlayComponent>()!.Play(name);
        game.Seconds(0.1f); // because a new button ignores clicks at first
        noisy.GetComponentInChildren<Button>()!.Click();
        Assert.Contains(Objects.FindAll<PooledAudioSource>(), sound => sound.Source is { IsPlaying: true, Clip.name: "TabTurn" });
        game.Seconds(0.3f);
        Assert.Equal(["Coin", "TabTurn"], asked.Select(sound => sound.AudioClip!.name));
        Assert.False(noisy.GetComponentInChildren<AudioSource>()!.IsPlaying);

        game.Seconds(0.2f);
        Assert.Equal(("Sizzle", 0.2f, noisy.transform), (asked[2].AudioClip!.name, asked[2].Delay, asked[2].FollowTransform));
    }

    [Fact]
    public void The_mix_of_scripted_play_is_audible_and_does_not_clip()
    {
        consent = null;
        Start();
        using var recorder = new SoundRecorder();
        for (var player = new ScriptedPlayer(); player.Timeline.Seconds < 8; game.Frames()) player.Tick();

        Assert.InRange(LoudnessMeter.Of(recorder.Samples, 2, SoundRecorder.Rate), -32, -14);
        Assert.InRange(recorder.Samples.ToArray().Max(MathF.Abs), 0, 0.999f);
    }
}

public class EchoBlendTests
{
    [Theory]
    [InlineData(0, 5, 0.5f, 2)]         // halves are rounded to the even number
    [InlineData(0, 7, 0.5f, 4)]
    [InlineData(0, -5, 0.5f, -2)]
    [InlineData(0, 9000, 0.9995f, 9000)]
    [InlineData(10, 20, 1.4f, 20)]      // during a fall, it changes by one band per frame
    public void Echo_levels_blend_in_whole_numbers(int a, int b, float share, int blend) =>
        Assert.Equal(blend, AudioReverbZoneData.LerpParameters(new() { Room = a }, new() { Room = b }, share).Room);
}
