namespace Engine;

/// <summary>
/// While enabled, gives an echo to every sound that does not bypass the reverb. Its values may change in every frame. There is one
/// reverb, so of several zones the one that was enabled last is heard.
/// </summary>
/// <remarks>Levels are in hundredths of a decibel, where -10000 is silence. Times are in seconds.</remarks>
public sealed class AudioReverbZone : Component
{
    static readonly List<AudioReverbZone> enabledZones = [];

    /// <summary>The level of the whole echo.</summary>
    public int Room = -1000;
    /// <summary>The level above <see cref="HFReference"/> and below <see cref="LFReference"/>, relative to <see cref="Room"/>.</summary>
    public int RoomHF, RoomLF;
    /// <summary>How long the tail takes to fall by 60 dB.</summary>
    public float DecayTime = 1;
    /// <summary>The decay time at <see cref="HFReference"/>, as a share of <see cref="DecayTime"/>.</summary>
    public float DecayHFRatio = 0.5f;
    /// <summary>The level of the first reflections, relative to <see cref="Room"/>.</summary>
    public int Reflections;
    /// <summary>From the sound to its first reflection.</summary>
    public float ReflectionsDelay = 0.02f;
    /// <summary>The level of the tail, relative to <see cref="Room"/>.</summary>
    public int Reverb;
    /// <summary>From the first reflection to the tail.</summary>
    public float ReverbDelay = 0.02f;
    /// <summary>Hertz.</summary>
    public float HFReference = 5000, LFReference = 250;
    /// <summary>Percent. Low diffusion leaves single echoes audible; low density makes the tail thin.</summary>
    public float Diffusion = 100, Density = 100;

    static AudioReverbZone() => Statics.OnReset(enabledZones.Clear);

    protected internal override void WhenEnabled() => enabledZones.Add(this);

    protected internal override void WhenDisabled() => enabledZones.Remove(this);

    /// <summary>The values of the zone that is heard; null without one.</summary>
    internal static ReverbSettings? Heard => enabledZones is [.., var zone] ? ReverbSettings.Of(zone) : null;

    /// <summary>Sets all values to a starting point for authoring.</summary>
    public void SetPreset(AudioReverbPreset preset)
    {
        (Room, RoomHF, DecayTime, Reflections, ReflectionsDelay, ReverbDelay) = preset switch
        {
            AudioReverbPreset.Tunnel => (-1500, -900, 0.7f, 0, 0.012f, 0.01f),
            AudioReverbPreset.Cavern => (-900, -500, 2.6f, -300, 0.07f, 0.04f),
            _ => (-10000, 0, 1, 0, 0.02f, 0.02f),
        };
        (RoomLF, DecayHFRatio, Reverb, HFReference, LFReference, Diffusion, Density) = (-600, 0.5f, 0, 4000, 200, 100, 100);
    }
}

public enum AudioReverbPreset { Off, Tunnel, Cavern }

/// <summary>A zone's values as the reverb uses them: gains, seconds, hertz and shares, each within its safe range.</summary>
readonly record struct ReverbSettings(
    float Room, float Treble, float Bass, float DecayTime, float TrebleDecay, float Early, float EarlyDelay, float Late, float LateDelay,
    float TrebleFrom, float BassUpTo, float Diffusion, float Density)
{
    public static ReverbSettings Of(AudioReverbZone zone) => new(
        Gain(zone.Room, 0), Gain(zone.RoomHF, 0), Gain(zone.RoomLF, 0), Within(zone.DecayTime, 0.1f, 20), Within(zone.DecayHFRatio, 0.1f, 2),
        Gain(zone.Reflections, 1000), Within(zone.ReflectionsDelay, 0, 0.3f), Gain(zone.Reverb, 2000), Within(zone.ReverbDelay, 0, 0.1f),
        Within(zone.HFReference, 1000, 20_000), Within(zone.LFReference, 20, 1000),
        Within(zone.Diffusion, 0, 100) / 100, Within(zone.Density, 0, 100) / 100);

    static float Gain(int level, int most) => level <= -10_000 ? 0 : MathF.Pow(10, Math.Min(level, most) / 2000f);

    // One NaN in the feedback loop would silence the game for good.
    static float Within(float value, float least, float most) => float.IsNaN(value) ? least : Math.Clamp(value, least, most);
}
