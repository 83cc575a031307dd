namespace Engine;

/// <summary>A short video, as a list of frames with a constant frame rate.</summary>
public sealed class VideoClip : DataAsset
{
    [Authored] Sprite[] _frames = [];
    [Authored] float _framesPerSecond = 12;

    public VideoClip() { }
    public VideoClip(Sprite[] frames) => _frames = frames;

    public IReadOnlyList<Sprite> Frames => _frames;
    public float Length => _frames.Length / _framesPerSecond;
}
