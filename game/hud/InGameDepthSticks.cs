namespace Blastrix;

/// <summary>A scale of depth that runs past while the player goes down: its picture is moved within the rectangle.</summary>
public class InGameDepthSticks : Component
{
    /// <summary>Where the scale begins, in heights of its picture.</summary>
    [Authored] float _baseOffset;
    float _currentDepth;
    Image? scale;

    public float CurrentDepth { get => _currentDepth; set => UpdateDepth(value); }
    public float BaseOffset { get => _baseOffset; set => _baseOffset = value; }

    public void UpdateDepth(float depth)
    {
        if (depth.IsApproximately(_currentDepth)) return;
        _currentDepth = depth;
        scale ??= GetComponent<Image>()!;
        scale.Window = scale.Window with { Y = -(depth + _baseOffset) };
    }
}
