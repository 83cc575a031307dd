namespace Engine;

/// <summary>
/// While enabled, adds reverb to all sounds that do not bypass it. Its values can change in every frame. There is only one reverb, so the
/// zone that was enabled last is used.
/// </summary>
/// <remarks>Levels are in hundredths of a decibel, where -10000 is silence. Times are in seconds.</remarks>
public sealed class AudioReverbZone : Component
{
    static readonly List<AudioReverbZone> _enabledZones = [];

    /// <summary>The overall level of the reverb.</summary>
    public int Room = -1000;
    /// <summary>The level above <see cref="HFReference"/> and below <see cref="LFReference"/>, relative to <see cref="Room"/>.</summary>
    public int RoomHF, RoomLF;
    /// <summary>The time in which the tail decays by 60 dB.</summary>
    public float DecayTime = 1;
    /// <summary>The decay time at <see cref="HFReference"/>, as a share of <see cref="DecayTime"/>.</summary>
    public float DecayHFRatio = 0.5f;
    /// <summary>The level of the first reflections, relative to <see cref="Room"/>.</summary>
    public int Reflections;
    /// <summary>The time between the sound and its first reflection.</summary>
    public float ReflectionsDelay = 0.02f;
    /// <summary>The level of the tail, relative to <see cref="Room"/>.</summary>
    public int Reverb;
    /// <summary>The time between the first reflection and the tail.</summary>
    public float ReverbDelay = 0.02f;
    /// <summary>In hertz.</summary>
    public float HFReference = 5000, LFReference = 250;
    /// <summary>In percent. With low diffusion, single echoes are audible; with low density, the tail sounds thin.</summary>
    public float Diffusion = 100, Density = 100;

    static AudioReverbZone() => Statics.OnReset(_enabledZones.Clear);

    protected internal override void WhenEnabled() => _enabledZones.Add(this);

    protected internal override void WhenDisabled() => _enabledZones.Remove(this);

    /// <summary>The values of the active zone; null if there is none.</summary>
    internal static ReverbSettings? Heard => _enabledZones is [.., var zone] ? ReverbSettings.Of(zone) : null;

    /// <summary>Sets all values to a preset, as a starting point.</summary>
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

/// <summary>A zone's values converted to gains, seconds, hertz and shares, and limited to safe ranges.</summary>
readonly record struct ReverbSettings(
    float Room, float Treble, float Bass, float DecayTime, float TrebleDecay, float Early, float EarlyDelay, float Late, float LateDelay,
    float TrebleFrom, float BassUpTo, float Diffusion, float Density)
{
    public static ReverbSettings Of(AudioReverbZone zone) => new(
        Gain(zone.Room, 0), Gain(zone.RoomHF, 0), Gain(zone.RoomLF, 0), Within(zone.DecayTime, 0.1f, 20),
        Within(zone.DecayHFRatio, 0.1f, 2),
        Gain(zone.Reflections, 1000), Within(zone.ReflectionsDelay, 0, 0.3f), Gain(zone.Reverb, 2000), Within(zone.ReverbDelay, 0, 0.1f),
        Within(zone.HFReference, 1000, 20_000), Within(zone.LFReference, 20, 1000),
        Within(zone.Diffusion, 0, 100) / 100, Within(zone.Density, 0, 100) / 100);

    static float Gain(int level, int most) => level <= -10_000 ? 0 : MathF.Pow(10, Math.Min(level, most) / 2000f);

    // A single NaN in the feedback loop would silence the game until it is restarted.
    static float Within(float value, float least, float most) => float.IsNaN(value) ? least : Math.Clamp(value, least, most);
}
