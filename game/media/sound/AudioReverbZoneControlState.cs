namespace Blastrix;

/// <summary>
/// Keeps a reverb zone at the listener, and blends its values between ranges of depth. Above the first range there is no reverb.
/// </summary>
public class AudioReverbZoneControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<AudioListenerDataset> _listenerDataset = new();
    [Authored] AudioReverbZone _audioReverbZone;
    /// <summary>Sorted from top to bottom.</summary>
    [Authored] DepthReverbZone[] _reverbZones = [];
    /// <summary>If true, only moves the zone and does not change its values.</summary>
    [Authored] bool _deactivate;
    float _zoneStartDepth;
    int _zoneIndex;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_reverbZones.Length == 0) return;
        _zoneStartDepth = _reverbZones[0].StartDepth;
        RegisterUpdate(UpdateMode.LateUpdate, UpdateZone);
        UntilExit(() => UnregisterUpdate(UpdateMode.LateUpdate, UpdateZone));
    }

    void UpdateZone()
    {
        var listener = _listenerDataset.Required.AudioListener!.transform.Position;
        _audioReverbZone.transform.Position = listener;
        if (_deactivate) return;

        var depth = -listener.Y;
        _audioReverbZone.enabled = depth > _zoneStartDepth;
        if (!_audioReverbZone.enabled)
        {
            _zoneIndex = 0;
            return;
        }

        while (depth < _reverbZones[_zoneIndex].StartDepth) _zoneIndex--;
        if (_zoneIndex + 1 < _reverbZones.Length && depth > _reverbZones[_zoneIndex + 1].StartDepth) _zoneIndex++;
        ParametersAt(depth).Set(_audioReverbZone);
    }

    AudioReverbZoneData ParametersAt(float depth)
    {
        var band = _reverbZones[_zoneIndex];
        if (_zoneIndex + 1 == _reverbZones.Length) return band.AudioReverbZoneDataHolder.Data;

        var next = _reverbZones[_zoneIndex + 1];
        var share = (depth - band.StartDepth) / (next.StartDepth - band.StartDepth);
        return AudioReverbZoneData.LerpParameters(band.AudioReverbZoneDataHolder.Data, next.AudioReverbZoneDataHolder.Data, share);
    }
}

/// <summary>The reverb at one depth.</summary>
public struct DepthReverbZone
{
    public AudioReverbZoneDataHolder AudioReverbZoneDataHolder;
    public float StartDepth;
}
