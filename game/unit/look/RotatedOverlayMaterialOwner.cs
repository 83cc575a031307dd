namespace Blastrix;

/// <summary>
/// Passes the object's rotation to its renderer's shared material, so that a highlight can stay on the side of the light.
/// </summary>
public class RotatedOverlayMaterialOwner : Component
{
    static readonly int _hash = PropertyId.Of("_OverlayRotation");

    [Authored] float _rotationOffset;
    Material _material = null!;

    protected override void WhenStarted() => _material = GetComponent<Renderer>()!.SharedMaterial!;

    protected override void WhenLateTicked() =>
        _material.SetFloat(_hash, (Rotations.ToEuler(transform.Rotation).Z + 360) % 360 + _rotationOffset);
}
