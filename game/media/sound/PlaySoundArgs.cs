namespace Blastrix;

/// <summary>A request to play a sound: without a position, at a position, or following an object.</summary>
public struct PlaySoundArgs
{
    public AudioClip? AudioClip;
    public Vector3 Position;
    /// <summary>The volume without the effect of distance.</summary>
    public float Volume;
    public Transform? FollowTransform;
    /// <summary>In seconds of game time.</summary>
    public float Delay;
    public bool IsVolumeDependOnDistance;
    public bool BypassReverbZones;
    public float Pitch;

    /// <summary>Without a position.</summary>
    public PlaySoundArgs(AudioClip? audioClip, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = false, float pitch = 1)
        : this(audioClip, Vector3.Zero, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch) { }

    public PlaySoundArgs(AudioClip? audioClip, Transform followTransform, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1)
        : this(audioClip, followTransform.Position, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch) =>
        FollowTransform = followTransform;

    public PlaySoundArgs(AudioClip? audioClip, Vector3 position, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1) =>
        (AudioClip, Position, Volume, Delay, BypassReverbZones, IsVolumeDependOnDistance, Pitch) =
        (audioClip, position, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch);
}

/// <summary>A clip and its relative volume.</summary>
public class AudioClipData
{
    public AudioClip? AudioClip;
    public float Volume = 1;

    /// <summary>Returns a random entry, or null if there is none.</summary>
    public static AudioClipData? AnyOf(AudioClipData[] clips) => clips.Length > 0 ? clips[Chance.Range(0, clips.Length)] : null;

    /// <summary>
    /// Creates a request for it. If the volume depends on distance, it is played at the actor's position or follows the actor; otherwise it
    /// has no position.
    /// </summary>
    public PlaySoundArgs RequestBy(IActor? actor, float volumeMultiplier, bool isVolumeDependOnDistance, bool follow, float delay,
        bool bypassReverbZones)
    {
        var volume = Volume * volumeMultiplier;
        if (actor is null || !isVolumeDependOnDistance) return new(AudioClip, volume, delay, bypassReverbZones);
        return follow ? new(AudioClip, actor.MovementTransform, volume, delay, bypassReverbZones)
            : new(AudioClip, actor.MovementTransform.Position, volume, delay, bypassReverbZones);
    }
}

/// <summary>A choice of clips for the same purpose.</summary>
public class AudioClipsData : DataAsset
{
    [Authored("clips")] public AudioClipData[] SerializedData = [];

    public AudioClipData[] Data => SerializedData;

    /// <summary>Returns a random clip.</summary>
    public AudioClipData? GetRandom()
    {
        if (SerializedData.Length > 0) return SerializedData[Chance.Range(0, SerializedData.Length)];
        Log.Error($"AudioClipsData {name} has no data.", this);
        return null;
    }
}
