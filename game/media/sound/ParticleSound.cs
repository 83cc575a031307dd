namespace Blastrix;

/// <summary>Plays a random clip when the particles on its object appear, once each time it is enabled.</summary>
public class ParticleSound : Component
{
    [Authored] EventField<PlaySoundArgs> _event = new();
    /// <summary>If true, uses the shared clips instead of its own.</summary>
    [Authored] bool _useSoundSO;
    [Authored] AudioClipData[] _audioClips = [];
    [Authored] AudioClipsData? _audioClipSO;
    /// <summary>In seconds, added to the particles' start delay.</summary>
    [Authored] float _delay;
    /// <summary>Only for sounds without a position. The others always have reverb.</summary>
    [Authored] bool _bypassReverbZones;
    [Authored] bool _isVolumeDependOnDistance = true;
    [Authored] bool _follow;
    ParticleSystem _particleSystem = null!;

    protected override void WhenCreated() => _particleSystem = GetComponent<ParticleSystem>()!;
    protected override void WhenEnabled() => StartRoutine(PlayRoutine());

    IEnumerator PlayRoutine()
    {
        while (!_particleSystem.IsPlaying) yield return null;
        for (var delay = _particleSystem.StartDelay; delay > 0; delay -= Clock.Delta) yield return null;

        if ((_useSoundSO ? _audioClipSO?.GetRandom() : AudioClipData.AnyOf(_audioClips)) is { } picked)
            _event.Raise(null, RequestFor(picked));
    }

    PlaySoundArgs RequestFor(AudioClipData picked)
    {
        if (!_isVolumeDependOnDistance) return new(picked.AudioClip, picked.Volume, _delay, _bypassReverbZones);
        return _follow ? new(picked.AudioClip, transform, picked.Volume, _delay)
            : new(picked.AudioClip, transform.Position, picked.Volume, _delay);
    }
}
