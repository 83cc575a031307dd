namespace Engine;

/// <summary>The one mix of the game. Its sounds last as long with a loudspeaker as without.</summary>
static class Sound
{
    static Sound()
    {
        Statics.OnReset(Mixer.Clear);
        Loop.Add(Phase.End, () => Mixer.Advance(Clock.RealDelta));
    }

    public static SoundMixer Mixer { get; } = new();
}
