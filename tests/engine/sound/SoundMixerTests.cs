namespace Engine.Tests;

public class SoundMixerTests
{
    readonly SoundMixer mixer = new();
    readonly AudioMixerGroup master = new("MasterVolume");
    readonly AudioMixerGroup effects;

    public SoundMixerTests() => effects = new("SFXVolume", master);

    SoundChannel Channel() => new(mixer, effects);

    /// <summary>Creates a constant tone of one second, loud enough to measure.</summary>
    static AudioClip Tone(float peak = 0.5f, string loop = "")
    {
        var clip = new AudioClip("Tone", SoundPatch.Read(ContentFile.FromText("Tone.json", $$"""
            { "peak": {{peak}}, {{loop}} "layers": [{ "wave": "Square", "pitch": [480], "volume": [1, 0.9999, 1, 1, 0] }] }
            """)));
        clip.Make();
        return clip;
    }

    float[] Hear(float seconds)
    {
        var heard = new float[2 * (int)MathF.Round(seconds * SoundMixer.Rate)];
        mixer.Mix(heard);
        return heard;
    }

    static float Loudness(float[] heard) => MathF.Sqrt(heard.Sum(sample => sample * sample) / heard.Length);

    [Theory]
    [InlineData(1, 1, 0, 1)]
    [InlineData(0, 1, 0, 1)]        // silent, but takes the same time
    [InlineData(1, 2, 0, 0.5)]
    [InlineData(1, 0.5, 0, 2)]
    [InlineData(1, 1, 0.75, 0.25)]
    [InlineData(1, 1, -3, 1)]       // times before the start are clamped
    [InlineData(1, 1, 9, 0)]
    public void A_clip_ends_exactly_with_and_without_a_loudspeaker(float volume, float pitch, float start, float seconds)
    {
        foreach (var isHeard in new[] { true, false })
        {
            var channel = Channel();
            (channel.Volume, channel.Pitch, channel.Time) = (volume, pitch, start);
            channel.Play(Tone());

            Pass(seconds - 0.001f);
            Assert.Equal(seconds > 0, channel.IsPlaying);
            Pass(0.001f);
            Assert.False(channel.IsPlaying);
            Assert.Equal(0, mixer.Voices);

            void Pass(float time)
            {
                if (time <= 0) time = 0.001f;
                if (isHeard) Hear(time);
                else mixer.Advance(time);
            }
        }
    }

    [Fact]
    public void Frames_of_a_sixtieth_add_up_to_the_clip()
    {
        var channel = Channel();
        channel.Play(Tone());
        for (var frame = 0; frame < 59; frame++) mixer.Advance(1 / 60f);
        Assert.True(channel.IsPlaying);
        mixer.Advance(1 / 60f);
        Assert.False(channel.IsPlaying);
    }

    [Fact]
    public void A_loop_goes_round_until_it_is_let_go()
    {
        var channel = Channel();
        channel.Loop = true;
        channel.Play(Tone(loop: "\"loop\": 1,"));

        mixer.Advance(7.25);
        Assert.Equal(0.25f, channel.Time, 0.0001f);
        Hear(1.5f);
        Assert.Equal(0.75f, channel.Time, 0.0001f);

        channel.Time = 0.5f;
        Assert.Equal(0.5f, channel.Time, 0.0001f);
        channel.Loop = false;
        Hear(0.6f);
        Assert.False(channel.IsPlaying);
    }

    [Theory]
    [InlineData("", 1)]                 // an attack keeps its strength
    [InlineData("\"loop\": 1,", 0)]     // a loop starts in the middle of a wave, which would tick
    public void Only_a_loop_fades_in(string loop, float share)
    {
        const int Early = 2 * 10, Wave = 2 * SoundMixer.Rate / 480;
        Channel().Play(Tone(loop: loop));
        var heard = Hear(0.1f);
        Assert.Equal(share, heard[Early] / heard[Early + 30 * Wave], 0.06f);
    }

    [Fact]
    public void Play_restarts_one_shots_overlap_and_stop_silences_all()
    {
        var channel = Channel();
        var tone = Tone(0.2f);
        channel.Play(tone);
        Hear(0.3f);
        channel.Play(tone);
        Assert.Equal(0, channel.Time);
        var alone = Loudness(Hear(0.2f)[9600..]);

        channel.PlayOneShot(tone, 0.5f);
        channel.PlayOneShot(tone, 0.5f);
        Assert.True(Loudness(Hear(0.1f)) > alone * 1.2f);

        channel.Stop();
        Assert.False(channel.IsPlaying);
        Hear(0.01f); // fades out instead of clicking
        Assert.Equal(0, Loudness(Hear(0.1f)));

        channel.Play(null);
        Assert.False(channel.IsPlaying);
    }

