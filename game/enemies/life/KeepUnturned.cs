namespace Blastrix;

/// <summary>Prevents its object from turning with the enemy, so that a health bar is never mirrored.</summary>
public class KeepUnturned : Component
{
    protected override void WhenLateTicked()
    {
        if (!transform.Rotation.IsIdentity) transform.Rotation = Quaternion.Identity;
    }
}
