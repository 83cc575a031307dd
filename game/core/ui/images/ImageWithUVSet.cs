namespace Blastrix;

/// <summary>An image that shows only part of its sprite, given by two corners from 0 to 1.</summary>
public class ImageWithUVSet : Image
{
    [Authored] Vector2 _minUV;
    [Authored] Vector2 _maxUV = Vector2.One;

    public Vector2 MinUV => _minUV;
    public Vector2 MaxUV => _maxUV;

    protected override void WhenCreated() => SetUV(_minUV, _maxUV);

    public void SetUV(Vector2 minUV, Vector2 maxUV)
    {
        (_minUV, _maxUV) = (minUV, maxUV);
        Window = new(minUV, maxUV - minUV);
    }
}