    [Fact]
    public void A_paused_sound_resumes_from_the_same_position()
    {
        var channel = Channel();
        channel.Play(Tone());
        Hear(0.4f);
        channel.Pause();
        Assert.False(channel.IsPlaying);
        Hear(0.01f);
        var place = channel.Time;
        Assert.Equal(0, Loudness(Hear(2)));
        mixer.Advance(2);
        Assert.Equal(place, channel.Time);

        channel.UnPause();
        Assert.True(channel.IsPlaying);
        Assert.True(Loudness(Hear(0.1f)) > 0.1f);
    }

    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(-20, 0, 0.1f)]
    [InlineData(-6.0206f, -6.0206f, 0.25f)]
    [InlineData(-80, 0, 0)]      // the lowest volume is silence
    [InlineData(0, -80, 0)]
    public void Groups_turn_down_what_is_below_them(float own, float above, float share)
    {
        var channel = Channel();
        channel.Play(Tone());
        var full = Loudness(Hear(0.1f));

        (effects.Volume, master.Volume) = (own, above);
        Hear(0.01f);
        Assert.Equal(full * share, Loudness(Hear(0.1f)), 0.002f);
        Assert.True(channel.IsPlaying);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(0, 0.003f)] // at different times, but still in phase
    [InlineData(1, 0)]      // a semitone apart
    public void Twenty_five_pickups_in_a_moment_are_at_most_five_times_as_loud_as_one(float vary, float secondsApart)
    {
        var pickup = Tone(0.02f, $"\"vary\": {vary},");
        Channel().PlayOneShot(pickup);
        var alone = Loudness(Hear(0.1f));
        mixer.Clear();

        for (var i = 0; i < 25; i++)
        {
            Channel().PlayOneShot(pickup);
            Hear(secondsApart);
        }
        Assert.InRange(Loudness(Hear(0.1f)) / alone, 0.5f, 5.2f);
    }

    [Fact]
    public void A_pickup_that_keeps_restarting_is_turned_down_too()
    {
        var (counter, pickup) = (Channel(), Tone(0.2f));
        counter.Play(pickup);
        var alone = Loudness(Hear(0.05f));

        for (var i = 0; i < 10; i++)
        {
            counter.Play(pickup);
            Assert.InRange(Loudness(Hear(0.05f)) / alone, 0.4f, 0.7f);
        }
        Hear(0.1f);
        counter.Play(pickup);
        Assert.Equal(alone, Loudness(Hear(0.05f)), 0.01f); // after a pause, it is as loud as before
    }

    [Fact]
    public void A_blast_far_away_does_not_muffle_the_near_one()
    {
        var blast = Tone();
        Channel().PlayOneShot(blast);
        var alone = Loudness(Hear(0.1f));
        mixer.Clear();

        var far = Channel();
        far.Volume = 0;
        far.PlayOneShot(blast);
        Channel().PlayOneShot(blast);
        Assert.Equal(alone, Loudness(Hear(0.1f)), 0.01f);
    }

    [Fact]
    public void Ten_blasts_at_once_are_turned_down_not_cut()
    {
        var blast = Tone(0.9f);
        for (var i = 0; i < 10; i++) Channel().PlayOneShot(blast);
        var heard = Hear(0.5f);

        Assert.InRange(heard.Max(MathF.Abs), 0.8f, 0.999f);
        var quiet = Channel();
        Hear(0.6f);
        quiet.Play(Tone(0.1f));
        Hear(0.5f);
        Assert.Equal(0.1f, Hear(0.1f).Max(MathF.Abs), 0.01f); // and the mix recovers
    }

    [Fact]
    public void The_room_answers_all_but_those_that_bypass_it()
    {
        var room = new Listener();
        mixer.Reverb = room;
        var (near, far) = (Channel(), Channel());
        near.BypassReverb = true;
        near.Play(Tone());
        Hear(0.1f);
        Assert.Equal(0, room.Loudest);
        far.Play(Tone());
        Hear(0.1f);
        Assert.Equal(0.5f, room.Loudest, 0.01f);
    }

    sealed class Listener : IReverb
    {
        public float Loudest;

        public void Answer(ReadOnlySpan<float> sent, Span<float> mix)
        {
            foreach (var sample in sent) Loudest = Math.Max(Loudest, Math.Abs(sample));
        }
    }

    [Fact]
    public void The_loudspeaker_may_pull_while_the_game_plays_and_stops()
    {
        var tone = Tone(0.1f);
        using var end = new CancellationTokenSource();
        long allocated = -1;
        var loudspeaker = new Thread(() =>
        {
            var buffer = new float[960];
            mixer.Mix(buffer);
            var before = GC.GetAllocatedBytesForCurrentThread();
            while (!end.IsCancellationRequested) mixer.Mix(buffer);
            allocated = GC.GetAllocatedBytesForCurrentThread() - before;
        });
        loudspeaker.Start();

        SoundChannel[] channels = [.. Enumerable.Range(0, 100).Select(_ => Channel())];
        for (var round = 0; round < 20_000; round++)
        {
            var channel = channels[round * 7 % channels.Length];
            switch (round % 5)
            {
                case 0: channel.Play(tone); break;
                case 1: channel.PlayOneShot(tone); break;
                case 2: channel.Time = 0.5f; break;
                case 3: channel.Pitch = 1 + round % 3; break;
                default: channel.Stop(); break;
            }
        }
        foreach (var channel in channels) channel.Stop();
        end.Cancel();
        loudspeaker.Join();

        Assert.InRange(allocated, 0, 16_000); // over thousands of blocks; the lock allocates memory when it is first contended
        Assert.All(channels, channel => Assert.False(channel.IsPlaying));
        Hear(0.01f);
        Assert.Equal(0, mixer.Voices);
    }
}
