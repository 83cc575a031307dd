/*
 * Each frame, sums the weighted clips and writes the result into the sway of the camera that the
 * scene's rig shows. The mixer first checks whether that camera has changed; if so, it gives the
 * previous one its saved sway back and saves that of the new one. Destroying the playable restores
 * the last camera.
 */
namespace Blastrix;

/// <summary>A timeline track that shakes whichever camera is active.</summary>
public class CameraShakeTrack : MixerTrack<CameraShakeClip>
{
    protected override ITrackMixer<CameraShakeClip> CreateTrackMixer() => new CameraShakeMixer();
}

public class CameraShakeClip : TimelineClip
{
    public CameraShakeBehaviour template = new();
}

public class CameraShakeBehaviour
{
    /// <summary>In world units.</summary>
    public float amplitude = 1;
    public float frequency = 1;
}

/// <summary>Adds up the weighted clips as the active camera's sway, and restores each camera's own sway afterwards.</summary>
public class CameraShakeMixer : ITrackMixer<CameraShakeClip>
{
    CameraRig? _rig;
    RigCamera? _currentVcam;
    float _defaultAmplitude, _defaultFrequency;

    public void ProcessFrame(IReadOnlyList<CameraShakeClip> clips, ReadOnlySpan<float> weights)
    {
        ResolveCamera();
        if (!_currentVcam.IsAlive()) return;
        var (amplitude, frequency) = (0f, 0f);
        // Clip i goes with weight i: amplitudes 2 and 1 at weights of 0.5 each give 1.5. Without
        // clips both sums stay 0, which replaces the camera's own sway too.
        for (var i = 0; i < clips.Count; i++)
        {
            amplitude += clips[i].template.amplitude * weights[i];
            frequency += clips[i].template.frequency * weights[i];
        }
        (_currentVcam.SwayAmplitude, _currentVcam.SwayFrequency) = (amplitude, frequency);
    }

    public void OnPlayableDestroy() => RestoreDefaults();

    void ResolveCamera()
    {
        if (!_rig.IsAlive()) _rig = Objects.FindFirst<CameraRig>();
        // An unchanged camera must not be saved again, or the shaken values would be taken for its
        // own.
        if (_rig?.ActiveCamera is not { } active || active == _currentVcam) return;
        RestoreDefaults();
        (_currentVcam, _defaultAmplitude, _defaultFrequency) = (active, active.SwayAmplitude, active.SwayFrequency);
    }

    void RestoreDefaults()
    {
        if (_currentVcam.IsAlive()) (_currentVcam.SwayAmplitude, _currentVcam.SwayFrequency) = (_defaultAmplitude, _defaultFrequency);
        _currentVcam = null;
    }
}
