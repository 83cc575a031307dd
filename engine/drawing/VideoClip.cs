namespace Engine;

/// <summary>A short film: pictures that follow one another at an even pace.</summary>
public sealed class VideoClip : DataAsset
{
    [Authored] Sprite[] _frames = [];
    [Authored] float _framesPerSecond = 12;

    public VideoClip() { }
    public VideoClip(Sprite[] frames) => _frames = frames;

    public IReadOnlyList<Sprite> Frames => _frames;
    public float Length => _frames.Length / _framesPerSecond;
}
