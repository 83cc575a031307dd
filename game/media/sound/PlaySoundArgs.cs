namespace Blastrix;

/// <summary>A request to play a sound: once, at a place, or going along with something.</summary>
public struct PlaySoundArgs
{
    public AudioClip? AudioClip;
    public Vector3 Position;
    /// <summary>Before the distance takes its share.</summary>
    public float Volume;
    public Transform? FollowTransform;
    /// <summary>Seconds of game time.</summary>
    public float Delay;
    public bool IsVolumeDependOnDistance;
    public bool BypassReverbZones;
    public float Pitch;

    /// <summary>Everywhere alike.</summary>
    public PlaySoundArgs(AudioClip? audioClip, float volume, float delay = 0, bool bypassReverbZones = false, bool isVolumeDependOnDistance = false, float pitch = 1)
        : this(audioClip, Vector3.Zero, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch) { }

    public PlaySoundArgs(AudioClip? audioClip, Transform followTransform, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1)
        : this(audioClip, followTransform.Position, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch) => FollowTransform = followTransform;

    public PlaySoundArgs(AudioClip? audioClip, Vector3 position, float volume, float delay = 0, bool bypassReverbZones = false,
        bool isVolumeDependOnDistance = true, float pitch = 1) =>
        (AudioClip, Position, Volume, Delay, BypassReverbZones, IsVolumeDependOnDistance, Pitch) =
        (audioClip, position, volume, delay, bypassReverbZones, isVolumeDependOnDistance, pitch);
}

/// <summary>A clip and how loud it is among the others.</summary>
public class AudioClipData
{
    public AudioClip? AudioClip;
    public float Volume = 1;

    /// <summary>Returns a random entry, or null if there is none.</summary>
    public static AudioClipData? AnyOf(AudioClipData[] clips) => clips.Length > 0 ? clips[Chance.Range(0, clips.Length)] : null;

    /// <summary>The request to play it: where the actor is, or going along with it, if the distance counts; else everywhere alike.</summary>
    public PlaySoundArgs RequestBy(IActor? actor, float volumeMultiplier, bool isVolumeDependOnDistance, bool follow, float delay, bool bypassReverbZones)
    {
        var volume = Volume * volumeMultiplier;
        if (actor is null || !isVolumeDependOnDistance) return new(AudioClip, volume, delay, bypassReverbZones);
        return follow ? new(AudioClip, actor.MovementTransform, volume, delay, bypassReverbZones)
            : new(AudioClip, actor.MovementTransform.Position, volume, delay, bypassReverbZones);
    }
}

/// <summary>Clips that can stand for one another.</summary>
public class AudioClipsData : DataAsset
{
    [Authored("clips")] public AudioClipData[] SerializedData = [];

    public AudioClipData[] Data => SerializedData;

    /// <summary>Any of them.</summary>
    public AudioClipData? GetRandom()
    {
        if (SerializedData.Length > 0) return SerializedData[Chance.Range(0, SerializedData.Length)];
        Log.Error($"AudioClipsData {name} has no data.", this);
        return null;
    }
}
