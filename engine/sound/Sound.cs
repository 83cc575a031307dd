namespace Engine;

/// <summary>The game's audio output. Sounds take the same time with and without an output device.</summary>
static class Sound
{
    static readonly ZoneReverb _reverb = new();

    static Sound()
    {
        Statics.OnReset(() =>
        {
            Mixer.Clear();
            (Recorder, Mixer.Started) = (null, null);
        });
        Loop.Add(Phase.End, EndFrame);
    }

    public static SoundMixer Mixer { get; } = new() { Reverb = _reverb };

    /// <summary>If set, it receives the mixed samples instead of the output device.</summary>
    public static SoundRecorder? Recorder { get; set; }

    static void EndFrame()
    {
        _reverb.Settings = AudioReverbZone.Heard;
        if (Recorder is null) Mixer.Advance(Clock.RealDelta);
        else Recorder.Take(Clock.RealDelta);
    }
}
