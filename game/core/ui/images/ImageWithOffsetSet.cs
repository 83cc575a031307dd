/*
 * Stores the offset in a field and sends it to the material when the image is enabled, the
 * property changes or a clip has animated it.
 */
namespace Blastrix;

/// <summary>An image that passes an offset to its material as "_Offset". Clips can animate it.</summary>
public class ImageWithOffsetSet : Image, IAnimated
{
    static readonly int Offset = PropertyId.Of("_Offset");

    [Authored] Vector2 _currentOffset;

    public Vector2 CurrentOffset
    {
        get => _currentOffset;
        set
        {
            // The limit is squared, so moves shorter than 0.00001 are ignored.
            if (Vector2.DistanceSquared(_currentOffset, value) < 1e-10f) return;
            _currentOffset = value;
            UpdateMaterialProperty();
        }
    }

    protected override void WhenEnabled()
    {
        base.WhenEnabled();
        UpdateMaterialProperty();
    }

    public void UpdateMaterialProperty()
    {
        // While inactive the offset is only stored; WhenEnabled sends it later.
        if (IsActiveAndEnabled) Material.SetVector(Offset, new(_currentOffset, 0, 0));
    }

    void IAnimated.WhenAnimated() => UpdateMaterialProperty();
}
