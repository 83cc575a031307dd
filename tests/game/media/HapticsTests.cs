using Engine;

namespace Blastrix.Tests;

public sealed class HapticsTests : GameTest
{
    readonly NotingVibrator vibrator = new();
    readonly ManualTime time = new();

    public HapticsTests() => (Vibration.Device, BuzzwellsPlayer.Time) = (vibrator, time);

    [Fact]
    public void Overlapping_patterns_merge_by_the_stronger_and_the_last_to_end_stops_the_clock()
    {
        List<HapticInfo> ended = [];
        BuzzwellsPlayer.OnHapticEnded += ended.Add;
        var hum = BuzzwellsPlayer.PlayFlat(0.25f, 0.2f, 0)!;
        time.Pass(100);
        var tap = BuzzwellsPlayer.PlaySimpleTap(2, 0)!;
        Assert.StartsWith("0:0 50:255 100:51", vibrator.Playing);

        time.Pass(60);
        Assert.StartsWith("0:0 100:51", vibrator.Playing);
        BuzzwellsPlayer.StopHaptic(hum);
        BuzzwellsPlayer.StopHaptic(hum);
        Assert.Equal([tap, hum], ended);
        Assert.Equal("", vibrator.Playing);
        Assert.Equal(0, BuzzwellsPlayer.PlaybackTime);
        Assert.False(time.HasTimer);
    }

    [Fact]
    public void A_failing_listener_neither_escapes_the_timer_nor_leaves_the_vibrator_running()
    {
        BuzzwellsPlayer.OnHapticEnded += _ => throw new InvalidOperationException("Listener broke");
        Vibrator.PlayOneShot(QuibHapticPresets.StrongLowFreq);
        Assert.Equal("0:0 50:255", vibrator.Playing);
        time.Pass(60);
        ExpectError("Listener broke");
        Assert.Equal("", vibrator.Playing);
    }

    [Theory]
    [InlineData("""{"curve":[{"time":0},{"time":0.125,"intensity":1}],"settings":{"noAmplitudeControlAndroidThreshold":0.5}}""", "38 87")]
    [InlineData("""{"curve":[{"time":0},{"time":0.125,"intensity":1}],"settings":null,"unknown":1}""", "38 87")]
    [InlineData("""{"curve":[{"time":0.1,"intensity":1}]}""", "")]
    [InlineData("""{"curve":[]}""", "")]
    public void Without_amplitude_control_a_threshold_decides_between_on_and_off(string pattern, string expected)
    {
        vibrator.HasAmplitudeControl = false;
        BuzzwellsPlayer.PlayBuzzwell(pattern);
        Assert.Equal(expected, vibrator.Playing);
    }

    [Fact]
    public void Invalid_patterns_are_not_played_and_none_while_vibration_is_off()
    {
        Assert.Null(BuzzwellsPlayer.PlayBuzzwell("{ curve"));
        ExpectError("Failed to parse Buzzwell JSON");
        BuzzwellsPlayer.IsHapticEnabled = false;
        Assert.Null(BuzzwellsPlayer.PlayBuzzwell(Buzzwell.FromJson("""{"curve":[{"time":1}]}""")));
        Assert.Null(BuzzwellsPlayer.PlaySimpleTap(1, 1));
        Assert.False(time.HasTimer);
    }

    [Fact]
    public void A_sample_joins_the_run_that_opened_near_its_amplitude()
    {
        var (timings, amplitudes) = HapticWaveform.AmplitudeRuns([.. new[] { 0, 1, 2, 3, 4, 6 }.Select(amplitude => amplitude / 255f)]);
        Assert.Equal([0, 3, 2, 1], timings);
        Assert.Equal([0, 0, 3, 6], amplitudes);
        Assert.Equal([0, 2, 1], HapticWaveform.OnOffRuns([1, 1, 0]));
    }

