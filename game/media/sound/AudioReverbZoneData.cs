/*
 * Carries a complete set of reverb values between assets and zones. Get fills the struct from a
 * zone, LerpParameters blends two structs, and Set writes the result to a zone. Each of them
 * handles the values field by field, so a new field has to be added to all three.
 * AudioReverbZoneDataHolder stores one set and can fill it from a preset by way of a zone.
 */
namespace Blastrix;

/// <summary>The values of an <see cref="AudioReverbZone"/>; see there for their meaning.</summary>
public struct AudioReverbZoneData
{
    /// <summary>
    /// The type of a field selects the LerpInt overload: int fields move in whole steps, float
    /// fields smoothly.
    /// </summary>
    public int Room;
    public int RoomHF;
    public int RoomLF;
    public float DecayTime;
    public float DecayHFRatio;
    public int Reflections;
    public float ReflectionsDelay;
    public int Reverb;
    public float ReverbDelay;
    public float HFReference;
    public float LFReference;
    public float Diffusion;
    public float Density;

    /// <summary>Writes the values to the zone.</summary>
    public readonly void Set(AudioReverbZone zone)
    {
        zone.Room = Room;
        zone.RoomHF = RoomHF;
        zone.RoomLF = RoomLF;
        zone.DecayTime = DecayTime;
        zone.DecayHFRatio = DecayHFRatio;
        zone.Reflections = Reflections;
        zone.ReflectionsDelay = ReflectionsDelay;
        zone.Reverb = Reverb;
        zone.ReverbDelay = ReverbDelay;
        zone.HFReference = HFReference;
        zone.LFReference = LFReference;
        zone.Diffusion = Diffusion;
        zone.Density = Density;
    }

    /// <summary>Reads the values of the zone and returns a copy of this struct.</summary>
    public AudioReverbZoneData Get(AudioReverbZone zone)
    {
        // Changes the struct it is called on, so the caller's variable is filled even if the
        // result is ignored.
        Room = zone.Room;
        RoomHF = zone.RoomHF;
        RoomLF = zone.RoomLF;
        DecayTime = zone.DecayTime;
        DecayHFRatio = zone.DecayHFRatio;
        Reflections = zone.Reflections;
        ReflectionsDelay = zone.ReflectionsDelay;
        Reverb = zone.Reverb;
        ReverbDelay = zone.ReverbDelay;
        HFReference = zone.HFReference;
        LFReference = zone.LFReference;
        Diffusion = zone.Diffusion;
        Density = zone.Density;
        return this;
    }

    /// <summary>
    /// A time of 0 gives the first set and 1 the second. It may exceed 1, as when the depth jumps
    /// over a whole range in one frame; both overloads then return the second value. It should not
    /// be negative, because the int overload has only an upper limit. For example, Room from -1000
    /// to -500 at 0.25 gives -875.
    /// </summary>
    public static AudioReverbZoneData LerpParameters(AudioReverbZoneData audioReverbZone1, AudioReverbZoneData audioReverbZone2, float time)
    {
        var (a, b) = (audioReverbZone1, audioReverbZone2);
        return new()
        {
            Room = LerpInt(a.Room, b.Room, time),
            RoomHF = LerpInt(a.RoomHF, b.RoomHF, time),
            RoomLF = LerpInt(a.RoomLF, b.RoomLF, time),
            DecayTime = LerpInt(a.DecayTime, b.DecayTime, time),
            DecayHFRatio = LerpInt(a.DecayHFRatio, b.DecayHFRatio, time),
            Reflections = LerpInt(a.Reflections, b.Reflections, time),
            ReflectionsDelay = LerpInt(a.ReflectionsDelay, b.ReflectionsDelay, time),
            Reverb = LerpInt(a.Reverb, b.Reverb, time),
            ReverbDelay = LerpInt(a.ReverbDelay, b.ReverbDelay, time),
            HFReference = LerpInt(a.HFReference, b.HFReference, time),
            LFReference = LerpInt(a.LFReference, b.LFReference, time),
            Diffusion = LerpInt(a.Diffusion, b.Diffusion, time),
            Density = LerpInt(a.Density, b.Density, time),
        };
    }

    /// <summary>Rounds halves to even, and never exceeds <paramref name="b"/>.</summary>
    public static int LerpInt(int a, int b, float t) => t > 0.999f ? b : a + (int)MathF.Round((b - a) * t);

    /// <summary>
    /// Limits t at both ends: from 1 to 3, a t of 0.25 gives 1.5 and a t of 2 gives 3.
    /// </summary>
    public static float LerpInt(float a, float b, float t) => a + (b - a) * Math.Clamp(t, 0, 1);
}

/// <summary>A named set of reverb values.</summary>
public class AudioReverbZoneDataHolder : DataAsset
{
    [Authored("values")] public AudioReverbZoneData SerializedData;

    /// <summary>
    /// Returns a copy, as the type is a struct, so changing the result does not alter the asset.
    /// </summary>
    public AudioReverbZoneData Data => SerializedData;

    /// <summary>Copies the values of a preset. The zone is overwritten.</summary>
    public void GetFromPreset(AudioReverbPreset preset, AudioReverbZone temporaryZone)
    {
        // The preset must be loaded into the zone first, because the values are read back from
        // there. Get is called on the field itself; through Data it would fill only a temporary
        // copy.
        temporaryZone.SetPreset(preset);
        SerializedData.Get(temporaryZone);
    }
}
