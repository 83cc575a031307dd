namespace Blastrix;

/// <summary>Plays sounds from code that has no event fields. Does nothing until there is a sound player.</summary>
public static class PlaySoundExtension
{
    public static IPooledSoundPlayer? PooledSoundPlayer => GlobalServices.TryGetService<IPooledSoundPlayer>(out var player) ? player : null;

    public static void Play(AudioClip? audioClip, float volume, float delay = 0, float pitch = 1) =>
        PooledSoundPlayer?.PlaySound(new(audioClip, volume, delay, pitch: pitch));

    public static void Play(AudioClip? audioClip, Vector3 position, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1) =>
        PooledSoundPlayer?.PlaySound(new(audioClip, position, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch));

    public static void PlayRandom(AudioClip? audioClip, Transform followTransform, float volume, float delay = 0,
        bool bypassReverbZones = false, bool isVolumeDependOnDistance = true, float pitch = 1) =>
        PooledSoundPlayer?.PlaySound(new(audioClip, followTransform, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch));

    // These overloads pick a random clip.

    public static void Play(AudioClipsData audioClipData, float volume, float delay = 0, float pitch = 1)
    {
        if (TryPick(audioClipData, out var picked)) Play(picked.AudioClip, picked.Volume * volume, delay, pitch);
    }

    public static void Play(AudioClipsData audioClipData, Vector3 position, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1)
    {
        if (TryPick(audioClipData, out var picked))
            Play(picked.AudioClip, position, picked.Volume * volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch);
    }

    public static void PlayRandom(AudioClipsData audioClipData, Transform followTransform, float volume, float delay = 0,
        bool bypassReverbZones = false, bool isVolumeDependOnDistance = true, float pitch = 1)
    {
        if (TryPick(audioClipData, out var picked))
            PlayRandom(picked.AudioClip, followTransform, picked.Volume * volume, delay, bypassReverbZones, isVolumeDependOnDistance,
                pitch);
    }

    static bool TryPick(AudioClipsData clips, [NotNullWhen(true)] out AudioClipData? picked) =>
        (picked = clips.Data.Length == 0 ? null : clips.GetRandom()) is not null;
}

/// <summary>A sound as part of other settings.</summary>
public class SimplePlaySoundSettings
{
    public AudioClipData? AudioClipData;
    public float Pitch = 1;
    public float Delay;

    public void PlaySound()
    {
        if (AudioClipData is { AudioClip: { } clip, Volume: var volume }) PlaySoundExtension.Play(clip, volume, Delay, Pitch);
    }

    public void PlaySound(Vector2 position, bool bypassReverbZones = false, bool isVolumeDependOnDistance = true)
    {
        if (AudioClipData is { AudioClip: { } clip, Volume: var volume })
            PlaySoundExtension.Play(clip, new Vector3(position, 0), volume, Delay, bypassReverbZones, isVolumeDependOnDistance, Pitch);
    }
}