    [Theory]
    [InlineData(0.1f, 0.5f, 0, true)]
    [InlineData(0.1f, 0.3f, 0, false)]
    [InlineData(0.1f, 0.3f, 0.8f, true)]
    [InlineData(0.25f, 0.5f, 0, false)]
    public void A_spike_is_loud_or_sharp_between_quiet_neighbours(float neighbour, float intensity, float sharpness, bool isSpike) =>
        Assert.Equal(isSpike ? [1] : [], AhapGenerator.ClassifyPeaks([0, 1, 2], [0.1f, intensity, neighbour], [0, sharpness, 0]));

    [Fact]
    public void Spikes_become_taps_and_the_rest_one_continuous_event()
    {
        List<float> times = [0, 0.5f, 1], intensities = [0.1f, 0.9f, 0.2f], sharpnesses = [0.3f, 0.4f, 0.5f];
        Assert.Equal("""
            {"Version":1.0,"Pattern":[{"Event":{"EventType":"HapticTransient","Time":0.5,"EventParameters":[
            {"ParameterID":"HapticIntensity","ParameterValue":0.9},{"ParameterID":"HapticSharpness","ParameterValue":0.4}]}}]}
            """.ReplaceLineEndings(""), AhapGenerator.BuildTransientAHAP(times, intensities, sharpnesses, [1]));
        Assert.Equal("""
            {"Version":1.0,"Pattern":[{"Event":{"EventType":"HapticContinuous","Time":0,"EventDuration":1,"EventParameters":[
            {"ParameterID":"HapticIntensity","ParameterValue":1.0},{"ParameterID":"HapticSharpness","ParameterValue":0.3}]}},
            {"ParameterCurve":{"ParameterID":"HapticIntensityControl","Time":0,"ParameterCurveControlPoints":[
            {"Time":0,"ParameterValue":0.1},{"Time":1,"ParameterValue":0.2}]}},
            {"ParameterCurve":{"ParameterID":"HapticSharpnessControl","Time":0,"ParameterCurveControlPoints":[
            {"Time":0,"ParameterValue":0.3},{"Time":1,"ParameterValue":0.5}]}}]}
            """.ReplaceLineEndings(""), AhapGenerator.BuildContinuousAHAP(times, intensities, sharpnesses, [1]));
        Assert.Empty(AhapGenerator.BuildTransientAHAP(times, intensities, sharpnesses, []));
        Assert.Empty(AhapGenerator.BuildContinuousAHAP(times, intensities, sharpnesses, [0, 1, 2]));
    }

    /// <summary>Its only timer fires every ten milliseconds.</summary>
    sealed class ManualTime : TimeProvider, ITimer
    {
        TimerCallback? callback;
        long milliseconds;

        public bool HasTimer => callback is not null;
        public override long TimestampFrequency => 1000;
        public override long GetTimestamp() => milliseconds;

        public override ITimer CreateTimer(TimerCallback onTick, object? state, TimeSpan dueTime, TimeSpan period)
        {
            callback = onTick;
            return this;
        }

        public void Pass(int duration)
        {
            for (var end = milliseconds + duration; milliseconds < end; milliseconds += 10) callback?.Invoke(null);
        }

        public bool Change(TimeSpan dueTime, TimeSpan period) => true;
        public void Dispose() => callback = null;
        public ValueTask DisposeAsync() => default;
    }
}

sealed class NotingVibrator : IVibrator
{
    /// <summary>The current waveform, as sections of "milliseconds:amplitude" or only of milliseconds.</summary>
    public string Playing { get; private set; } = "";
    public bool HasAmplitudeControl { get; set; } = true;

    public void Play(ReadOnlySpan<long> milliseconds, ReadOnlySpan<int> strengths) =>
        Playing = string.Join(' ', milliseconds.ToArray().Zip(strengths.ToArray(), (length, strength) => $"{length}:{strength}"));

    public void Play(ReadOnlySpan<long> milliseconds) => Playing = string.Join(' ', milliseconds.ToArray());
    public void Play(VibrationEffect effect) => Playing = effect.ToString();
    public void Cancel() => Playing = "";
}
