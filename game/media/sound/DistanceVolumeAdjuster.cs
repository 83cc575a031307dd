namespace Blastrix;

/// <summary>The audio listener from which distances are measured.</summary>
public class AudioListenerDataset : DataSet
{
    public AudioListener? AudioListener;
}

/// <summary>Registers the audio listener of its scene.</summary>
public class AudioListenerManifest : Component
{
    [Authored] AudioListenerDataset _audioListener = new();

    protected override void WhenCreated() => GlobalDataSets.SetDataSet(_audioListener);

    // Pooled sounds cache the data set and outlive the scene.
    protected override void WhenDestroyed() => _audioListener.AudioListener = null;
}

/// <summary>
/// Reduces the volume of the audio source on its object with the distance to the listener. Without a listener it is silent.
/// </summary>
public class DistanceVolumeAdjuster : Component
{
    /// <summary>The volume from the inner distance (0) to the outer one (1).</summary>
    [Authored] AnimationCurve _volumeCurve = AnimationCurve.Linear(0, 1, 1, 0);
    [Authored] float _minDistance = 1;
    [Authored] float _maxDistance = 10;
    // The axes that count for the distance.
    [Authored] bool _x = true;
    [Authored] bool _y = true;
    [Authored] bool _z = true;
    AudioListenerDataset? _audioListener;
    Vector3 _axes;

    /// <summary>The volume without the effect of distance.</summary>
    public float InitialVolume { get; set; }
    public AudioSource AudioSource { get; set; } = null!;
    public float MaxDistance => _maxDistance;

    protected override void WhenCreated()
    {
        AudioSource = GetComponent<AudioSource>()!;
        InitialVolume = AudioSource.Volume;
        _axes = _x || _y ? new(_x ? 1 : 0, _y ? 1 : 0, _z ? 1 : 0) : Vector3.UnitZ;
        // A source that plays on enable would otherwise start at full volume.
        if (enabled) SetVolume();
    }

    protected override void WhenStarted() => Initialize();

    protected override void WhenTicked()
    {
        if (AudioSource.IsPlaying) SetVolume();
    }

    /// <summary>Finds the listener.</summary>
    public void Initialize()
    {
        if (GlobalDataSets.TryGetDataSet<AudioListenerDataset>(out var listener)) _audioListener = listener;
    }

    public void SetVolume() => AudioSource.Volume = InitialVolume * CalculateVolumeMultiplier();

    public float CalculateVolumeMultiplier()
    {
        if (_audioListener?.AudioListener is not { } listener || !listener.IsAlive())
        {
            Initialize();
            return 0;
        }
        var distance = ((listener.transform.Position - transform.Position) * _axes).Length();
        if (distance <= _minDistance) return 1;
        return distance < _maxDistance ? _volumeCurve.Evaluate((distance - _minDistance) / (_maxDistance - _minDistance)) : 0;
    }
}
