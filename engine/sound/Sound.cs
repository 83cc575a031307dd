namespace Engine;

/// <summary>The one mix of the game. Its sounds last as long with a loudspeaker as without.</summary>
static class Sound
{
    static readonly ZoneReverb reverb = new();

    static Sound()
    {
        Statics.OnReset(() =>
        {
            Mixer.Clear();
            (Recorder, Mixer.Started) = (null, null);
        });
        Loop.Add(Phase.End, EndFrame);
    }

    public static SoundMixer Mixer { get; } = new() { Reverb = reverb };

    /// <summary>While set, it pulls the mix in place of a loudspeaker.</summary>
    public static SoundRecorder? Recorder { get; set; }

    static void EndFrame()
    {
        reverb.Settings = AudioReverbZone.Heard;
        if (Recorder is null) Mixer.Advance(Clock.RealDelta);
        else Recorder.Take(Clock.RealDelta);
    }
}
