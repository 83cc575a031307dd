namespace Engine;

/// <summary>A short film: pictures that follow one another at an even pace.</summary>
public sealed class VideoClip : DataAsset
{
    [Authored] Sprite[] _frames = [];
    [Authored] float _framesPerSecond = 12;

    public IReadOnlyList<Sprite> Frames => _frames;
    public float Length => _frames.Length / _framesPerSecond;
}
