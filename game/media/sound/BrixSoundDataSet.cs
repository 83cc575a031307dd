namespace Blastrix;

/// <summary>The sounds of an actor for one purpose. A random one is played each time.</summary>
public class BrixSoundDataSet : DataSet
{
    /// <summary>If true, uses the shared clips instead of its own.</summary>
    public bool UseClipsData;
    [Authored] AudioClipsData? _audioClipsData;
    [Authored] AudioClipData[] _clips = [];
    [Authored] EventField<PlaySoundArgs> _playSoundEvent = new();
    [Authored] bool _ignoreReverbZone;

    public int LastClipIndex { get; private set; }
    public AudioClipData[] Clips => UseClipsData ? _audioClipsData!.Data : _clips;

    /// <summary>Plays a random clip, at the actor's position if the volume depends on distance.</summary>
    /// <param name="bypassReverbZones">Ignored: the clip's own setting applies.</param>
    public void PlayRandom(float volumeMultiplier, bool isVolumeDependOnDistance = true, bool follow = false, float delay = 0,
        bool bypassReverbZones = false)
    {
        var clips = Clips;
        if (clips.Length == 0) return;
        LastClipIndex = Chance.Range(0, clips.Length);
        _playSoundEvent.Raise(Actor,
            clips[LastClipIndex].RequestBy(Actor, volumeMultiplier, isVolumeDependOnDistance, follow, delay, _ignoreReverbZone));
    }
}

public class BrixSoundManifest : MBDataSetManifest
{
    [Authored] DSInstaller<BrixSoundDataSet> _soundDataSet = new();

    protected override void OnConfigureEditorData(IActor? actor)
    {
        base.OnConfigureEditorData(actor);
        if (actor is not null) _soundDataSet.ConfigureEditorData(actor);
    }

    public override void OnInstallManifestData(IActor? actor) => _soundDataSet.InstallField(actor);
}

/// <summary>For actors with several kinds of sounds.</summary>
public class BrixSoundListManifest : TemplateDataListManifest<BrixSoundDataSet>;
