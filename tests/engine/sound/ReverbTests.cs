namespace Engine.Tests;

public class ReverbTests
{
    const int Rate = SoundMixer.Rate;
    static readonly ReverbSettings Plain = new(1, 1, 1, DecayTime: 1, 1, Early: 0, 0.02f, Late: 1, 0.02f, 5_000, 250, 1, 1);

    /// <summary>
    /// Returns the reverb's response to a single sample. With <paramref name="later"/>, its settings change after each block.
    /// </summary>
    static float[] Answer(ReverbSettings settings, float seconds, Func<int, ReverbSettings?>? later = null)
    {
        const int Block = 2 * SoundMixer.Block;
        var reverb = new ZoneReverb { Settings = settings };
        var (sent, mix) = (new float[Block], new float[(int)(seconds * 2 * Rate) / Block * Block]);
        reverb.Answer(sent, new float[Block]); // the levels take a block to rise
        sent[0] = sent[1] = 1;
        for (var at = 0; at < mix.Length; at += Block)
        {
            reverb.Answer(sent, mix.AsSpan(at, Block));
            Array.Clear(sent);
            if (later is not null) reverb.Settings = later(at / Block);
        }
        return mix;
    }

    static float LevelAt(float[] mix, float seconds) => LoudnessMeter.Of(mix.AsSpan(2 * (int)(seconds * Rate), Rate / 4), 2, Rate);

    [Theory]
    [InlineData(1)]
    [InlineData(3)]
    public void The_tail_falls_by_60_decibels_in_the_decay_time(float decay)
    {
        var mix = Answer(Plain with { DecayTime = decay }, decay + 1);
        Assert.Equal(60, LevelAt(mix, 0.3f) - LevelAt(mix, 0.3f + decay), 4f);
    }

    [Fact]
    public void The_first_reflection_comes_after_its_delay_and_at_its_level()
    {
        var mix = Answer(Plain with { Room = 0.5f, Early = 0.5f, EarlyDelay = 0.1f, Late = 0 }, 0.3f);
        Assert.Equal(0.1f * Rate, Array.FindIndex(mix, sample => MathF.Abs(sample) > 0.001f) / 2, 1f);
        Assert.Equal(0.2f, mix.Max(), 0.01f);
    }

    [Fact]
    public void The_tail_rings_out_when_the_zone_is_switched_off()
    {
        var mix = Answer(Plain, 4, _ => null);
        Assert.Equal(LevelAt(Answer(Plain, 1), 0.5f), LevelAt(mix, 0.5f), 0.1f);
        Assert.All(mix[^100..], sample => Assert.Equal(0, sample));
    }

    [Fact]
    public void The_reverb_stays_stable_when_its_settings_jump_between_extremes()
    {
        ReverbSettings[] extremes = [new(1, 0, 0, 0.1f, 0.1f, 0, 0, 1, 0, 1_000, 20, 0, 0),
            new(1, 1, 1, 20, 2, 1, 0.3f, 1, 0.1f, 20_000, 1_000, 1, 1)];
        Assert.InRange(Answer(extremes[1], 5, block => extremes[block % 2]).Max(MathF.Abs), 0, 1);
    }
}
