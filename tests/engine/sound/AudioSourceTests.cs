namespace Engine.Tests;

public class AudioSourceTests : IDisposable
{
    readonly HeadlessHost game = new();

    public void Dispose() => game.Dispose();

    static AudioClip Clip(float seconds) => new("Clip", SoundPatch.Read(ContentFile.FromText("Clip.json", $$"""
        { "layers": [{ "pitch": [440], "volume": [1, {{seconds}}, 0] }] }
        """)));

    static AudioSource Source(float seconds = 1)
    {
        var source = new SceneObject("radio").AddComponent<AudioSource>();
        source.Clip = Clip(seconds);
        return source;
    }

    /// <summary>Plays the audio source on its object as soon as it is enabled, like a pooled sound.</summary>
    class Eager : Component
    {
        public bool GivesUp;

        protected internal override void WhenEnabled()
        {
            var source = GetComponent<AudioSource>()!;
            source.Clip = Clip(1);
            source.Play();
            if (GivesUp) sceneObject.SetActive(false);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_source_can_be_played_before_it_is_created_and_stops_with_its_object(bool givesUp)
    {
        var template = SceneObject.Unplaced("sound");
        template.AddComponent<Eager>().GivesUp = givesUp;
        template.AddComponent<AudioSource>();
        template.MakeBlueprint();

        var sound = Objects.Clone(template);
        var source = sound.GetComponents<AudioSource>()[0];
        Assert.Equal(!givesUp, source.IsPlaying);

        sound.SetActive(false);
        Assert.False(source.IsPlaying);
        source.Play();
        source.PlayOneShot(Clip(1));
        Assert.False(source.IsPlaying);

        template.GetComponents<AudioSource>()[0].Play();
        Assert.False(template.GetComponents<AudioSource>()[0].IsPlaying);
    }

    [Fact]
    public void Sounds_play_in_real_time_whatever_the_time_scale()
    {
        var source = Source();
        source.Volume = 0;
        game.Frames();
        Clock.Scale = 0;
        source.Play();
        game.Seconds(0.9f);
        Assert.True(source.IsPlaying);
        Assert.Equal(0.9f, source.Time, 0.02f);
        game.Seconds(0.15f);
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_source_plays_on_enable_only_if_PlayOnEnable_is_set()
    {
        var source = Source();
        source.sceneObject.SetActive(false);
        source.sceneObject.SetActive(true);
        Assert.False(source.IsPlaying);

        source.PlayOnEnable = true;
        source.enabled = false;
        source.enabled = true;
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void A_new_clip_stops_the_previous_one_but_not_the_one_shots()
    {
        var source = Source();
        source.Play();
        source.Clip = null;
        Assert.False(source.IsPlaying);
        source.Play();
        Assert.False(source.IsPlaying);

        source.PlayOneShot(Clip(1));
        source.Clip = Clip(2);
        Assert.True(source.IsPlaying);
        source.Stop();
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void A_copy_has_the_settings_but_not_the_sound()
    {
        var source = Source();
        (source.Volume, source.Pitch, source.Loop, source.OutputGroup) = (3, 0.5f, true, AudioMixer.Main.Music);
        source.Play();

        var copy = Objects.Clone(source.sceneObject).GetComponent<AudioSource>()!;
        Assert.False(copy.IsPlaying);
        Assert.Equal((1, 0.5f, true, AudioMixer.Main.Music, source.Clip),
            (copy.Volume, copy.Pitch, copy.Loop, copy.OutputGroup, copy.Clip));

        copy.Play();
        game.Seconds(2.5f); // half speed: the loop has played once
        Assert.Equal(0.25f, copy.Time, 0.02f);
    }

    class Desk : Component
    {
        public AudioMixer? Mixer;
    }

    [Fact]
    public void Content_names_clips_groups_and_the_mixer()
    {
        Content.Load([
            ContentFile.FromText("sounds/Hum.json", """{ "layers": [{ "pitch": [110], "volume": [0, 1, 1, 2, 0] }] }"""),
            ContentFile.FromText("Radio.json", """
                { "blueprint": { "components": [
                    { "type": "AudioSource", "clip": "Hum", "volume": 0.5, "loop": true, "playOnEnable": true, "outputGroup": "MusicVolume" },
                    { "type": "Desk", "Mixer": "Main" }] } }
                """)], typeof(Desk).Assembly);

        var radio = Objects.Clone(Assets.Find<SceneObject>("Radio")!);
        var source = radio.GetComponent<AudioSource>()!;
        Assert.True(source.IsPlaying);
        Assert.Equal(("Hum", 2f, 0.5f, AudioMixer.Main.Music), (source.Clip!.name, source.Clip.Length, source.Volume, source.OutputGroup));
        Assert.Same(AudioMixer.Main, radio.GetComponent<Desk>()!.Mixer);

        var broken = Assert.Throws<BrokenContentException>(() => Content.Load([
            ContentFile.FromText("sounds/Hiss.json", "{ \"layers\": [\n{ \"wave\": \"Hiss\" }] }")]));
        Assert.Contains("sounds/Hiss.json(2)", broken.Message);
    }

    [Fact]
    public void Settings_turn_the_volumes_by_name()
    {
        ExpectError("no volume called Loudness");
        Assert.True(AudioMixer.Main.SetVolume("MusicVolume", -80));
        Assert.Equal(0, AudioMixer.Main.Music.Gain);
        Assert.Equal(1, AudioMixer.Main.Effects.Gain);
        Assert.Same(AudioMixer.Main.Effects, Source().OutputGroup);
        Assert.False(AudioMixer.Main.SetVolume("Loudness", 0));
    }
}
