namespace Blastrix;

/// <summary>Keeps the dashes of an aiming line at their length while its parent stretches it.</summary>
public class AimLines : Component
{
    [Authored] Material _material;

    protected override void WhenLateTicked() => _material.SetFloat("_Length", transform.Parent!.LocalScale.Y);
}
