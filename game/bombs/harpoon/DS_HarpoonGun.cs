namespace Blastrix;

/// <summary>The parts of a harpoon gun, used for aiming and for the hook's flight.</summary>
public class DS_HarpoonGun : DataSet
{
    /// <summary>Aiming places it at the target point. It points along its up axis.</summary>
    public HookBehaviour Hook;
    public HarpoonGunBehaviour Harpoon;
    /// <summary>The muzzle.</summary>
    public SceneObject HarpoonEndPoint;
    public GrappleHook Grapple;
    /// <summary>Two points in local space.</summary>
    public LineRenderer AimLine;
    public Vector3 HookInitialPosition;
    /// <summary>The camera follows this while the gun is in use.</summary>
    public Transform FollowTransform;
    public SceneObject HittingIndicator;
    public GenericKey HookCamera;
    /// <summary>How far ahead of the unit the camera looks while aiming, and while the hook is flying.</summary>
    public float LookDistance = 3, HookLookDistance = 3;
    public float MaxShootDistance = 20;

    /// <summary>Moves the camera's target smoothly towards a point at most <paramref name="limit"/> along the offset.</summary>
    public void LookAhead(Vector3 origin, Vector2 offset, float limit, float sharpness)
    {
        var look = offset.Length() > limit ? Vector2.Normalize(offset) * limit : offset;
        FollowTransform.Position = Vector3.Lerp(FollowTransform.Position, origin + look.XYZ(), (Clock.Delta * sharpness).Clamp01());
    }

    public void HideRope()
    {
        if (!Grapple.IsAlive()) return;
        Grapple.Line.enabled = false;
        Grapple.sceneObject.SetActive(false);
    }
}

public class MNF_HarpoonGun : MBDataSetManifest
{
    public DSInstaller<DS_HarpoonGun> Harpoon = new();

    public override void OnInstallManifestData(IActor? actor) => Harpoon.InstallField(actor);
}
